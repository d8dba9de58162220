/*
 * Watches the bag for a VIP trial card and offers it in a dialog that can use it at once. The
 * watcher hands the opening to openWhenFree() and checks its conditions inside that callback; the
 * dialog looks the card up once more when its button is pressed.
 */
#include "kite/event/service/helper.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/activity/greetings.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/service/vip.h"

namespace kite {

namespace {

using namespace engine;

// A VIP trial card has come, and can be used at once.
class VipTipsModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("vip_trialTitle"));
    const auto use = [this] {
      // The card may have left the bag since the dialog opened; the press then just closes the
      // dialog.
      const auto* card = the<BagManager>().getItemData(GameDef::ITEM_VIP_TIYANKA);
      if (card) the<BagManager>().toUseItem(*card);
      close();
    };
    return column(
        {.gap = 20, .padding = 20, .across = Align::Fill},
        {infoRow(itemRow({GameDef::ITEM_VIP_TIYANKA})), dialogButton("bag_btn_useItem", use)});
  }
};
const ModuleRow<VipTipsModule, VipTipsMod> row;

class VipTrialWatcher final : public BaseManager {
  void registerAll() override {
    on<BagChangeNotify>([](auto& change) {
      for (const auto& item : change.baseBagList)
        if (item.itemId == GameDef::ITEM_VIP_TIYANKA && item.count > 0)
          openWhenFree(typeName<VipTipsMod>(), [] {
            // Level and bag may have changed between the notify and this call.
            if (the<RoleManager>().getVipLevel() < vipTrialLevel &&
                the<BagManager>().getItemData(GameDef::ITEM_VIP_TIYANKA))
              open(VipTipsMod{});
          });
    });
  }
};
const ManagerRow<VipTrialWatcher> vipTrialWatcherRow{Hears::Late};

}  // namespace
}  // namespace kite
