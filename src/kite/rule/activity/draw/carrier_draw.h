#pragma once
#include "kite/rule/activity/descriptor.h"

namespace kite::activity {

// Materials from the draw are traded in two lists: a row for each carrier on show, with the key 100
// and its number, and rows for everyone.
constexpr std::int32_t carrierDraw = 12062, carrierKeys = 100;
constexpr auto exchangeTab = "activity_1283";

// Whether the player is asked before an exchange. In the table, the goods then have a third number.
bool asksBeforeExchange(const ActivityState& state, const Pack& pack);
const Offers& carrierExchange();  // in the order of the column `hangmu`
const Offers& commonExchange();

}  // namespace kite::activity
