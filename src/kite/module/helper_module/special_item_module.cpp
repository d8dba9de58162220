/*
 * Shows one item that was won as a large picture with its name, and the item's description
 * centered below it, in a dialog filled from the data it was opened with.
 */
#include "engine/text.h"
#include "kite/event/helper.h"
#include "kite/kit/lang.h"
#include "kite/kit/rewards.h"
#include "kite/kit/things.h"
#include "kite/module/dialog_module.h"

namespace kite {

using namespace engine;

// An item that was won, in all its glory.
class SpecialItemModule final : public DialogModule {
  NodeRef initUI() override {
    // The fields are bound by position, so their order in SpecialItemMod matters here.
    const auto& [itemId, count, activity] = loadData<SpecialItemMod>();
    setTitle(getLang("special_title"));
    auto text = look::quietText();
    text.align = Align::Centre;
    return column({.gap = 20, .padding = 30},
                  {rewards({{itemId, count}}, {.side = 160, .names = true}),
                   make<Label>(itemThing(itemId).text, text)});
  }
};
const ModuleRow<SpecialItemModule, SpecialItemMod> row;

}  // namespace kite
