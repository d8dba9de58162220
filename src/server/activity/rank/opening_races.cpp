#include "kite/rule/activity/rank/deeds.h"
#include "server/activity/ranks.h"
#include "server/answer.h"
#include "server/build/base.h"

namespace server {
namespace {

constexpr std::int32_t firstRace = 12199;
constexpr std::int32_t firstRankMail = 3001;  // the others follow as the ids of their races do

const Feature openingRaces([] {
  measures(Deed::BuildingLevels, [](const State& role, auto) {
    std::int64_t sum = 0;
    for (const auto& [id, building] : role.get<Base>().buildings) sum += building.lv;
    return sum;
  });
  onAnyStage([](World& world, EventId event, const Stage& stage) {
    const ActivityState race{.icon = {.id = event}};
    if (stage.state == ClaimStage && race.common().actType == ActOpenServer)
      mailRankRewards(world, event, firstRankMail + event - firstRace);
  });
});

}  // namespace
}  // namespace server
