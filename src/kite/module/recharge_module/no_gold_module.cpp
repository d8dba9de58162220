/*
 * Tells the player that gold is short and offers a button that closes this dialog and opens the
 * recharge screen.
 */
#include "engine/text.h"
#include "kite/event/recharge.h"
#include "kite/kit/lang.h"
#include "kite/kit/module_manager.h"
#include "kite/module/dialog_module.h"
#include "look/texts.h"
#include "look/widgets/button.h"

namespace kite {

// There is not enough gold; leads to where there is more.
class NoGoldModule final : public DialogModule {
  engine::NodeRef initUI() override {
    // A filled `from` picks the pair of texts about places, an empty one the pair about gold.
    // Title and text must be chosen by the same test, or they would speak of different things.
    const bool lacksPlace = !loadData<NoGoldMod>().from.empty();
    setTitle(getLang(lacksPlace ? "noGold_placesTitle" : "noGold_title"));
    const auto text = getLang(lacksPlace ? "noGold_places" : "noGold_text");
    const auto recharge = [this] {
      close();
      open(RechargeMod{});
    };
    return engine::column({.gap = 24, .padding = 30},
                          {engine::make<engine::Label>(text, look::bodyText()),
                           look::button(getLang("noGold_recharge"), recharge,
                                        {.height = look::measure::largeButton, .width = 236})});
  }
};
const ModuleRow<NoGoldModule, NoGoldMod> row;

}  // namespace kite
