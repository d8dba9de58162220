/*
 * Scores the contest between servers and ranks both the players and the servers. pointsOf scores
 * one role, allPlayers makes the board of players from it, and serversByPoints sums that board by
 * server. When the claim stage comes, decideForServers saves the server board, and serversByPoints
 * returns the saved one from then on. Goals and the rank request read from these two boards.
 */
#include "kite/rule/activity/special/contest.h"

#include "kite/message/activity/services.h"
#include "kite/rule/activity/special/ids.h"
#include "kite/rule/role/role.h"
#include "server/activity/ranks.h"
#include "server/answer.h"
#include "server/servers.h"
#include "server/stand_ins.h"

// The contest between servers. The players of the other servers score by their pace.
namespace server {
namespace {

using namespace GameDef;

std::int64_t pointsOf(const World& world, const State& role, const ActIconInfo& icon) {
  const ActivityState state{.icon = icon};
  if (isStandIn(role.roleId))
    return pacedScore(world, role, icon, double(state.activity().ranks()->pace));
  const auto count = [&](const Measure& what) {
    return countOf(world, role.roleId, icon, {Count::Span::Run, what});
  };
  std::int64_t sum = 0;
  for (int task = 1; task <= contestTasks; ++task) sum += contestPoints(state.row(), task, count);
  return sum;
}

Board allPlayers(const World& world) {
  const auto icon = iconOf(world, YYHD_ACT_12154_ID).value_or(ActIconInfo());
  return board(world, onServer(0), [&](const State& role) { return pointsOf(world, role, icon); });
}

constexpr std::int32_t serverBoard = 1;  // beside that of the players

// The points of smaller servers are scaled up to the number of players of the largest.
Board serversByPoints(const World& world, const Board& players) {
  // Once saved, the result no longer moves with later points or with the number of players.
  if (const Board* final = awarded(world, YYHD_ACT_12154_ID, serverBoard)) return *final;
  std::map<std::int32_t, std::int64_t> sums, sizes;
  // Starting each server at 0 keeps those without points on the board.
  for (std::int32_t server = homeServer; server < homeServer + serverCount; ++server)
    sums[server] = 0;
  // Counts all roles, also those without points, so inactive players lower their server's result.
  for (const auto& [id, role] : world.roles) ++sizes[serverOf(role)];
  for (const Ranked& player : players.entries)
    sums[serverOf(look(world, player.id))] += player.score;
  std::int64_t largest = 0;
  for (const auto& [server, size] : sizes) largest = std::max(largest, size);
  std::vector<Ranked> entries;
  // A sum of 300 from 80 players becomes 300 * 200 / 80 = 750 if the largest server has 200.
  // Dividing first would cut 300 / 80 to 3 and give 600. A server without roles gets 0, which
  // avoids a division by zero.
  for (const auto& [server, sum] : sums)
    entries.push_back({server, sizes[server] > 0 ? sum * largest / sizes[server] : 0});
  return boardOf(std::move(entries), 0);
}

std::optional<std::int64_t> countContest(Run& run, const std::string& name) {
  const World& world = run.p.world;
  // Answered before the boards are made, as the player's own points don't need them.
  if (name == "points") return pointsOf(world, run.p.state(), run.state.icon);
  // Being ahead is not yet winning: the goal stays at 0 until the ranks of the players have been
  // awarded.
  if (name == "hasWon" && !awarded(world, run.id)) return 0;
  const Board players = standingsOf(world, run.id);
  const auto server = serverOf(run.p.state());
  if (name == "serverPoints") return serversByPoints(world, players).scoreOf(server);
  // Players without points of their own don't share in their server's victory.
  return players.scoreOf(run.p.id) > 0 && serversByPoints(world, players).rankOf(server) == 1;
}

void showTasks(Run& run) {
  for (std::int32_t task = 1; task <= contestTasks; ++task) run.state.put(task);
  run.state.setParam(3, awarded(run.p.world, run.id) != nullptr);
}

const RulesRow contest(YYHD_ACT_12154_ID,
                       {.count = countContest, .detail = showTasks, .board = allPlayers});

ActTopRankFormSyncRsp standingsFor(Player& p) {
  constexpr std::int64_t listed = 20;
  if (!runsFor(p, YYHD_ACT_12154_ID)) refuse(Code::ActivityOver);
  const Board players = standingsOf(p.world, YYHD_ACT_12154_ID);
  ActTopRankFormSyncRsp answer{.srvName = serverName(serverOf(p.state()))};
  const Board servers = serversByPoints(p.world, players);
  // Servers are listed by number and not by rank.
  for (std::int32_t server = homeServer; server < homeServer + serverCount; ++server)
    answer.scoreList.push_back({servers.scoreOf(server), serverName(server)});
  const auto add = [&](const Ranked& player) {
    const State& role = look(p.world, player.id);
    answer.rankList.push_back({.id = player.id,
                               .rank = player.rank,
                               .name = role.get<Role>().jueSeMing,
                               .value = player.score,
                               .value2 = serverName(serverOf(role)),
                               .value3 = player.id == p.id,
                               .level = std::int32_t(levelOf(role.get<Role>()))});
  };
  for (const Ranked& player : players.page(1, listed)) add(player);
  // The player's own line is added below the first 20 only when the rank is beyond them; at rank
  // 20 it is already in the list.
  if (const auto rank = players.rankOf(p.id); rank > listed)
    add({p.id, players.scoreOf(p.id), rank});
  return answer;
}

// Runs at each change of stage and at the start of the server, and does nothing outside the claim
// stage. A repeat awards the same ranks, because serversByPoints hands back the board that was
// saved.
void decideForServers(World& world) {
  if (stageOf(world, YYHD_ACT_12154_ID).state != ClaimStage) return;
  const Board players = standingsOf(world, YYHD_ACT_12154_ID);
  award(world, YYHD_ACT_12154_ID, serversByPoints(world, players), serverBoard);
}

const Feature standings([] {
  onStage(YYHD_ACT_12154_ID, [](World& world, auto&) { decideForServers(world); });
  atStart(decideForServers);  // earlier versions have saved the ranks of the players alone
  answer<ActTopRankFormSyncReq>([](Player& p, auto&) { return standingsFor(p); });
});

}  // namespace
}  // namespace server
