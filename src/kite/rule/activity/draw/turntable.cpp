/*
 * Reads the turns of a turntable from the activity's row, where the columns numbered by turn hold
 * its price, its condition and the multiples it can win.
 */
#include "kite/rule/activity/draw/turntable.h"

#include "kite/rule/activity/descriptor.h"

namespace kite::activity {

Turn turnOf(const ActivityState& state, std::int64_t number) {
  const Cell row = state.row(), condition = row.at("conditong_", number);
  return {row.at("cost_", number).number(), condition[1].id(), condition[2].number()};
}

std::vector<Prize> multiplesOf(const ActivityState& state, std::int64_t number) {
  std::vector<Prize> all;
  // The amount of gold is a multiple of the price and not a sum: 15000 stands for 1.5 times.
  for (Cell sector : state.row().at("reward_", number).entries())
    all.push_back(
        {{GameDef::ITEM_GOLD, sector[1].number()}, sector[2].number(), sector[3].number()});
  return all;
}

namespace {

const ActivityRow turntable({.id = YYHD_TURNTABLE,
                             .screen = "ActLuckyDrawMod",
                             .keepsRecords = true});

}  // namespace
}  // namespace kite::activity
