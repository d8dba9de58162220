#include <algorithm>

#include "kite/config/table.h"
#include "kite/core/random.h"
#include "kite/message/world/world.h"
#include "kite/rule/role/role.h"
#include "kite/rule/world/raid.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/corps/corps.h"
#include "server/days.h"
#include "server/main/guide.h"
#include "server/stand_ins.h"
#include "server/troop/formations.h"
#include "server/world/map.h"
#include "server/world/marches.h"

// What happens on the world map by itself: refugees come, and stand-ins gather and raid.
namespace server {
namespace {

using namespace GameDef;

struct MapLife {
  std::vector<std::int32_t> refugeesTaken;  // today
  std::int32_t raidedOnDay = 0;
  double invitedAt = 0;  // by a comrade, to a mine
};

std::vector<std::int32_t> waitingRefugees(const Player& p) {
  std::vector<std::int32_t> ids;
  for (const auto& row : config<NanMinCfg>())
    if (std::ranges::count(p.read<MapLife>().refugeesTaken, row.id) == 0) ids.push_back(row.id);
  return ids;
}

bool looksAtWorldMap(const Player& p) {
  const auto& watched = p.world.online.at(p.id).watched;
  return watched.contains(TopicKind::Map) && watched.at(TopicKind::Map) == WorldMap;
}

// The stand-ins who could send a troop now, the nearest first.
std::vector<RoleId> neighborsOf(const Player& human, std::size_t most) {
  auto ids = standIns(human.world);
  std::ranges::stable_sort(ids, {}, [&](RoleId id) {
    return WorldUtil::squaredDistance(std::int32_t(human.role.zuoBiao),
                                      std::int32_t(roleAt(human.world, id).zuoBiao));
  });
  ids.resize(std::min(ids.size(), most));
  std::erase_if(ids, [&](RoleId id) { return !canMarch(human.world, id); });
  return ids;
}

// The mines next to the player's base are left to the player.
void gatherNearby(Player& human) {
  constexpr int leftAlone = 4;  // tiles
  const auto ids = looksAtWorldMap(human) ? neighborsOf(human, 20) : std::vector<RoleId>{};
  if (ids.empty()) return;
  Player standIn(human.world, ids[std::size_t(random(0, std::ssize(ids) - 1))]);
  const int level = std::min(fairMineLevel(levelOf(standIn.role)), openMineLevel(human.world));
  const auto start = std::int32_t(standIn.role.zuoBiao + random(-3, 3) * 1001);
  const auto mine = tileMap().getKuangDianNearBy(start, 1, level);
  if (mine && tileMap().mineAt(*mine)->wzzd == NoZone &&
      WorldUtil::getTileDistance(*mine, std::int32_t(human.role.zuoBiao)) > leftAlone &&
      !isTarget(human.world, WorldMap, *mine))
    act(standIn, marchRequest(TROOP_RES, *mine, strongestLineUp(standIn.state())));
}

// A member of the player's corps sets out for a shared mine that suits both, and invites the
// player, if he has a troop at home and hasn't been asked for a while: together they gather faster.
void gatherTogether(Player& human) {
  constexpr double pause = 2 * secondsOfHour;
  const RoleId id = human.role.junTuanId == 0 ? 0 : someStandIn(human);
  if (id == 0 || !canMarch(human.world, id) || !canMarch(human.world, human.id) ||
      isGuided(human) || human.world.now < human.read<MapLife>().invitedAt + pause)
    return;
  Player member(human.world, id);
  const auto level = std::min({fairMineLevel(levelOf(human.role)),
                               fairMineLevel(levelOf(member.role)), openMineLevel(human.world)});
  // The nearest of the richest.
  std::vector<std::tuple<int, std::int64_t, std::int32_t>> mines;
  for (const auto& [pos, object] : tileMap().objects()) {
    const auto* mine = tileMap().mineAt(pos);
    if (mine && mine->zudui == mine->shared && mine->wzzd == NoZone && mine->lvl <= level &&
        !isTarget(human.world, WorldMap, pos))
      mines.emplace_back(-mine->lvl,
                         WorldUtil::squaredDistance(std::int32_t(human.role.zuoBiao), pos), pos);
  }
  if (mines.empty()) return;
  const auto pos = std::get<2>(std::ranges::min(mines));
  act(member, marchRequest(TROOP_RES, pos, strongestLineUp(member.state())));
  act(member, TeamInviteReq{{human.id}, InviteToMine, pos});
  human.get<MapLife>().invitedAt = human.world.now;
}

// Once a day a neighbor attacks: the strongest of those whom the base resists. While too few units
// are at home to resist anybody, it takes a comrade, and the neighbors come less often.
void raid(Player& human) {
  constexpr std::int64_t firstRaidLevel = 15;
  const auto daysAgo = dayOf(human.world) - human.read<MapLife>().raidedOnDay;
  if (levelOf(human.role) < firstRaidLevel || !looksAtWorldMap(human) ||
      isShielded(human.state(), WorldMap) || daysAgo < 1)
    return;
  const Troop defense = defenceOf(human.state());
  const auto powerOf = [&](RoleId id) { return strongestTroopOf(look(human.world, id)).power(); };
  auto ids = neighborsOf(human, 10);
  std::erase_if(ids, [&](RoleId id) { return areAllies(human.role, roleAt(human.world, id)); });
  const bool isWeak =
      std::ranges::none_of(ids, [&](RoleId id) { return resists(defense, powerOf(id)); });
  if (isWeak && daysAgo < 3) return;
  std::erase_if(ids, [&](RoleId id) {
    return isWeak ? guardAgainst(human.world, human.id, powerOf(id)) == 0
                  : !resists(defense, powerOf(id));
  });
  if (ids.empty()) return;
  Player standIn(human.world, std::ranges::max(ids, {}, powerOf));
  act(standIn, marchRequest(TROOP_PLAYER, std::int32_t(human.role.zuoBiao),
                            strongestLineUp(standIn.state())));
  human.get<MapLife>().raidedOnDay = dayOf(human.world);
}

const Feature mapLife([] {
  habit("gather", 45, gatherNearby);
  habit("gatherTogether", 300, gatherTogether);
  habit("raid", 1800, raid);
  answer<RefugeeListReq>([](Player& p, auto&) { return RefugeeListRsp{waitingRefugees(p)}; });
  answer<RefugeeRewardReq>([](Player& p, auto& m) {
    if (std::ranges::count(waitingRefugees(p), m.id) == 0) refuse(Code::Impossible);
    p.get<MapLife>().refugeesTaken.push_back(m.id);
    for (const auto& [id, count] : config<NanMinCfg>().find(m.id)->reward) give(p, id, count);
    return RefugeeRewardRsp{m.id};
  });
  due("day", [](Player& p, auto) {
    if (!p.read<MapLife>().refugeesTaken.empty())
      p.push(RefugeeBornNotify{std::exchange(p.get<MapLife>().refugeesTaken, {})});
  });
});

}  // namespace
}  // namespace server
