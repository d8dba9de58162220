#pragma once
#include "kite/rule/activity/descriptor.h"

// Exchanges for tokens that the activity keeps, and not the bag. The detail has a row for each
// token, under the id of its item.
namespace kite::activity {

constexpr std::int32_t salvageTrade = 12095;

void readHeldTokens(const ActivityState& state, Pack& pack);
// The columns daoju_, cailiao_, num_ and reset_ say what is given for what, how often, and whether
// that begins anew each day.
Offers tokenExchange(std::string tab, OfferLayout layout);

}  // namespace kite::activity
