#pragma once
#include "kite/rule/activity/ids.h"
#include "kite/rule/activity/parts.h"
#include "kite/rule/ship/ship.h"

// Draws that yield the parts of something large. The parts lie in the bag, so what is left over
// waits there for the next run.
namespace kite::activity {

constexpr std::int32_t warLions = 12027, missileProgram = 12056, timeShip = GameDef::YYHD_TIME_SHIP;

// One of the things that the parts make, by its key: its goods, and the parts as its price.
Pack assemblyOf(const ActivityState& state, std::int32_t key = 1);

// The carrier that the time ship's parts are traded for, and one of each of them.
std::int32_t timeCarrier(const ActivityState& state);
std::vector<ItemCount> timeShipParts(const ActivityState& state);
// What becomes of a carrier that is traded for one of this kind. It keeps its level, refits and
// equipment, as far as the new one has room for them.
ShipData tradedFor(const HangMuCfg& row, ShipData ship);
constexpr std::int32_t timePoint = 73100020;  // pays in the exchange

}  // namespace kite::activity
