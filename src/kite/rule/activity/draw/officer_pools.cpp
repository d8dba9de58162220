#include "kite/rule/activity/draw/officer_pools.h"

#include "kite/rule/activity/descriptor.h"

namespace kite::activity {

Cell officerPool(const ActivityState& state, int place) {
  return activityTable("JunGuanliebiaoCfg")[state.cell("junguanliebiao")[place].number()];
}

namespace {

Activity officerPools(std::int32_t id, int pools) {
  return {.id = id,
          .parts = {
              Draw{.tab = "commanderList_1004",
                   .pools = pools,
                   .freeIn = 2,
                   .price =
                       [](const ActivityState& state, int count, int pool) {
                         const Cell price = officerPool(state, pool)["price"];
                         return price.step(count == 1 ? 1 : 2).number();
                       },
                   .prizes = [](const ActivityState& state,
                                int pool) { return officerPool(state, pool)["creward"].prizes(); }},
              Goals{.title = "activity_1310", .counts = own("draws"), .counterIn = 1}}};
}

const ActivityRow chosenOfficer(officerPools(YYHD_CHOSEN_OFFICER, 5));
const ActivityRow allOfficers(officerPools(YYHD_OFFICER_POOLS, 3));

}  // namespace
}  // namespace kite::activity
