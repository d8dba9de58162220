#include "server/world/map_events.h"

#include "kite/rule/item_sum.h"
#include "kite/rule/role/role.h"
#include "server/activity/ranks.h"
#include "server/corps/corps.h"
#include "server/deeds.h"
#include "server/service/mail.h"
#include "server/stand_ins.h"

namespace server {
namespace {

struct MapEventScore {
  std::int64_t score = 0;
  // The world time of the last gain, which decides between equal scores.
  double reachedAt = 0;
};

// entry.id is a role's or a corps's id depending on who, so the board and who must match.
RankData rowOf(const World& world, const Ranked& entry, Contestants who) {
  RankData row{.id = entry.id, .rank = entry.rank, .value = entry.score, .value1 = entry.score};
  if (who == Contestants::Players) {
    row.name = roleAt(world, entry.id).jueSeMing;
    row.level = std::int32_t(levelOf(roleAt(world, entry.id)));
  } else {
    row.name = nameOfCorps(world, entry.id);
    // A corps that can no longer be found still gets a row, with its level left at the default.
    if (const auto* corps = world.all<Corps>().find(entry.id)) row.level = corps->level();
  }
  return row;
}

}  // namespace

// The default state 1 is the one that eventBoard treats as a run in progress.
void requireStage(const World& world, EventId event, std::int32_t state) {
  if (stageOf(world, event).state != state) refuse(Code::MapEventClosed);
}

void addEventScore(Player& p, EventId event, std::int64_t score) {
  auto& own = ofRun<MapEventScore>(p, event);
  own.score += score;
  // An addition of zero must not renew the time, or a player would fall behind others with the
  // same score without having gained anything.
  if (score > 0) own.reachedAt = p.world.now;
}

std::int64_t eventScoreOf(const World& world, RoleId id, EventId event) {
  return readRun<MapEventScore>(world, id, event).score;
}

Board eventBoard(const World& world, EventId event,
                 const std::function<double(double power)>& reached) {
  // Once awarded, the stored board is used, so later changes to scores or power cannot alter the
  // ranks.
  if (const Board* final = awarded(world, event)) return *final;
  const Stage stage = stageOf(world, event);
  // The share of the run that has passed: from 1000 until 5000, at 2000, it is 0.25. Outside a run
  // it is 1 if there has been one, which gives final scores, and 0 before the first.
  const double played =
      stage.state == 1 ? (world.now - stage.from) / (stage.until - stage.from) : stage.run > 0;
  const auto scoreOf = [&](const State& role) {
    return isStandIn(role.roleId)
               ? pacedScore(role, event * 1000LL + stage.run, played * secondsOfDay,
                            reached(double(role.get<Role>().zhanDouLi)))
               : eventScoreOf(world, role.roleId, event);
  };
  return firstComeFirst(board(world, onServer(), scoreOf), [&](RoleId id) {
    return readRun<MapEventScore>(world, id, event).reachedAt;
  });
}

// For corps the players' board is ignored, and the own row is that of the corps for which the
// player takes part.
EventRanking rankingFor(const Player& p, EventId event, const Board& players, Contestants who) {
  return who == Contestants::Corps ? rankingOn(p.world, corpsRanks(p.world, event),
                                               corpsInRace(p.world, event, p.id), who)
                                   : rankingOn(p.world, players, p.id, who);
}

EventRanking rankingOn(const World& world, const Board& ranked, std::int64_t own, Contestants who) {
  constexpr std::int64_t listed = 50;
  // Looked up on the whole board, so players beyond the 50 listed still see their own rank.
  EventRanking ranking{.selfRank =
                           rowOf(world, {own, ranked.scoreOf(own), ranked.rankOf(own)}, who)};
  for (const auto& entry : ranked.page(1, listed))
    ranking.rankList.push_back(rowOf(world, entry, who));
  return ranking;
}

std::vector<RankData> rankRowsOf(const World& world, std::span<const Ranked> entries) {
  std::vector<RankData> rows;
  for (const auto& entry : entries) rows.push_back(rowOf(world, entry, Contestants::Players));
  return rows;
}

std::vector<ItemCount> prizesWon(const World& world, RoleId id, EventId event, const Board& players,
                                 const EventPrizes& prizes) {
  // Rank 0 means not on the board. Leaving here also withholds the corps's prize from members who
  // did not score.
  if (players.rankOf(id) == 0) return {};
  auto items = prizeOfRank(prizes.players, players.rankOf(id));
  if (sharesInCorpsPrize(world, event, id))
    addItems(items, prizeOfRank(prizes.corps,
                                corpsRanks(world, event).rankOf(corpsInRace(world, event, id))));
  return items;
}

void mailPrizes(World& world, EventId event, const Board& players, const EventPrizes& prizes) {
  for (const auto& [id, score, rank] : players.entries) {
    if (!isHuman(id)) continue;
    if (const auto items = prizesWon(world, id, event, players, prizes); !items.empty())
      sendMail(world, id, {.cfgId = event, .args = {rank}, .items = items});
  }
}

std::int32_t buildingLevelOf(const State& role, std::int32_t type) {
  return std::int32_t(counted(role, measure(Deed::BuildingLevel, type)));
}

// One entry per unit in the same order; units with the same id are not added together.
std::vector<ItemCount> unitCountsOf(const std::vector<WeaponUnit>& units) {
  std::vector<ItemCount> counts;
  for (const auto& each : units) counts.push_back({each.id, each.amount});
  return counts;
}

}  // namespace server
