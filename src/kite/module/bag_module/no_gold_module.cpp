#include "kite/event/bag/recharge.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/module/dialog_module.h"
#include "look/widgets/item.h"

namespace kite {

// There is not enough gold, or no place left in a queue; leads to where there is more.
class NoGoldModule final : public DialogModule {
  engine::NodeRef initUI() override {
    const bool forPlaces = !loadData<NoGoldMod>().from.empty();
    setTitle(getLang(forPlaces ? "noGold_placesTitle" : "noGold_title"));
    const auto recharge = [this] {
      close();
      open(RechargeMod{.index = 2});
    };
    const auto text = getLang(forPlaces ? "noGold_places" : "noGold_text");
    return engine::column({.gap = 20, .padding = 28},
                          {look::item(5, forPlaces ? "crown" : "gold-stack", "", 104),
                           engine::make<engine::Label>(text, look::bodyText(20)),
                           dialogButton("noGold_recharge", recharge)});
  }
};
const ModuleRow<NoGoldModule, NoGoldMod> row;

}  // namespace kite
