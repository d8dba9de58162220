/*
 * Shows what a pack holds and starts its payment, with title, tips, contents and price all taken
 * from the MoneyBuyMod that opened the window.
 */
#include "kite/event/bag/money_buy.h"
#include "kite/kit/parts/rewards.h"
#include "kite/manager/activity/pack_payments.h"
#include "kite/module/dialog_module.h"

namespace kite {
namespace {

class MoneyBuyModule final : public DialogModule {
  engine::NodeRef initUI() override {
    const auto& pack = loadData<MoneyBuyMod>();
    setTitle(pack.title);
    return sheet({note(pack.tips),
                  scrollBeyond(330, rewards(pack.items, {.side = 104, .gap = 20, .columns = 4})),
                  dialogButton("common_10011", [this] { buy(); })});
  }
  void buy() {
    constexpr int fromPack = 6;
    const auto& pack = loadData<MoneyBuyMod>();
    const PackPayments::Tag tag{activity::PackKind(pack.ext), pack.actId, pack.index};
    // The window closes only when pay returns true; otherwise it stays, and the button can be
    // pressed again.
    if (the<PackPayments>().pay(tag, pack.price, fromPack)) close();
  }
};
const ModuleRow<MoneyBuyModule, MoneyBuyMod> moneyBuy;

}  // namespace
}  // namespace kite
