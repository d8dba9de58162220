/*
 * Derives the level of prosperity and the price of restoring it from the role's values. The one
 * number kept here is how much has been repaired: login and repair answers set it, and a time
 * trigger clears it. Recovery prices the loss, asks the player and then sends the request.
 */
#include "kite/manager/commander/commander_prosperity.h"

#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/armory/unit_bonus.h"
#include "kite/rule/bag/item.h"

namespace kite {

void CommanderProsperity::registerAll() {
  on<ProsperRecoverRsp>(set(*_repaired, &ProsperRecoverRsp::fanrongXiuli), tip("commander_10088"));
  on<PlayerLoginRes>(set(*_repaired, &PlayerLoginRes::fangrongXiuli));
  on<TimeTriggerNotify>([this](auto& moment) {
    constexpr int pricesFall = 100;
    // From here on repairs are priced as if none had been made yet.
    if (moment.hours == pricesFall) *_repaired = 0;
  });
  the<UnitProperties>().add([](PropertySum& sum) { addProsperity(sum, role()); });
}

std::int32_t CommanderProsperity::getProsperityLevel() {
  return prosperityLevel(role().fanRong, role().fanRongLv);
}

std::int32_t CommanderProsperity::getProsperityMaxLv() {
  // The last row is taken for the highest level, so the table has to end with it. An empty table
  // gives 0.
  const auto* last = config<FanRongDuLvLCfg>().last();
  return last ? last->id : 0;
}

std::int32_t CommanderProsperity::getHighestBuilding(std::int32_t type) {
  const auto& buildings = the<BuildManager>();
  // The type leads to a building's id and the id to its data; without a building the level is 0.
  const auto* building = buildings.getBuildDataById(buildings.getTaskBuildObjByType(type));
  return building ? building->lv : 0;
}

bool CommanderProsperity::checkNextCanActivate(std::int32_t level) const {
  // The lookup is handed over as a function, so the rule itself picks the building types to ask
  // about.
  return canActivateProsperity(level, role(), getHighestBuilding);
}

Recovery CommanderProsperity::getFanRongDuHuiFuCost() const {
  return recovery(role().fanRong, role().fanRongMax, *_repaired);
}

void CommanderProsperity::recoverProsperity(Money money) {
  const bool forGold = money == Money::Gold;
  // Computed anew at each call, because the loss can change while the question is open. The
  // callbacks below carry their own copy of it, as they outlive this call.
  const auto price = [=, this] {
    const auto lost = getFanRongDuHuiFuCost();
    return forGold ? lost.gold : lost.gems;
  };
  // Gold and gems have separate names, so silencing one question for the day leaves the other. The
  // question stands only while there is something to pay for.
  ask({.name = forGold ? "CommanderManager:recoverForGold" : "CommanderManager:recoverProsperity",
       .text =
           [=] {
             return getLang(forGold ? "prosperity_askGold" : "commander_huiFuFanRongDu_tips",
                            price());
           },
       .still = [=] { return price() > 0; },
       .yes = [=, this] { reqProsperRecover(money); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {forGold ? GameDef::ITEM_GOLD : GameDef::ITEM_GEM, price()}});
}

}  // namespace kite
