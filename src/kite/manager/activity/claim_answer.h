#pragma once
#include "kite/message/activity/activity.h"

// What the answer to a claim changes and tells, with all that single activities do differently.
namespace kite {

// Its rows are the records of past turns, which outlive the activity.
constexpr std::int32_t multiplierTurntable = 12159;

// The record or the detail may be missing.
void applyClaim(const ActRewardDrawRsp& claim, ActIconInfo* icon, ActInfoRsp* detail);
void tellOfClaim(const ActRewardDrawRsp& claim);

}  // namespace kite
