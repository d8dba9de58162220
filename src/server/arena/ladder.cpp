#include "server/arena/ladder.h"

#include "kite/config/arena/arena.h"
#include "kite/core/random.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/chat/chat.h"
#include "server/days.h"
#include "server/service/rankings.h"
#include "server/stand_ins.h"
#include "server/troop/formations.h"

namespace server {
namespace {

constexpr std::int32_t publicRanks = 10, topTenNotice = 4;

struct Ladder {
  std::vector<RoleId> ids;  // the best first
};

// The ladder mixes roles and robots, so an id is looked up first as a role and then as a robot's
// row. One that is neither gets a nameless troop without units, so callers need no special case.
Contestant contestant(const World& world, RoleId id) {
  if (const auto* role = findRole(world, id)) return contestantOf(*role, arenaLineUp(*role));
  const auto* robot = config<JJCaidiannaoCfg>().find(std::int32_t(id));
  if (!robot) return {monsterTroop(id, "", {})};
  std::vector<WeaponUnit> lineUp;
  for (const auto& units : robot->unitList) lineUp.push_back({units.slot, units.id, units.amount});
  return {.troop = monsterTroop(id, robot->name, lineUp), .robotLevel = robot->lv};
}

// The number of ids must stay the same, as sortOthers takes one from the result for each place it
// fills.
std::vector<RoleId> strongestFirst(const World& world, const std::vector<RoleId>& ids) {
  std::vector<Ranked> byPower;
  for (const RoleId id : ids) byPower.push_back({id, contestant(world, id).troop.power()});
  std::vector<RoleId> sorted;
  for (const auto& entry : boardOf(std::move(byPower), 0).entries) sorted.push_back(entry.id);
  return sorted;
}

// Robots and stand-ins by the power of their troops; the players keep their order below them.
void seedLadder(World& world) {
  auto others = standIns(world);
  for (const auto& robot : config<JJCaidiannaoCfg>()) others.push_back(robot.id);
  auto ids = strongestFirst(world, others);
  // The old list is read before it is replaced, or the players on it would be lost.
  std::ranges::copy_if(world.read<Ladder>().ids, std::back_inserter(ids), isHuman);
  world.shared.get<Ladder>().ids = std::move(ids);
}

// The others change places among themselves when their strength has changed. Players keep theirs.
void sortOthers(World& world) {
  auto& ids = world.shared.get<Ladder>().ids;
  std::vector<RoleId> others;
  std::ranges::copy_if(ids, std::back_inserter(others), std::not_fn(isHuman));
  others = strongestFirst(world, others);
  // The players' places are skipped: with B stronger than A, the order A, player, B becomes B,
  // player, A.
  auto next = others.begin();
  for (auto& id : ids)
    if (!isHuman(id)) id = *next++;
  for (const auto& [id, presence] : std::map(world.online))
    if (arenaRankOf(world, id) > 0) tellLadder(world, id);
}

std::vector<ItemCount> prizeFor(const World& world, RoleId winner) {
  auto prize = arenaSettings().winAward;
  for (auto& item : prize) item.count *= levelOf(roleAt(world, winner));
  return prize;
}

// The stand-in at this rank, if there is one, challenges the one above.
void challengeUpward(World& world, std::int64_t rank) {
  const auto& ids = world.read<Ladder>().ids;
  // Rank 1 has nobody above it. Rank 5 is at index 4 and challenges the one at index 3.
  if (rank < 2 || rank > std::ssize(ids) || !isStandIn(ids[std::size_t(rank - 1)])) return;
  fightForRank(world, ids[std::size_t(rank - 1)], ids[std::size_t(rank - 2)]);
}

const Feature ladder([] {
  afterPopulating(seedLadder);
  due(standInsReady, [](World& world, auto) { sortOthers(world); });
  serverHabit("arenaTopTen", secondsOfHour / 2,
              [](World& world) { challengeUpward(world, random(2, publicRanks)); });
  // Picks the place directly below the player. For one who has not joined, 0 + 1 gives rank 1,
  // which challengeUpward turns down.
  habit("arenaChallenge", 4 * secondsOfHour, [](Player& human) {
    challengeUpward(human.world, arenaRankOf(human.world, human.id) + 1);
  });

  const auto describe = [](const World& world, RankData& row) {
    const auto entry = arenaEntry(world, row.id);
    row.name = entry.name;
    row.level = entry.lv;
    row.value = entry.power;
  };
  ranks(RankType::Arena, {[](const Player& p) { return arenaLadder(p.world); }, describe});
  answer<ArenaTheFirstReq>([](Player& p, auto&) {
    const auto& ids = p.world.read<Ladder>().ids;
    return ids.empty() ? ArenaTheFirstRsp{} : ArenaTheFirstRsp{arenaEntry(p.world, ids.front())};
  });
});

}  // namespace

Board arenaLadder(const World& world) {
  Board board;
  for (const RoleId id : world.read<Ladder>().ids)
    board.entries.push_back({id, 0, std::int32_t(board.entries.size()) + 1});
  return board;
}

std::int32_t arenaRankOf(const World& world, RoleId id) {
  return placeIn(world.read<Ladder>().ids, id);
}

void joinArena(Player& p) {
  // Without this, a player who comes to an empty ladder would stand at rank 1.
  if (p.world.read<Ladder>().ids.empty()) seedLadder(p.world);
  if (arenaRankOf(p.world, p.id) == 0) p.world.shared.get<Ladder>().ids.push_back(p.id);
}

WeaponFormation arenaLineUp(const State& role) {
  if (isStandIn(role.roleId)) return tournamentDefault(role);
  return presentLineUp(role, role.get<ArenaFormation>().lineUp, Muster::Everybody);
}

ArenaRankEntry arenaEntry(const World& world, RoleId id) {
  const auto side = contestant(world, id);
  const auto level = side.role ? std::int32_t(levelOf(side.role->get<Role>())) : side.robotLevel;
  return {id, arenaRankOf(world, id), side.troop.name, level, side.troop.power()};
}

// The set sorts the ranks and drops doubles. From 100 it holds 55, 70, 85, 95, 99 and 100, and the
// first loop adds 98. From 3 it holds only 1 to 3, and the second loop adds 4 to 7; a ladder that
// ends sooner gives a shorter list.
std::vector<std::int32_t> ranksInReach(std::int32_t own, std::int32_t lowest) {
  constexpr std::size_t listed = 7;
  std::set<std::int32_t> ranks{own, std::max(own - 1, 1)};
  for (const int percent : {55, 70, 85, 95}) ranks.insert(std::max(own * percent / 100, 1));
  // Near the top these fall together; the neighbors fill the list, those above first.
  for (auto rank = own; rank >= 1 && ranks.size() < listed; --rank) ranks.insert(rank);
  for (auto rank = own; rank <= lowest && ranks.size() < listed; ++rank) ranks.insert(rank);
  return {ranks.begin(), ranks.end()};
}

FightResV2 fightForRank(World& world, RoleId challenger, RoleId defender) {
  const auto lower = arenaRankOf(world, challenger), upper = arenaRankOf(world, defender);
  auto result = fightBout(world, contestant(world, challenger), contestant(world, defender),
                          {.isPublic = upper <= publicRanks, .prize = prizeFor(world, challenger)});
  if (result.result == 1 && upper < lower) {
    // The client tells of a lost rank only if it knows the former one.
    if (isOnline(world, defender)) tellLadder(world, defender);
    // Ranks count from 1 and the list from 0: when rank 12 beats rank 9, indexes 11 and 8 are
    // swapped, and the challenger is announced at rank 9.
    auto& ids = world.shared.get<Ladder>().ids;
    std::swap(ids.at(std::size_t(upper - 1)), ids.at(std::size_t(lower - 1)));
    if (isOnline(world, defender)) tellLadder(world, defender);
    if (upper <= publicRanks)
      announce(world, {TopicKind::Server, homeServer}, topTenNotice,
               {contestant(world, challenger).troop.name, upper});
  }
  return result;
}

}  // namespace server
