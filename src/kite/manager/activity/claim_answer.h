#pragma once
#include "kite/message/activity/activity.h"

// What the answer to a claim changes and tells. Activity::claimed and claimTip add what single
// activities do differently.
namespace kite {

// The record or the detail may be missing.
void applyClaim(const ActRewardDrawRsp& claim, ActIconInfo* icon, ActInfoRsp* detail);
void tellOfClaim(const ActRewardDrawRsp& claim);

}  // namespace kite
