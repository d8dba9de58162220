/*
 * Describes two draws that differ only in their id, where a pool is an officer's place in the
 * activity's list. Price and prizes both go through officerPool, so they come from the same
 * officer's row.
 */
#include "kite/rule/activity/draw/officer_pools.h"

#include "kite/rule/activity/descriptor.h"

namespace kite::activity {

// The place gives the officer's number, and the number gives the row. In a list of three, place 5
// turns into 1. Only the upper end is checked, so callers must count from 1.
Cell officerPool(const ActivityState& state, int place) {
  const Cell officers = state.cell("junguanliebiao");
  return activityTable(
      "JunGuanliebiaoCfg")[officers[place <= officers.size() ? place : 1].number()];
}

namespace {

Activity officerPools(std::int32_t id) {
  // The same for every grade. Pools beyond a shorter list repeat the first officer.
  constexpr int mostOfficers = 5;
  return {.id = id,
          .parts = {
              Draw{.tab = "commanderList_1004",
                   .pools = mostOfficers,
                   .freeIn = 2,
                   .price =
                       [](const ActivityState& state, int count, int pool) {
                         // The second step is the whole price of a draw of many and is not
                         // multiplied by the count.
                         const Cell price = officerPool(state, pool)["price"];
                         return price.step(count == 1 ? 1 : 2).number();
                       },
                   .prizes = [](const ActivityState& state,
                                int pool) { return officerPool(state, pool)["creward"].prizes(); }},
              TextLine{"commanderList_1004", "activity_1008"},
              Goals{.title = "activity_1310", .counts = own("draws"), .counterIn = 1}}};
}

const ActivityRow chosenOfficer(officerPools(YYHD_CHOSEN_OFFICER));
const ActivityRow allOfficers(officerPools(YYHD_OFFICER_POOLS));

}  // namespace
}  // namespace kite::activity
