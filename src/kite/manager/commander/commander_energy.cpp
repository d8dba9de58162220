/*
 * Leads the player from a lack of energy to more of it: energy items in the bag come first,
 * otherwise a question offers energy for gold and a yes sends the request. No state is kept here.
 * The number of purchases so far is read from the role and picks both the price and the limit.
 */
#include "kite/manager/commander/commander_energy.h"

#include "kite/event/commander/commander.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/bag/item.h"

namespace kite {

void CommanderEnergy::registerAll() {
  on<PlayerBuyEnergyRsp>([](auto& bought) {
    // Type 0 is what reqPlayerBuyEnergy sends by default; answers for other types show no tip
    // here.
    if (bought.type == 0) showTip(bought.result ? "energy_bought" : "store_buy_fal");
  });
}

void CommanderEnergy::checkBuyEnergy(Energy from, std::function<void()> sent,
                                     std::string alertName) {
  // This way out does not call sent, as no purchase is made.
  if (from == Energy::BagFirst && the<BagManager>().hasEnergyItem()) return open(NoEnergyMod{});
  const auto bought = role().nengLiangBuyCount;
  const auto offer = getBuyEnergyCfg(bought);
  // The offers can run out before the limit does, so both are checked. With a limit of 5, a player
  // who has bought 5 times gets the tip.
  if (!offer || bought >= energyPurchases(role())) return showTip("commander_10043");
  ask({.name = std::move(alertName),
       .text = getLang("commander_buyEnergy_tips", offer->cost, offer->add_energy),
       .still = [bought] { return role().nengLiangBuyCount <= bought; },  // the next costs more
       .yes =
           [this, sent = std::move(sent)] {
             // A request already under way returns false, and then sent is not called. It may also
             // be empty, which is allowed.
             if (reqPlayerBuyEnergy() && sent) sent();
           },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {GameDef::ITEM_GOLD, offer->cost}});
}

void CommanderEnergy::showRoleEnergyTips() {
  the<AlertManager>().showPureTextTipsAlert(
      {"CommanderManager:showRoleEnergyTips",
       getLang("commander_10065", role().nengLiangBuyCount, energyPurchases(role())) + "\n" +
           getLang("energy_returns", energySeconds() / 60)});
}

}  // namespace kite
