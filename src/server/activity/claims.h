#pragma once
#include "server/activity/run.h"

// The steps of a claim, for activities that claim in their own way. Each refuses what is not due.
namespace server {

void claimGoal(Run& run, const Goal& goal);
// Takes the price, unless the store has been paid for it, and gives the goods.
void buyPack(Run& run, const Pack& pack, std::int64_t times = 1);
// For ActivityRules::detail. Rows of steppedPacks() tell the present step in place of the
// purchases.
void showPackSteps(Run& run);

// Carries out a claim, by the activity's own rules or by its descriptor. Returns the key of the row
// that has changed.
std::int32_t carryOut(Run& run, const kite::ActRewardDrawReq& request,
                      kite::ActRewardDrawRsp& answer);

struct NamedClaim {
  std::int32_t index = 0, subIndex = 0, type = 0;
};
// For ActivityRules::playEnds and ends: makes each of these claims until it is refused.
std::function<void(Run&)> byClaims(std::vector<NamedClaim> claims);

// Carries out a claim by the descriptor's parts. Returns the key of the row that has changed.
std::int32_t claimByDescriptor(Run& run, const kite::ActRewardDrawReq& request);

}  // namespace server
