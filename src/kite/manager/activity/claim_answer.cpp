#include "kite/manager/activity/claim_answer.h"

#include "kite/core/sum.h"
#include "kite/event/activity/draws.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/login/login_reports.h"
#include "kite/rule/activity/ids.h"

namespace kite {
namespace {

using namespace GameDef;

enum ClaimType : std::int32_t { Row = 0, RiddleOpened = 11, RiddleAnswered, RiddleHelped };
constexpr std::int32_t lanternRiddles = 12141;

void mergeRow(const ActRewardDrawRsp& claim, ActIconInfo* icon, ActInfoRsp& detail) {
  if (claim.id == 12083) addFitted(detail.param3, claim.subIndex);  // points of the tank wheel
  if (claim.id == 12086) detail.param2 = claim.subIndex;            // chip packs that are left
  if (claim.id == 12110 && std::atoll(claim.param1.c_str()) != 0)
    detail.param1 = std::atoll(claim.param1.c_str());  // when the next online gift comes
  if (claim.id == YYHD_ZSYT_PANEL) {                   // a new hand begins
    detail.param1 = 0;
    detail.param4 = 5;
    return;
  }
  auto& rows = detail.detailList;
  const auto same = std::find_if(rows.rbegin(), rows.rend(),
                                 [&](auto& row) { return row.index == claim.info.index; });
  (same == rows.rend() ? rows.emplace_back() : *same) = claim.info;
  if (claim.id != ACTIVITY_SENTGOODS_ID) return;
  detail.param1 = claim.info.status;
  if (icon) icon->param = claim.info.value;
}

void recordTurn(const ActRewardDrawRsp& claim, ActInfoRsp& detail) {
  constexpr std::size_t kept = 10;
  auto& rows = detail.detailList;
  if (rows.size() >= kept) rows.pop_back();
  rows.insert(rows.begin(), claim.info);
  detail.param1 = claim.rewardStatus;
  detail.param2 = claim.subIndex;
}

const char* tipOf(const ActRewardDrawRsp& claim) {
  switch (claim.id) {
    case lanternRiddles:
      if (claim.type == RiddleHelped) return "activity_1655";
      if (claim.type != RiddleAnswered) return nullptr;
      if (claim.param1 == "202") return "activity_1651";
      return claim.param1 == "404" ? "activity_1652" : nullptr;
    case 12092:
      return claim.info.index != 99 ? "activity_1394" : nullptr;
    case 12191:
      return "activity_1394";
    case 12121:
      return claim.info.index == 1000 ? "commanderList_1066" : nullptr;
    default:
      return nullptr;
  }
}

}  // namespace

void applyClaim(const ActRewardDrawRsp& claim, ActIconInfo* icon, ActInfoRsp* detail) {
  const bool isTurn = claim.id == multiplierTurntable;
  if (icon && icon->num > 0 && !isTurn) --icon->num;
  if (!detail) return;
  if (isTurn) return recordTurn(claim, *detail);
  if (claim.type == Row || claim.type == RiddleOpened) return mergeRow(claim, icon, *detail);
  if (claim.type == RiddleAnswered) return detail->detailList.clear();
  if (claim.type == RiddleHelped) return;
  for (auto& row : detail->rankDetailList)
    if (row.index == claim.info.index) row.status = claim.info.status;
}

void tellOfClaim(const ActRewardDrawRsp& claim) {
  if (const char* key = tipOf(claim)) the<TipsWordManager>().showKey(key);
  // The turntable shows its prize itself, when it has stopped.
  const bool turns = claim.id == multiplierTurntable && isOpen<ActLuckyDrawMod>();
  if (!turns) showReceived();
  if (claim.id == YYHD_FIRST_CHARGE_ID) reportFirstRechargeReward();
}

}  // namespace kite
