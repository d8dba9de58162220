/*
 * Keeps the repaired amount that makes the next recovery of prosperity dearer, and puts two
 * purchases to the player as questions: that recovery, and more energy. Login and recovery answers
 * overwrite the amount and a time trigger clears it. getFanRongDuHuiFuCost() combines it with the
 * role's present and highest value, and the question quotes the gems that result. Both purchase
 * requests leave only from the yes handler.
 */
#include "kite/event/commander.h"
#include "kite/kit/alert_manager.h"
#include "kite/kit/lang.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/tips_word_manager.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/bag_manager.h"
#include "kite/manager/build_manager.h"
#include "kite/manager/commander_manager.h"
#include "kite/manager/role_manager.h"

namespace kite {

void CommanderManager::registerProsperity() {
  on<ProsperRecoverRsp>(set(_prosperity->repaired, &ProsperRecoverRsp::fanrongXiuli));
  on<PlayerLoginRes>(set(_prosperity->repaired, &PlayerLoginRes::fangrongXiuli));
  on<TimeTriggerNotify>([this](auto& moment) {
    constexpr int pricesFall = 100;
    if (moment.hours == pricesFall) _prosperity->repaired = 0;
  });
  // Reads the role's level each time the sum is made, so nothing has to be updated here when the
  // level changes. A level without a row adds nothing.
  the<UnitProperties>().add([](PropertySum& sum) {
    if (const auto* row = config<FanRongDuLvLCfg>().find(std::int32_t(role().fanRongLv)))
      sum.add(row->shuxing);
  });
}

std::int32_t CommanderManager::getProsperityMaxLv() {
  // Takes the id of the last row as the highest level, which needs a table ordered by level.
  const auto* last = config<FanRongDuLvLCfg>().last();
  return last ? last->id : 0;
}

std::int32_t CommanderManager::getHighestBuilding(std::int32_t type) {
  const auto& buildings = the<BuildManager>();
  const auto* building = buildings.getBuildDataById(buildings.getTaskBuildObjByType(type));
  return building ? building->lv : 0;
}

bool CommanderManager::checkNextCanActivate(std::int32_t level) const {
  return canActivateProsperity(level, role(), getHighestBuilding);
}

Recovery CommanderManager::getFanRongDuHuiFuCost() const {
  return recovery(role().fanRong, role().fanRongMax, _prosperity->repaired);
}

void CommanderManager::recoverProsperity() {
  ask({.name = "CommanderManager:recoverProsperity",
       .text = getLang("commander_huiFuFanRongDu_tips", getFanRongDuHuiFuCost().gems),
       .yes = [] { requestOnce<ProsperRecoverRsp>(ProsperRecoverReq{}); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
}

void CommanderManager::checkBuyEnergy(Energy from, std::function<void()> sent) {
  // With an energy item in the bag the purchase is not offered, and `sent` is dropped without a
  // call.
  if (from == Energy::BagFirst && the<BagManager>().hasEnergyItem()) return open(NoEnergyMod{});
  const auto bought = role().nengLiangBuyCount;
  const auto offer = energyOffer(bought);
  constexpr int energyPurchases = 2;  // what a VIP level gives
  // With a limit of 5, bought = 4 still gets the question and bought = 5 gets the tip.
  if (!offer || bought >= vipGives(role().vip, energyPurchases))
    return the<TipsWordManager>().showKey("commander_10043");
  ask({.name = "CommanderInfoView.buyEnergy",
       .text = getLang("commander_buyEnergy_tips", offer->cost, offer->add_energy),
       .yes =
           [sent = std::move(sent)] {
             // `sent` may be empty, and calling an empty std::function throws, hence the test.
             if (requestOnce<PlayerBuyEnergyRsp>(PlayerBuyEnergyReq{}) && sent) sent();
           },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
}

}  // namespace kite
