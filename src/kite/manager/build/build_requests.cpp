/*
 * Sends the player's building requests and decides what to offer when one can't begin. An upgrade
 * enters through reqBuildUpgrade, which hands it to sendUpgrade or, with no place free, to
 * noFreeQueue, where a purchase may still lead to sendUpgrade. askUpgradeForGold stands in front
 * of this path and works out what is missing anew while its question is open. Replies about
 * automatic building go into the session, and the rating check runs when the rating state arrives.
 */
#include "kite/core/number.h"
#include "kite/event/bag/recharge.h"
#include "kite/event/build/build.h"
#include "kite/event/campaign/fight.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/activity/greetings.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/common.h"
#include "kite/rule/service/vip.h"
#include "sdk/sdk_manager.h"

// What the player asks for, what they are offered instead, and when they are asked to rate the
// game.
namespace kite {

void BuildManager::registerRequests() {
  on<BuildAddQueueRsp>(ifOk(&BuildAddQueueRsp::result, tip("task_1034")));

  // The three replies below share these two fields, so one handler replaces the whole record, and
  // countdown and status can't drift apart.
  const auto keepAuto = [this](auto& info) {
    _session->autoBuild = {{info.remainTime}, AutoBuildStatus(info.status)};
  };
  on<BuildAutoInfoRsp>(keepAuto);
  on<BuildAutoBuyRsp>(keepAuto);
  on<BuildAutoSetRsp>(keepAuto, [](auto& info) {
    showTip(info.status == AutoBuildOff ? "task_1030" : "task_1029");
  });
  askAt(When::Entry, BuildAutoInfoReq{});

  on<EvaluateGameStateRsp>(received(), [this] { checkEvaluateGame(); });
}

bool BuildManager::reqBuildUpgrade(std::int32_t id, std::int32_t buildType, Pay pay) {
  const BuildUpgrateReq wanted{id, buildType, pay == Pay::GoldForMissing};
  if (getFreeListNum() > 0) return sendUpgrade(wanted);
  noFreeQueue(wanted);
  // False even while noFreeQueue is asking: a purchase confirmed later sends the upgrade from its
  // own callback, and this caller doesn't hear of it.
  return false;
}

bool BuildManager::sendUpgrade(const BuildUpgrateReq& wanted) {
  constexpr std::int32_t longSteps = 30;  // level from which on the corps' help is worth a word
  const auto* building = getBuildDataById(wanted.id);
  // This is nextStep, which looks at the record alone, and not getNextStep with its condition on
  // the commander's tasks: here the step only serves to judge the duration.
  const auto step = building ? nextStep(*building) : std::nullopt;
  // A step of 600 seconds with 300 free ones takes long; one of exactly 300 doesn't, as it could
  // be finished for nothing at once.
  const bool takesLong = step && getUpgradeTime(*step) > getFreeTime(*building);
  // The event goes out before the request, and so also when requestOnce then sends nothing.
  dispatchEvent(wanted);  // for guides that wait for this step
  if (!requestOnce<BuildUpgrateRes>(wanted, wanted.id)) return false;
  if (takesLong && the<RoleManager>().isInGroup() && getControlCenterLv() >= longSteps)
    showTip("team_1178");
  return true;
}

// The gold that would buy what is missing for it. It can't begin if that isn't for sale.
std::int64_t BuildManager::goldToBegin(const BuildUpgrateReq& wanted) const {
  // The largest number instead of an empty optional lets noFreeQueue compare two results with <=.
  // A step that can no longer begin then counts as dearer than one with a price.
  constexpr auto never = std::numeric_limits<std::int64_t>::max();
  const auto* found = getBuildDataById(wanted.id);
  if (!found || isBusy(*found)) return never;
  // The step is worked out on a copy with the wanted type, so the stored record stays as the
  // server told it.
  BuildingRecord building = *found;
  building.type = wanted.type;
  const auto step = getNextStep(building);
  return step ? goldFor(canBuild(*step)).value_or(never) : never;
}

void BuildManager::askUpgradeForGold(const BuildingRecord& building, std::string asker,
                                     std::function<void(bool isSent)> answered) {
  // There are three results. Nothing, if the building is gone, has changed its level, has no next
  // step or lacks something that isn't for sale; an empty list, if all is there by now; else what
  // is missing. The level is captured so that a question asked at level 7 ends once the building
  // is at 8.
  const auto isMissing = [this, id = building.id, lv = building.lv]() -> std::optional<Needs> {
    const auto* now = getBuildDataById(id);
    const auto step = now && now->lv == lv ? getNextStep(*now) : std::nullopt;
    if (!step || !goldFor(canBuild(*step))) return {};
    return canBuild(*step);
  };
  // Here no question appears and `answered` isn't called, so a caller must not count on hearing
  // back.
  if (!isMissing()) return;
  const auto question = [=] {
    Needs needed = isMissing().value_or(Needs());
    if (needed.empty()) return getLang("build_enough_now");
    const auto gold = goldFor(needed).value_or(0);
    // Adds what the player owns to the shortfall: 300 missing with 200 owned goes into the text as
    // 500. The gold has to be worked out before this, from the shortfall alone.
    for (Need& need : needed) need.count += ownedAmount(need.kind, need.id);
    return getLang("build_buy_resource", missingText(needed), gold);
  };
  ask({.name = std::move(asker),
       .text = question,
       .still = [=] { return isMissing().has_value(); },
       .yes =
           [=, this] {
             // Goes through reqBuildUpgrade again, so if the last place was taken while the
             // question stood, noFreeQueue steps in and `answered` gets false.
             const bool isSent = reqBuildUpgrade(building.id, building.type, Pay::GoldForMissing);
             if (answered) answered(isSent);
           },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {GameDef::ITEM_GOLD, goldFor(isMissing().value_or(Needs())).value_or(0)}});
}

// The first case that fits decides: a further builder for gold if there is a price, a plain
// refusal at the limit of places, then the gift of VIP experience, and last the hints, which
// depend on VIP and on whether the building stands.
void BuildManager::noFreeQueue(const BuildUpgrateReq& wanted) {
  if (const auto price = queuePrice(role())) {
    ask({.name = "BuildManager:reqBuildUpgrade.buyList",
         .text = getLang("build_buy_list", *price),
         .still =
             [=, this, gold = goldToBegin(wanted)] {
               // The question holds only while the place costs the same and the upgrade hasn't
               // become dearer. If the upgrade needed 100 gold when asked, 80 keeps the question
               // and 120 ends it.
               return queuePrice(role()) == price && goldToBegin(wanted) <= gold;
             },
         // Both at once: automatic building would soon give the new builder other work.
         .yes =
             [=, this] {
               // The gold is read before the purchase goes out. The upgrade follows only if that
               // request was sent and its price is covered, since without the new place there is
               // no room for it.
               const bool canPay = ownedAmount(NeedKind::Item, GameDef::ITEM_GOLD) >= *price;
               if (requestOnce<BuildAddQueueRsp>(BuildAddQueueReq{}) && canPay) sendUpgrade(wanted);
             },
         .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
         .price = {GameDef::ITEM_GOLD, *price}});
  } else if (role().jianZaoDL >= RoleManager::getQueueLimitNum(Queue::JianZaoDL)) {
    showTip("build_list_tips");
  } else if (isExtraGiveVipGet()) {
    reqExtraGiveVipExp();
  } else if (VipManager::getNextVipOpen(vipBuilders) == 0) {
    showTip("build_list_tips");
  } else if (isBuilt(wanted.id)) {
    open(NoGoldMod{.from = "QuickBuildModule"});
  } else {
    showTip("build_buy_list_tips");
  }
}

// Only state 0 offers the gift. A session starts with 1, and claiming sets it back to 1.
bool BuildManager::isExtraGiveVipGet() const {
  return isFanti() && _session->extraGiveVipState == 0;
}

void BuildManager::reqExtraGiveVipExp() {
  // The state changes as soon as the request is out, without waiting for a reply, so a second tap
  // finds no gift to claim.
  if (!request(ExtraGiveVipExpReq{})) return;
  _session->extraGiveVipState = 1;
  the<TipsWordManager>().showWord(getLang("attr_vipExp") + " +" +
                                  grouped(commonCfg("extra_vip_exp")));
}

void BuildManager::checkEvaluateGame() {
  enum State { NotRated, Rated };
  auto& sdk = the<sdk::SDKManager>();
  const bool asks = isAbroad() && !isJapan() && !(isFanti() && sdk.isIosReviewServer());
  const auto level = getControlCenterLv();
  if (!asks || level < 5) return;
  const auto state = the<RoleManager>().getEvaluateState();
  // With any other state neither window has a purpose, so one that is still open is closed.
  if (state != NotRated && state != Rated) {
    closeModule<EvaluateGameMod>();
    return closeModule<EvaluateGameRewardMod>();
  }
  // In this edition the question comes only at levels 8 and 12, so level 9 ends here. The reward
  // for a rating already given isn't held back.
  if (state == NotRated && isFantiGloal() && level != 8 && level != 12) return;
  if (state == NotRated && isFanti() && sdk.isHasApi("loadFantiEvaluateLink"))
    sdk.loadFantiEvaluateLink();

  // The state is captured by value, so the window that opens later is the one chosen now.
  openWhenFree("rating", [state] {
    state == NotRated ? open(EvaluateGameMod{}) : open(EvaluateGameRewardMod{});
  });
}

}  // namespace kite
