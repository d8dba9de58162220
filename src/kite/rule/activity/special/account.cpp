/*
 * Describes the reward for a verified or bound account and decides what its buttons do.
 * accountButtons depends on nothing but the facts passed in, so it can be called anew after each
 * change.
 */
#include "kite/rule/activity/special/account.h"

#include "kite/rule/activity/ids.h"
#include "kite/rule/activity/recharge/tiers.h"

namespace kite::activity {
namespace {

const ActivityRow account({
    .id = GameDef::YYHD_REAL_IDCAR,
    .period = Period::Whole,
    .parts = {OwnPart{"activity_tab_goals"}, singleGoal({.reward = "reward",
                                                         .title = "act12051_verified",
                                                         .counts = inAll(Deed::Verified),
                                                         .layout = GoalLayout::Hidden})},
});

}  // namespace

AccountButtons accountButtons(const AccountFacts& facts) {
  const bool isDomestic = facts.edition == AccountEdition::Domestic;
  // The second button is for the domestic edition without a verify screen, and for the traditional
  // one while the account is unknown there.
  const bool hasCheck = isDomestic
                            ? !facts.hasVerifyScreen
                            : facts.edition == AccountEdition::Traditional && !facts.isKnownThere;
  const auto way = hasCheck     ? AccountStep::Guide
                   : isDomestic ? AccountStep::VerifyScreen
                                : AccountStep::AccountSettings;
  // With no check to offer, an unknown account gets only the way to verify, even if its status is
  // claimable.
  if (!hasCheck && !facts.isKnownThere) return {way};
  return {facts.status == ActClaimed     ? AccountStep::Done
          : facts.status == ActClaimable ? AccountStep::Claim
                                         : way,
          hasCheck};
}

}  // namespace kite::activity
