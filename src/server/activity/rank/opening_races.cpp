/*
 * Shows who holds the leading places in six opening races and mails the rewards when a race of
 * this type reaches its claim stage. It also defines the measure of building levels, the sum over
 * a player's base. The standings themselves come from the shared ranking code.
 */
#include "kite/rule/activity/rank/deeds.h"
#include "kite/rule/corps/corps.h"
#include "server/activity/ranks.h"
#include "server/answer.h"
#include "server/build/base.h"

namespace server {
namespace {

constexpr std::int32_t firstRace = 12199;
constexpr std::int32_t firstRankMail = 3001;  // the others follow as the ids of their races do

void showLeaders(Run& run) {
  if (!run.isForPage()) return;
  const World& world = run.p.world;
  const Ranks& ranks = *run.activity.ranks();
  const Board all = standingsOf(world, run.id);
  run.state.detail.playerInfo = {
      {.roleId = run.p.id, .maoziId = all.rankOf(rankedIdOf(run, ranks))}};
  // The number also counts the bands that get no row, so rows keep the number of their band. With
  // bands for ranks 1, 2 to 5 and 6, the rows are 1 and 3.
  for (std::int32_t number = 0; const Band& band : bandsOf(run.state, ranks)) {
    ++number;
    if (!band.ranks.isSingle() || band.ranks.first > std::ssize(all.entries)) continue;
    // Ranks start at 1 and entries at 0; the check above keeps the index within the board.
    const auto& first = all.entries[std::size_t(band.ranks.first) - 1];
    const RankData holder = rankRowOf(world, first, ranks.isOfCorps);
    ActDetailRow& row = run.state.putRankRow(number);
    row.value = holder.value1;
    row.value1 = holder.name;
    if (ranks.isOfCorps) row.subStatus = {holder.value3, memberLimit(holder.level)};
  }
}

const RulesRow races[] = {{12199, {.detail = showLeaders}}, {12200, {.detail = showLeaders}},
                          {12201, {.detail = showLeaders}}, {12204, {.detail = showLeaders}},
                          {12205, {.detail = showLeaders}}, {12206, {.detail = showLeaders}}};

const Feature openingRaces([] {
  measures(Deed::BuildingLevels, [](const State& role, auto) {
    std::int64_t sum = 0;
    for (const auto& [id, building] : role.get<Base>().buildings) sum += building.lv;
    return sum;
  });
  onAnyStage([](World& world, EventId event, const Stage& stage) {
    const ActivityState race = stateOf(world, event);
    // Race 12201, for example, sends mail 3001 + 12201 - 12199 = 3003.
    if (stage.state == ClaimStage && race.common().actType == ActOpenServer)
      mailRankRewards(world, event, firstRankMail + event - firstRace);
  });
});

}  // namespace
}  // namespace server
