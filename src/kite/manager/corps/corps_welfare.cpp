/*
 * Holds the welfare record, the honor data and the war spoils, and keeps the marks that tell the
 * player something waits. The record is absent until the first answer, so the code that reads or
 * changes it tests for that. Claims and handouts are applied to the stored record directly, after
 * which the marks are worked out again.
 */
#include "kite/manager/corps/corps_welfare.h"

#include "kite/core/sum.h"
#include "kite/event/event_name.h"
#include "kite/kit/screen/gain.h"
#include "kite/manager/corps/team_manager.h"
#include "kite/manager/role/role_manager.h"
#include "look/widgets/item.h"

namespace kite {
namespace {

void showWage(std::int64_t wage) {
  constexpr int quality = 4;
  // A wage of 0 or less gets the text without an amount.
  const auto pay = wage > 0 ? getLang("team_wage_step", wage) : getLang("team_wage");
  showGain({.title = getLang("kit_gain"),
            .picture = look::item(quality, "banknote"),
            .text = pay + "\n" + getLang("team_wage_paid")});
}

}  // namespace

void CorpsWelfare::registerArea() {
  auto& record = _session->record;
  // The record is stored first, as checkTeamWarWelfare reads the gifts from it.
  on<CorpsWelfareInfoRsp>(keep(record), [this](auto& info) {
    setHasFuli(info.dWelfareStatus == 0);
    checkTeamWarWelfare();
  });
  on<CorpsWelfareReceiveRsp>([this, &record](auto& answer) {
    // The activity wage has its own window and returns here, so it leaves the daily welfare mark
    // alone.
    if (answer.welType == ActivityWage) return showWage(answer.wage);
    showReceived();
    if (answer.welType != DailyWelfare) return;
    // Mirrors the claim in the record: status 1 means claimed, and the price is taken off donate.
    // The mark below is cleared even without a record.
    if (record) {
      record->dWelfareStatus = 1;
      record->donate -= dailyWelfarePrice;
    }
    setHasFuli(false);
  });
  on<CorpsRewardAssignRsp>(&CorpsWelfare::rspRewardAssign);
  on<CorpsLvUpRsp>([&record](auto& raised) {
    if (!record) return;
    // Only the welfare hall changes the level kept here, but raising any building changes conTtl.
    if (raised.buildType == WelfareHall) record->level = raised.lv;
    record->conTtl = raised.conTtl;
  });
  on<CorpsHonorInfoRsp>(keep(_session->honor));
  on<CorpsMemberHonorRankRsp>(set(_session->honorRanks, &CorpsMemberHonorRankRsp::rankList),
                              [this] { CorpsMembers::sortByGongXian(_session->honorRanks); });
  askAsMember(CorpsWelfareInfoReq{}, CorpsHonorInfoReq{});
}

void CorpsWelfare::left() {
  setHasFuli(false);
  checkTeamWarWelfare();
}

bool CorpsWelfare::hasHonorReward() const {
  return !_session->honor.claimed && honorReward(_session->honor.rank);
}

// Points into the session's record, so it should be read at once and not kept across later
// answers.
const CorpsWelfareInfoRsp* CorpsWelfare::getWelfareData() const {
  return _session->record ? &*_session->record : nullptr;
}

// Used-up spoils are dropped from a copy only; the record keeps its rows with 0.
std::vector<KeyInt64> CorpsWelfare::getWelfareRewardInfo() const {
  if (!_session->record) return {};
  auto spoils = _session->record->warRewardList;
  std::erase_if(spoils, [](auto& spoil) { return spoil.value <= 0; });
  return spoils;
}

std::vector<CorpsWarGift> CorpsWelfare::getKuaFuWarGiftList() const {
  if (!_session->record) return {};
  auto gifts = _session->record->kfcWarList;
  std::erase_if(gifts, [](auto& gift) { return gift.count <= 0; });
  return gifts;
}

std::int32_t CorpsWelfare::getHuoyueDuLv() const {
  return _session->record ? activityLevel(_session->record->liveness) : 0;
}

void CorpsWelfare::setHasFuli(bool waits) {
  // Stored before the badge and the event, so that whoever reads getHasFuli in response gets the
  // new value.
  _session->waits = waits;
  the<TeamManager>().updateBadge();
  dispatchEvent(EventName::UPDATE_TEAM_FULI{});
}

// The event is sent for false as well, which is what clears the tab's mark after the last gift is
// gone or the player is no longer chief.
bool CorpsWelfare::checkTeamWarWelfare() const {
  const bool waits = TeamManager::isChief() && !getKuaFuWarGiftList().empty();
  dispatchEvent(EventName::TAB_MODULE_SET_UNREAD{"TeamWelfareMod", 4, waits});
  return waits;
}

void CorpsWelfare::reqCorpsWelfareReceiveReq(CorpsWelfareType type) {
  requestOnce<CorpsWelfareReceiveRsp>(CorpsWelfareReceiveReq{type}, type);
}

void CorpsWelfare::reqCorpsRewardAssignReq(const CorpsRewardAssignReq& share) {
  requestOnce<CorpsRewardAssignRsp>(share);
}

// Type 0 takes from the war spoils, matched by item id; any other type takes from the cross-server
// gifts, matched by pos. The amount is turned negative to be taken off: 3 becomes -3.
void CorpsWelfare::rspRewardAssign(CorpsRewardAssignRsp& answer) {
  if (!_session->record) return;
  const double taken = -double(answer.amount);
  for (auto& spoil : _session->record->warRewardList)
    if (answer.type == 0 && spoil.key == answer.itemId) addFitted(spoil.value, taken);
  for (auto& gift : _session->record->kfcWarList)
    if (answer.type != 0 && gift.pos == answer.pos) addFitted(gift.count, taken);
  // Handing out the last gift must also remove the mark on the tab.
  checkTeamWarWelfare();
}

}  // namespace kite
