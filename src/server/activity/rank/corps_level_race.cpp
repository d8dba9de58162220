/*
 * Ranks the corps of this server by level and counts the level of a player's corps for event
 * 12008. Until a final board is awarded, the ranking request gets one built by corpsByLevel at
 * that moment.
 */
#include "kite/message/activity/services.h"
#include "server/activity/ranks.h"
#include "server/corps/corps.h"

namespace server {
namespace {

std::optional<std::int64_t> ownCorpsLevel(Run& run, const std::string&) {
  const World& world = run.p.world;
  const Corps* corps = world.all<Corps>().find(corpsInRace(world, run.id, run.p.id));
  // A player without a corps, or whose corps has ended, counts 0.
  return corps ? corps->level() : 0;
}

Board corpsByLevel(const World& world) {
  std::vector<Ranked> entries;
  for (const Corps& corps : world.all<Corps>())
    if (corps.server == homeServer) entries.push_back({corps.id, corps.level()});
  return boardOfCorps(world, std::move(entries));
}

const RulesRow corpsLevelRace(12008, {.count = ownCorpsLevel,
                                      .board = corpsByLevel,
                                      .hasCorpsGoals = true});

const Feature leadingCorps([] {
  answer<ActCorpLvRankReq>([](Player& p, auto&) {
    constexpr std::int64_t listed = 10;
    const Board all = standingsOf(p.world, Run(p, 12008).id);
    ActCorpLvRankRsp answer;
    for (const Ranked& entry : all.page(1, listed)) {
      RankData& row = answer.rankList.emplace_back(rankRowOf(p.world, entry, true));
      // rankRowOf puts the number of members in value3 and the power in value; this list shows the
      // members in value instead.
      row.value = row.value3;
    }
    return answer;
  });
});

}  // namespace
}  // namespace server
