#include "kite/config/commander/city.h"
#include "kite/event/commander/commander.h"
#include "kite/event/role/role.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/rule/armory/unit_bonus.h"
#include "kite/rule/common.h"

namespace kite {

void CommanderManager::registerProsperity() {
  on<ProsperRecoverRsp>(set(_prosperity->repaired, &ProsperRecoverRsp::fanrongXiuli),
                        tip("prosperity_repaired"));
  on<PlayerBuyEnergyRsp>([](auto& bought) {
    if (bought.type == 0)
      the<TipsWordManager>().showKey(bought.result ? "energy_bought" : "store_buy_fal");
  });
  on<PlayerLoginRes>(set(_prosperity->repaired, &PlayerLoginRes::fangrongXiuli));
  on<TimeTriggerNotify>([this](auto& moment) {
    constexpr int pricesFall = 100;
    if (moment.hours == pricesFall) _prosperity->repaired = 0;
  });
  the<UnitProperties>().add([](PropertySum& sum) { addProsperity(sum, role()); });
}

std::int32_t CommanderManager::getProsperityLevel() {
  return prosperityLevel(role().fanRong, role().fanRongLv);
}

std::int32_t CommanderManager::getProsperityMaxLv() {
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

void CommanderManager::recoverProsperity(Money money) {
  const bool forGold = money == Money::Gold;
  const auto price = [=, this] {
    const auto lost = getFanRongDuHuiFuCost();
    return forGold ? lost.gold : lost.gems;
  };
  ask({.name = forGold ? "CommanderManager:recoverForGold" : "CommanderManager:recoverProsperity",
       .text = getLang(forGold ? "prosperity_askGold" : "commander_huiFuFanRongDu_tips", price()),
       .still = [price, told = price()] { return price() <= told; },
       .yes = [=, this] { reqProsperRecover(money); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
}

void CommanderManager::checkBuyEnergy(Energy from, std::function<void()> sent,
                                      std::string alertName) {
  if (from == Energy::BagFirst && the<BagManager>().hasEnergyItem()) return open(NoEnergyMod{});
  const auto bought = role().nengLiangBuyCount;
  const auto offer = getBuyEnergyCfg(bought);
  if (!offer || bought >= energyPurchases(role()))
    return the<TipsWordManager>().showKey("commander_10043");
  ask({.name = std::move(alertName),
       .text = getLang("commander_buyEnergy_tips", offer->cost, offer->add_energy),
       .still = [bought] { return role().nengLiangBuyCount <= bought; },  // else it is dearer
       .yes =
           [this, sent = std::move(sent)] {
             if (reqPlayerBuyEnergy() && sent) sent();
           },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
}

void CommanderManager::showRoleEnergyTips() {
  the<AlertManager>().showPureTextTipsAlert(
      {"CommanderManager:showRoleEnergyTips",
       getLang("commander_10065", role().nengLiangBuyCount, energyPurchases(role())) + "\n" +
           getLang("energy_returns", energySeconds() / 60)});
}

void CommanderManager::registerSquare() {
  const auto show = [this] { showSquare(); };
  on<PlayerDecorateNotify>(set(_prosperity->decoration, &PlayerDecorateNotify::type), show);
  on<AskAnswerInfoNotify>(set(_quiz->pending, &AskAnswerInfoNotify::id), show);
  on<EventName::ZHU_CHENG_ANSWER_OVER>(
      [this] {
        if (std::exchange(_quiz->opened, 0) == _quiz->pending) _quiz->pending = 0;
      },
      show);
  on<EventName::FRD_ACTIVE_LEVEL>(show);
  on<EventName::SCENE_BUILDING_TAPPED>([this](auto& tapped) {
    if (tapped.id != square) return;
    getTuMuId() != 0 ? open(HoldAnswerMod{}) : open(ProsperityMod{});
  });
  askAt(When::Entry, PlayerDecorateInfoReq{});
}

std::string CommanderManager::getSquareModel() const {
  const auto* decoration = config<ZhuangShiCfg>().find(getDecoration());
  return decoration ? decoration->model : "square";
}

void CommanderManager::showSquare() const {
  the<SceneManager>().setLandmark({.id = square,
                                   .at = {float(commonCfg("squareX")), float(commonCfg("squareY"))},
                                   .kind = getSquareModel(),
                                   .level = std::int32_t(role().fanRongLv),
                                   .name = getLang("prosperity_square"),
                                   .sign = getTuMuId() != 0 ? "help" : ""});
}

void CommanderManager::reqAskAnswerOpenReq() {
  _quiz->opened = _quiz->pending;
  request(AskAnswerOpenReq{});
}

void CommanderManager::reqAskAnswerReplyReq(std::int32_t answerId) {
  if (_quiz->opened == _quiz->pending) request(AskAnswerReplyReq{answerId});
}

}  // namespace kite
