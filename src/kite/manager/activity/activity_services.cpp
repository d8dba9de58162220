/*
 * Keeps what the server tells about single activities and, where that belongs with the shared
 * record or detail, writes it into the copies of ActivityManager through changeIcon() and
 * changeDetail(). registerAll() ties each message to its handler, and the session is the state
 * that the handlers share. The counts of an exchange and the detail of its activity come in
 * separate messages in either order, so the counts are kept here and showShopCounts() merges them
 * whenever one of the two arrives. Turned cards are gathered the same way, from details, draws and
 * claims.
 */
#include "kite/manager/activity/activity_services.h"

#include "kite/event/activity/activity.h"
#include "kite/event/activity/draw.h"
#include "kite/event/activity/sign_in.h"
#include "kite/event/armory/armory.h"
#include "kite/event/ship/ship.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/login/split_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/message/activity/shop.h"
#include "kite/message/role/role.h"
#include "kite/rule/activity/game/ids.h"
#include "kite/rule/activity/ids.h"
#include "kite/rule/activity/special/ids.h"
#include "sdk/sdk_manager.h"

namespace kite {
namespace {

using namespace GameDef;

ActivityManager& activities() { return the<ActivityManager>(); }

// Result 0 means sent. Id 12182 with result 3 gives "activity_1976", and an id that isn't named
// here gets the last pair.
const char* cardTip(const ActSendCardsRsp& answer) {
  const bool isSent = answer.result == 0;
  if (answer.id == 12169 || answer.id == 12193) return isSent ? "activity_1879" : "feiR_1017";
  if (answer.id == 12182) return isSent ? "activity_1978" : "activity_1976";
  return isSent ? "activity_1521" : "activity_1522";
}

}  // namespace

void ActivityServices::registerAll() {
  hearShops();
  hearFestival();
  hearHunts();
  on<ActInfoRsp>([this](auto& detail) { onDetail(detail); });
  on<ActLotteryRsp>([this](auto& draw) { onDraw(draw); });
  // A claim in the card flip turns all cards back, so the set must start empty for the next draws.
  on<ActRewardDrawRsp>([this](auto& claim) {
    if (claim.id == YYHD_ZSYT_PANEL) _session->turnedCards.clear();
  });
  // The record is missing while the sign-in doesn't run, and the count must not fall below 0.
  on<ActDayLoginLoteryRsp>([] {
    auto* signIn = activities().changeIcon(ACTIVITY_SIGNIN_ID);
    if (signIn && signIn->num > 0) --signIn->num;
  });
  // param1 marks the purchase at once, and the detail that is asked for then brings the rest.
  on<ActPmtpBuyRsp>(tip("activity_1022"), [] {
    if (auto* fund = activities().changeDetail(YYHD_GROWUP_ID)) fund->param1 = 1;
    activities().reqActInfoReq(YYHD_GROWUP_ID);
  });
  on<ActTopRankFormSyncRsp>(keep(_session->standings));
  // The standings are asked for when the play ends and again at hour 0 while the activity runs.
  on<EventName::ACTIVITY_PLAY_OVER>([](auto& over) {
    if (over.id == YYHD_ACT_12154_ID) request(ActTopRankFormSyncReq{});
  });
  on<TimeTriggerNotify>([](auto& moment) {
    if (moment.hours == 0 && activities().isRunning(YYHD_ACT_12154_ID))
      request(ActTopRankFormSyncReq{});
  });
  on<ActSendCardsRsp>([](auto& answer) { showTip(cardTip(answer)); });
  // Here and not in their windows, since those may be closed by now.
  on<ActBlessRewardDrawRsp>(received());
  on<PackageCodeRsp>(received());

  on<MergeProtectStateNotify>(set(_session->mergeState, &MergeProtectStateNotify::state));
  // This event is a question: the handler writes the answer into it, and the sender reads isOn
  // after dispatching.
  on<EventName::MERGE_STATE>([this](auto& merge) { merge.isOn = getIsMergeState(); });
  askAt(When::Midnight, MergeProtectStateReq{});
}

void ActivityServices::hearShops() {
  on<ActTimeShipShopInfoRsp>([this](auto& shop) {
    // The list is complete, so the former counts go first. Otherwise a row that is no longer named
    // would keep its old count.
    auto& counts = _session->shopCounts[shop.id] = {};
    for (const auto& [key, count] : shop.infoList) counts[fitted<std::int32_t>(key)] = count;
    showShopCounts(shop.id);
  });
  on<EventName::ACTIVITY_ENDED>([this](auto& ended) { _session->shopCounts.erase(ended.id); });
  on<ActTimeShipShopBuyRsp>(
      [this](auto& purchase) {
        // num is the new total and isn't added: a count of 2 and an answer with num 3 leave 3. The
        // entry is created if no list has come before.
        _session->shopCounts[purchase.id][purchase.index] = purchase.num;
        showShopCounts(purchase.id);
        if (auto* detail = activities().changeDetail(purchase.id)) detail->param3 = purchase.wuZi;
      },
      received());
  on<ActTimeShipPurchaseRsp>(tip("time_ship_traded"), closes<TimeShipChangeMod, ShipExchangeMod>());
}

// What the exchange of an activity has told stands with the rows of its detail.
void ActivityServices::showShopCounts(std::int32_t actId) {
  // Without a detail the counts just stay in the session until onDetail() calls this again.
  auto* detail = activities().changeDetail(actId);
  if (!detail) return;
  // The detail is moved into a state for the sake of put() and moved back at the end. A return in
  // between would leave the manager with an emptied detail.
  activity::ActivityState state{.detail = std::move(*detail)};
  for (const auto& [key, count] : _session->shopCounts[actId]) state.put(key).value = count;
  *detail = std::move(state.detail);
}

void ActivityServices::hearFestival() {
  // The open type becomes 1 without a festival and 0 with one, and Greetings shows the gift only
  // at 0. A later ActFestivalNotify may overwrite it.
  on<ActFestivalRsp>([this](auto& festival) {
    _session->festival = festival;
    _session->festivalOpenType = festival.id == 0;
  });
  on<ActFestivalNotify>(set(_session->festivalOpenType, &ActFestivalNotify::type));
  on<ActFestivalGetRsp>(
      [this](auto& claim) {
        auto& festival = _session->festival;
        // An answer for another festival, or one that comes before any festival is known, changes
        // nothing here.
        if (festival && festival->id == claim.id) festival->status = claim.status;
      },
      received());
}

void ActivityServices::onDetail(const ActInfoRsp& detail) {
  const auto& rows = detail.detailList;
  // A row that the detail has itself is newer than what the exchange told.
  if (const auto shop = _session->shopCounts.find(detail.id); shop != _session->shopCounts.end()) {
    // If the exchange told 2 for row 3 and the detail says 5, the count becomes 5 before
    // showShopCounts() writes it back. Rows that only the exchange has told keep their counts.
    for (const auto& row : rows)
      if (shop->second.contains(row.index)) shop->second[row.index] = row.value;
    showShopCounts(detail.id);
  }
  if (detail.id == YYHD_ZSYT_PANEL) {
    // The rows name every card that is face up, so they replace the set, while onDraw() only adds
    // to it.
    _session->turnedCards.clear();
    for (const auto& row : rows) _session->turnedCards.insert(row.index);
  } else if (detail.id == YYHD_QQXH_ACT) {
    _session->monsterRewardsLeft = detail.param1;
  } else if (detail.id == YYHD_ACT_12156_ID && !rows.empty()) {
    _session->boatRace.applyStatus = rows[0].status;
    _session->boatRace.phase = std::int32_t(rows[0].value);
  }
}

void ActivityServices::onDraw(const ActLotteryRsp& draw) {
  if (draw.id != YYHD_ZSYT_PANEL) return;
  // The item ids of a draw share one set with the row indices of the detail, so both must number
  // the cards alike.
  for (const auto& card : draw.itemList) _session->turnedCards.insert(card.itemId);
}

std::vector<ShipData> ActivityServices::getAct12156ShipDatas() {
  const auto& ships = the<ShipManager>();
  auto atHome = ships.getLeisureShipDatas();
  // Ships of equal speed keep the order in which the ship manager lists them.
  std::ranges::stable_sort(atHome, std::greater(),
                           [&](const ShipData& ship) { return ships.getShipSudu(ship.index); });
  return atHome;
}

void ActivityServices::openSevenDaysSginModule() {
  constexpr std::int32_t sevenDays = 12173;
  if (the<GuideManager>().isInStrengthGuide() || the<sdk::SDKManager>().isIosReviewServer() ||
      !the<SplitManager>().isSplitPkgLoaded())
    return;
  const auto state = activities().stateOf(sevenDays);
  // The row of a track is ten times its number plus its parameter: track 2 with parameter 3 looks
  // at row 23. Track 1 comes first if both can be claimed, and nothing opens if neither can. The
  // parameters come with the detail, which is why Greetings asks for it beforehand.
  for (int track : {1, 2}) {
    if (state.status(std::int32_t(10 * track + state.param(track))) == ActClaimable)
      return open(SevenDaysSignMod{track});
  }
}

const ManagerRow<ActivityServices> activityServicesRow;

}  // namespace kite
