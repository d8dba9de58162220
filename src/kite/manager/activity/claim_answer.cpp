/*
 * Carries the answer to a claim into the stored record and detail, and tells the player what it
 * brought. applyClaim() changes data and shows nothing, while tellOfClaim() shows things and
 * leaves the data alone. Both find the rules of the activity through a state that holds only its
 * id.
 */
#include "kite/manager/activity/claim_answer.h"

#include "kite/event/activity/draws.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/login/login_reports.h"
#include "kite/rule/activity/descriptor.h"
#include "kite/rule/activity/ids.h"

namespace kite {
namespace {

// The types of claims that change a rank row.
bool isOfRankRow(std::int32_t type) {
  constexpr std::int32_t rankReward = 1, chosenPrize = 100;
  return type == rankReward || type == chosenPrize;
}

// The newest record stands first and at most ten are kept: with ten rows the last one goes before
// the new one enters, with four the list grows to five.
void addRecord(const ActRewardDrawRsp& claim, ActInfoRsp& detail) {
  constexpr std::size_t kept = 10;
  auto& rows = detail.detailList;
  if (rows.size() >= kept) rows.pop_back();
  rows.insert(rows.begin(), claim.info);
  detail.param1 = claim.rewardStatus;
  detail.param2 = claim.subIndex;
}

// For a rank row only the status is taken over, and an unknown index changes nothing. Any other
// claim replaces the whole row.
void mergeRow(const ActRewardDrawRsp& claim, activity::ActivityState& state) {
  if (!isOfRankRow(claim.type)) {
    state.put(claim.info.index) = claim.info;
    return;
  }
  for (auto& row : state.detail.rankDetailList)
    if (row.index == claim.info.index) row.status = claim.info.status;
}

}  // namespace

void applyClaim(const ActRewardDrawRsp& claim, ActIconInfo* icon, ActInfoRsp* detail) {
  const activity::ActivityState known{.icon = {.id = claim.id}};
  const auto& activity = known.activity();
  // Comes before the check of the detail, since the count must fall even if the detail was never
  // loaded.
  if (icon && icon->num > 0 && !activity.keepsRecords) --icon->num;
  if (!detail) return;
  if (activity.keepsRecords) return addRecord(claim, *detail);
  // The hook `claimed` sees a record with nothing but the id, not the one that `icon` points to.
  activity::ActivityState state{known.icon, std::move(*detail), true};
  // A hook that returns true has dealt with the row itself; on false the usual merge follows.
  if (!activity.claimed || !activity.claimed(claim, state)) mergeRow(claim, state);
  if (claim.id == GameDef::ACTIVITY_SENTGOODS_ID) {
    state.detail.param1 = claim.info.status;
    if (icon) icon->param = claim.info.value;
  }
  *detail = std::move(state.detail);
}

void tellOfClaim(const ActRewardDrawRsp& claim) {
  const activity::ActivityState state{.icon = {.id = claim.id}};
  const auto& activity = state.activity();
  if (const auto key = activity.claimTip ? activity.claimTip(claim) : ""; !key.empty())
    showTip(key);
  // For these activities subIndex is the number of points won. They are noted ahead of
  // showReceived() below, so that they can appear with the other gains.
  if (!activity.pointsItem.empty() && claim.subIndex > 0)
    noteReceived({state.cell(activity.pointsItem).id(), claim.subIndex});
  // The turntable takes gold and pays gold, so the balance doesn't tell what was won. Its window
  // does when the pointer rests.
  if (!activity.keepsRecords)
    showReceived();
  else if (!isOpen<ActLuckyDrawMod>())
    showGain(std::vector<ItemCount>{{GameDef::ITEM_GOLD, claim.info.status}});
  if (claim.id == GameDef::YYHD_FIRST_CHARGE_ID) reportFirstRechargeReward();
}

}  // namespace kite
