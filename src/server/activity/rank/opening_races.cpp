#include "kite/rule/activity/rank/deeds.h"
#include "kite/rule/bands.h"
#include "server/activity/ranks.h"
#include "server/build/base.h"
#include "server/corps/corps.h"
#include "server/service/mail.h"

namespace server {
namespace {

constexpr std::int32_t firstRace = 12199;
constexpr std::int32_t firstRankMail = 3001;  // the others follow as the ids of their races do

// In a race of corps, every member gets the reward of the corps's rank.
void mailRankRewards(World& world, const ActivityState& race) {
  const Ranks& ranks = *race.activity().ranks();
  const auto bands = bandsOf(race, ranks);
  const Board final = standingsOf(world, race.id());
  for (const Ranked& entry : final.entries) {
    const auto* band = bandOf(bands, entry.rank, &Band::ranks);
    if (!band) continue;
    std::vector<RoleId> winners;
    if (!ranks.isOfCorps) {
      winners = {entry.id};
    } else {
      for (const auto& seat : corpsWithId(world, entry.id).members) winners.push_back(seat.roleId);
    }
    for (RoleId winner : winners) {
      if (isStandIn(winner)) continue;
      sendMail(world, winner,
               {.cfgId = firstRankMail + race.id() - firstRace,
                .args = {entry.rank},
                .items = band->reward});
    }
  }
}

const Feature openingRaces([] {
  measures(Deed::BuildingLevels, [](const State& role, auto) {
    std::int64_t sum = 0;
    for (const auto& [id, building] : role.get<Base>().buildings) sum += building.lv;
    return sum;
  });
  onAnyStage([](World& world, EventId event, const Stage& stage) {
    const ActivityState race{.icon = {.id = event}};
    if (stage.state == ClaimStage && race.common().actType == ActOpenServer)
      mailRankRewards(world, race);
  });
});

}  // namespace
}  // namespace server
