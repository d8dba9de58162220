/*
 * Keeps players' bases on the maps and answers requests to look around, search, relocate and
 * scout. The home tile lives in the role, the tiles on other maps in Outposts, and basePos hides
 * the difference from the rest. No index by tile exists: who stands where is worked out on demand
 * by walking the roles and asking the registered kinds for their things. A move goes through
 * placeBase, which tells onlookers itself away from home, while at home the watcher on Role does
 * so once the tile has changed. Other code adds its things through mapObjectKind, and viewing,
 * scouting and the search for free tiles then take them into account.
 */
#include "server/world/map.h"

#include <algorithm>
#include <set>

#include "kite/config/table.h"
#include "kite/core/clashes.h"
#include "kite/core/random.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "kite/rule/common.h"
#include "kite/rule/role/role.h"
#include "kite/rule/world/raid.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/build/base.h"
#include "server/command.h"
#include "server/commander/commander.h"
#include "server/corps/missiles.h"
#include "server/deeds.h"
#include "server/names.h"
#include "server/open_days.h"
#include "server/service/friends.h"
#include "server/service/reports.h"
#include "server/topics.h"
#include "server/world/harbors.h"
#include "server/world/map_war.h"
#include "server/world/site.h"

namespace server {

using namespace GameDef;
using namespace WorldUtil;

namespace {

// The key in Commander's buffs that counts as a shield on the home map. raiseShield adds the buff
// by another number, shieldBuff, so the two have to stay in step.
constexpr std::int32_t shieldCoverage = 204;

// An entry means that a base stands on that map; placeBase erases it instead of storing noTile.
// The home map has no entry here.
struct Outposts {
  std::map<std::int32_t, std::int32_t> byMap;  // the tiles of the bases away from home
};

struct MapViews {
  std::map<std::int32_t, std::int32_t> lastPos;  // by map
  // Counted by viewMap for requests of type 1 and type 2, and set back to zero by the "day"
  // handler below.
  std::int32_t jumps1 = 0, jumps2 = 0;           // today
};

// A static inside a function, so that features registering during static initialisation find the
// map already constructed, whatever the order of the files. Being sorted by type, it also fixes
// the order in which things are listed.
std::map<std::int32_t, MapObjectKind>& kinds() {
  static std::map<std::int32_t, MapObjectKind> all;
  return all;
}

// The caller passes a tile that it already knows to be the base's, since nothing here checks it.
MapViewData viewOf(const World& world, const State& state, std::int32_t mapId, std::int32_t pos) {
  const auto& role = state.get<Role>();
  MapViewData base{.pos = pos,
                   .playerId = state.roleId,
                   .playerName = role.jueSeMing,
                   .type = TROOP_PLAYER,
                   .vip = std::int32_t(role.vip),
                   .lv = std::int32_t(levelOf(role)),
                   .power = role.zhanDouLi,
                   .head = std::int32_t(role.touXiang),
                   .fanRong = role.fanRong,
                   .fanRongMax = role.fanRongMax,
                   .fanRongLv = std::int32_t(role.fanRongLv),
                   .junTuan = role.junTuan,
                   .junTuanID = role.junTuanId,
                   .junXian = std::int32_t(role.junXian),
                   .isProtected = isShielded(state, mapId),
                   .titleId = std::int32_t(role.chengHao)};
  // Without a harbour harborLv keeps its default; with several, the last one walked decides.
  for (const auto& [id, building] : state.get<Base>().buildings)
    if (building.type == Harbour) base.harborLv = building.lv;
  // Runs last, so that a war on this map sees the finished view and can overwrite any part of it.
  if (const auto& describe = mapWarOn(mapId).describe) describe(world, base);
  return base;
}

std::vector<MapViewData> listedOn(const World& world, std::int32_t mapId) {
  std::vector<MapViewData> all;
  for (const auto& [type, kind] : kinds())
    if (kind.list) kind.list(world, mapId, all);
  return all;
}

// Tiles held by bases or listed things. Every call walks all roles and all kinds, so a search
// should fetch the set once, as freeTileNear does, and not once per tile. Whether the ground
// itself admits a base is a separate question for the tile map.
std::set<std::int64_t> takenTiles(const World& world, std::int32_t mapId) {
  std::set<std::int64_t> taken;
  for (const auto& [id, role] : world.roles)
    if (const auto pos = basePos(role, mapId)) taken.insert(*pos);
  for (const auto& thing : listedOn(world, mapId)) taken.insert(thing.pos);
  return taken;
}

void showBaseMoved(Player& p, std::int32_t mapId, std::optional<std::int32_t> former) {
  // A base taken off the map has no position now, which also differs from the former tile, so that
  // tile is cleared and showBase then does nothing. A base that stayed where it was is just shown
  // again, without an empty tile in between.
  if (former && former != basePos(p.state(), mapId)) {
    tellAround(p.world, mapId, *former,
               MapViewPlayerNotify{mapId, {{.pos = *former, .type = TILE_EMPTY}}});
  }
  showBase(p, mapId);
}

MapViewPlayerRsp viewMap(Player& p, const MapViewPlayerReq& m) {
  // The requested tile may lie off the map. Everything below uses the nearest tile on it,
  // including the position that is remembered for the next login.
  const auto [x, y] = tileMap(m.mapId).nearestOnMap(numToTile(m.pos));
  const auto centre = tileToNum(x, y);
  view(p, m.mapId, centre);
  auto& views = p.get<MapViews>();
  views.lastPos[mapOf(m.mapId)] = centre;
  // The comparison adds 1 or 0, so a request of another type moves the view without counting as a
  // jump.
  views.jumps1 += m.type == 1;
  views.jumps2 += m.type == 2;

  MapViewPlayerRsp answer{
      .mapId = m.mapId, .type = m.type, .xingJunList = linesOn(p.world, m.mapId)};
  for (const auto& [id, role] : p.world.roles)
    if (const auto pos = basePos(role, m.mapId); pos && isInView(centre, *pos))
      answer.mapViewDataList.push_back(viewOf(p.world, role, m.mapId, *pos));
  // The list was built for this call alone, so its entries can be moved out instead of copied.
  for (auto& thing : listedOn(p.world, m.mapId))
    if (isInView(centre, thing.pos)) answer.mapViewDataList.push_back(std::move(thing));
  // Comes after the bases and listed things are in the answer, so a kind may add to them or change
  // them.
  for (const auto& [type, kind] : kinds())
    if (kind.viewed) kind.viewed(p, centre, answer);
  p.push(MinePirateLvNotify{openMineLevel(p.world), openMineLevel(p.world)});
  return answer;
}

// An unknown role and a role without a base on this map are refused alike.
MapPlayerDetailRsp detailOf(const World& world, RoleId id, std::int32_t mapId) {
  const State* role = findRole(world, id);
  const auto pos = role ? basePos(*role, mapId) : std::nullopt;
  if (!pos) refuse(Code::TargetGone);
  return {mapId, viewOf(world, *role, mapId, *pos)};
}

MapSearchRsp searchBases(Player& p, const MapSearchReq& m) {
  constexpr std::size_t most = 12;
  MapSearchRsp answer;
  for (const auto& [id, state] : p.world.roles) {
    const auto pos = basePos(state, m.mapId);
    const auto& role = state.get<Role>();
    // m.lv is the lowest level wanted. These cheap tests come before the ones on shields, allies
    // and obstacles.
    if (!pos || id == p.id || levelOf(role) < m.lv) continue;
    // Type 1 keeps just the bases that the player could attack now: unshielded, not allied and
    // with no obstacle in between.
    if (m.type == 1 && (isShielded(state, m.mapId) || areAllies(p.role, role) ||
                        obstacleOnMap(p.world, m.mapId, id) != 0))
      continue;
    answer.infoList.push_back({id, role.jueSeMing, *pos, std::int32_t(levelOf(role)),
                               role.zhanDouLi, std::int32_t(role.touXiang)});
  }
  // Sorting has to come before the cut, or the twelve kept would be the first found and not the
  // nearest. Bases equally far away stay in the order of the roles.
  std::ranges::stable_sort(answer.infoList, {},
                           [&](auto& base) { return squaredDistance(m.pos, base.pos); });
  // The minimum keeps a short list as it is: with 5 matches it stays at 5, where a plain resize to
  // 12 would append 7 blank entries.
  answer.infoList.resize(std::min(answer.infoList.size(), most));
  return answer;
}

// Both checks come before the payment, so a move that is refused for its tile costs nothing.
BaseRelocateRsp relocate(Player& p, const BaseRelocateReq& m) {
  if (!basePos(p.state(), m.mapId)) refuse(Code::Impossible);
  if (!isFreeTile(p.world, m.mapId, m.pos)) refuse(Code::TileTaken);
  // A war's payForMove returns true when it has settled the price. If it is absent or returns
  // false, the ordinary price below applies.
  if (const auto& pay = mapWarOn(m.mapId).payForMove; pay && pay(p)) {
    // The war has a price of its own.
  } else if (m.useType == 1) {
    // The home map and the other maps use up different relocation items.
    take(p, m.mapId == WorldMap ? ITEM_MIGRATE : ITEM_MIGRATE_CRS, 1);
  } else {
    take(p, ITEM_GOLD, relocationGold);
  }
  placeBase(p, m.mapId, m.pos);
  return {m.pos, m.mapId};
}

// Shared last step of both kinds of scouting: the price follows from the level in the finished
// report. toldPrice is what the client displayed, and zero or less skips the comparison. Told 100,
// a price of 120 is refused, while a price of 80 goes through and costs 80.
ReportScoutInfoRsp payForScouting(Player& p, ScoutReportDetail report, std::int64_t toldPrice) {
  const auto price = scoutPrice(report.lv);
  if (toldPrice > 0 && price > toldPrice) refuse(Code::ScoutingDearer);
  take(p, ITEM_GEM, price);
  did(p, Deed::Scouted);
  return {fileScoutReport(p, std::move(report))};
}

ReportScoutInfoRsp scout(Player& p, const ScoutReq& m) {
  // The request carries a time and a key, and the key has to be the one that scoutKey derives from
  // that time.
  if (m.key != scoutKey(m.time)) refuse(Code::Impossible);
  const auto target = objectAt(p.world, m.mapId, m.pos);
  // The end iterator stands for both an empty tile and a type that nobody registered, so one test
  // below covers them, along with kinds that cannot be scouted.
  const auto kind = target ? kinds().find(target->type) : kinds().end();
  if (kind == kinds().end() || !kind->second.scout) refuse(Code::TargetGone);
  checkSeen(p, m.mapId, m.pos, m.seenId);
  ScoutReportDetail report{.pos = m.pos,
                           .mapId = m.mapId,
                           .type = target->type,
                           .targetId = target->playerId,
                           .name = target->playerName,
                           .lv = target->lv,
                           .head = target->head,
                           .seenId = whoIsAt(p.world, m.mapId, m.pos, m.seenId)};
  // The kind may still refuse here, which is why payment comes afterwards. It may also change
  // report.lv, and the price is then that of the changed level.
  kind->second.scout(p, report);
  return payForScouting(p, std::move(report), m.price);
}

ReportScoutInfoRsp scoutConvoy(Player& p, const ReportScoutTradeReq& m) {
  requireHarbor(p);
  const auto* convoy = p.world.all<MarchingTroop>().find(m.troopId);
  // The troop must still exist, belong to the role named in the request and be on a trade journey;
  // an id alone is not enough.
  if (!convoy || convoy->roleId != m.roleId ||
      (convoy->kind != TROOP_TRADE && convoy->kind != TROOP_IN_TRADE &&
       convoy->kind != TROOP_TRADE_BACK))
    refuse(Code::TargetGone);
  const auto& owner = roleAt(p.world, m.roleId);
  // The type follows the direction of travel, not the convoy's own kind. The level is the owner's,
  // so it also sets the price.
  ScoutReportDetail report{.pos = convoy->target,
                           .type = convoy->isHomeward ? TROOP_TRADE_BACK : TROOP_IN_TRADE,
                           .targetId = m.roleId,
                           .name = owner.jueSeMing,
                           .lv = std::int32_t(levelOf(owner)),
                           .head = std::int32_t(owner.touXiang),
                           .tie = m.troopId,
                           .tong = m.roleId,
                           .tradeId = convoy->targetId,
                           .tradeName = nameToday(p.world, convoy->targetId, convoy->targetName)};
  describeDefender(p.world, convoy->troop, report);
  return payForScouting(p, std::move(report), m.price);
}

void watchBases() {
  changed<Role>([](Player& p, const Role& was) {
    // The parts of a role whose change is worth a message to onlookers. Others, such as power,
    // change without one and appear with the next view.
    const auto shown = [](const Role& role) {
      return std::tuple(role.zuoBiao, role.jueSeMing, levelOf(role), role.junTuanId, role.junTuan,
                        role.fanRongLv, role.chengHao);
    };
    if (shown(was) == shown(p.role) || p.world.online.empty()) return;
    // This is what makes a plain write to zuoBiao in placeBase visible: the former tile is cleared
    // and the new one shown.
    if (serverOf(p.state()) == homeServer) showBaseMoved(p, WorldMap, std::int32_t(was.zuoBiao));
    // Bases elsewhere have not moved, but they display the same name, level and corps.
    for (const auto& [mapId, pos] : p.read<Outposts>().byMap) showBase(p, mapId);
  });
  changed<Commander>([](Player& p, const Commander& was) {
    // Compares the shield before and after the change, so other buffs cause no message. showBase
    // also renews the alarms, which depend on the shield.
    if (was.buffs.contains(shieldCoverage) != isShielded(p.state(), WorldMap))
      showBase(p, WorldMap);
  });
}

// The maps of an earlier version had other coasts and cities.
void bringBasesAshore(World& world) {
  // Gathered first and moved afterwards, so that no base changes while the roles and their
  // outposts are being walked.
  std::vector<std::pair<RoleId, std::int32_t>> stranded;
  for (const auto& [id, role] : world.roles) {
    // A copy, since the home base is added to it for the check and must not end up in the stored
    // outposts.
    auto bases = role.get<Outposts>().byMap;
    if (const auto home = basePos(role, WorldMap)) bases[WorldMap] = *home;
    for (const auto& [mapId, pos] : bases)
      if (!tileMap(mapId).admitsBase(pos)) stranded.emplace_back(id, mapId);
  }
  for (const auto [id, mapId] : stranded) {
    Player p(world, id);
    // The taken tiles are looked up anew for each base, so one moved earlier in this loop already
    // blocks its new tile.
    placeBase(p, mapId, freeTileNear(world, mapId, basePos(p.state(), mapId).value()));
  }
}

const Feature maps([] {
  watchBases();
  atStart(bringBasesAshore);
  atLogin([](Player& p, PlayerLoginRes& record) {
    // A copy, because operator[] below inserts a zero for a map never viewed, and that should not
    // reach the player's stored state.
    auto views = p.read<MapViews>();
    record.jumpCount1 = views.jumps1;
    record.jumpCount2 = views.jumps2;
    record.viewPos = views.lastPos[WorldMap];
    record.crsViewPos = views.lastPos[CrossServerMap];
    record.crsPos = basePos(p.state(), CrossServerMap).value_or(noTile);
  });
  due("day", [](Player& p, auto) {
    // The check keeps the handler from writing to players who made no jump that day.
    if (p.read<MapViews>().jumps1 + p.read<MapViews>().jumps2 > 0)
      p.get<MapViews>().jumps1 = p.get<MapViews>().jumps2 = 0;
  });
  answer<MapViewPlayerReq>([](Player& p, auto& m) { return viewMap(p, m); });
  answer<MapPlayerDetailReq>(
      [](Player& p, auto& m) { return detailOf(p.world, m.playerId, m.mapId); });
  answer<MapPlayerSamePlaceReq>([](Player& p, auto& m) {
    // The client names both tile and role. If the base has moved since, the request is refused
    // instead of showing it elsewhere.
    if (baseAt(p.world, m.mapId, m.pos) != m.roleId) refuse(Code::TargetGone);
    return detailOf(p.world, m.roleId, m.mapId);
  });
  answer<MapSearchReq>([](Player& p, auto& m) { return searchBases(p, m); });
  answer<BaseRelocateReq>([](Player& p, auto& m) { return relocate(p, m); });
  answer<ScoutReq>([](Player& p, auto& m) { return scout(p, m); });
  answer<ReportScoutTradeReq>([](Player& p, auto& m) { return scoutConvoy(p, m); });
  describesBookmark([](const World& world, PositionBookmark& mark) {
    if (const auto object = objectAt(world, WorldMap, mark.pos)) mark.id = object->playerId;
  });
  command("shield", [](Player& p, const Words&) { raiseShield(p); });
  // moveBase X Y: to a free tile, without a price.
  command("moveBase", [](Player& p, const Words& words) {
    const auto pos = tileToNum(words.number(0), words.number(1));
    if (!isFreeTile(p.world, WorldMap, pos)) refuse(Code::TileTaken);
    placeBase(p, WorldMap, pos);
  });
});

}  // namespace

// At home, zuoBiao 0 means no base, and roles of another server have none either. On other maps
// the outpost entry alone decides.
std::optional<std::int32_t> basePos(const State& role, std::int32_t mapId) {
  if (mapId == WorldMap) {
    const auto pos = std::int32_t(role.get<Role>().zuoBiao);
    return pos != 0 && serverOf(role) == homeServer ? std::optional(pos) : std::nullopt;
  }
  const auto& outposts = role.get<Outposts>().byMap;
  const auto found = outposts.find(mapId);
  return found == outposts.end() ? std::nullopt : std::optional(found->second);
}

// An empty position compares unequal to any number, so roles without a base on this map are passed
// over.
RoleId baseAt(const World& world, std::int32_t mapId, std::int32_t pos) {
  for (const auto& [id, role] : world.roles)
    if (basePos(role, mapId) == pos) return id;
  return 0;
}

// Does not check the tile: callers find it with isFreeTile or freeTileNear first.
void placeBase(Player& p, std::int32_t mapId, std::int32_t pos) {
  if (mapId == WorldMap) {
    // Enough for the home map, as the watcher on Role takes care of showing the move.
    p.role.zuoBiao = pos;
    return;
  }
  // Must be read before the entry is erased, or the onlookers' old tile could not be cleared.
  const auto former = basePos(p.state(), mapId);
  p.get<Outposts>().byMap.erase(mapId);
  if (pos != noTile) p.get<Outposts>().byMap[mapId] = pos;
  mapId == CrossServerMap ? p.push(CrsCityPosNotity{pos}) : p.push(PeakWarPosNotity{pos});
  showBaseMoved(p, mapId, former);
  dismissGarrisons(p.world, p.id);
  followBase(p);
}

void showBase(Player& p, std::int32_t mapId) {
  const auto pos = basePos(p.state(), mapId);
  if (!pos) return;
  tellAround(p.world, mapId, *pos,
             MapViewPlayerNotify{mapId, {viewOf(p.world, p.state(), mapId, *pos)}});
  renewAlarmsAt(p.world, mapId, *pos);  // a shield may have gone up or ended
}

// The buff protects the home base alone. On other maps a shield is the affair of the war there,
// which has its own hooks in describe and dropShield.
bool isShielded(const State& role, std::int32_t mapId) {
  return mapId == WorldMap && role.get<Commander>().buffs.contains(shieldCoverage);
}

void raiseShield(Player& p) { addBuff(p, shieldBuff); }

// Starts from infinity so that the minimum works without a special case for no attack. Missiles
// count on the home map alone.
double nextOwnAttack(const World& world, RoleId id, std::int32_t mapId) {
  double next = mapId == WorldMap ? nextMissile(world, id, &MissileInfo::atkId)
                                  : std::numeric_limits<double>::infinity();
  for (const auto& march : world.all<MarchingTroop>()) {
    // An attack that will meet no player warns nobody. One on a city ends the shield in any case.
    if (march.roleId == id && march.mapId == mapId && march.isMoving && !march.isHomeward &&
        march.endsShield && (march.kind == TROOP_CITY || !march.warned.empty()))
      next = std::min(next, march.until);
  }
  return next;
}

// Compares the player's next attack with the next one against the base. Own at 500 and hostile at
// 400 passes, since the shield helps before it ends. Own at 500 with nothing hostile is refused,
// because 500 is below infinity. With no own attack infinity is not below infinity, so it passes,
// as do equal times.
void checkOwnAttacks(const Player& p, std::int32_t mapId) {
  const auto base = basePos(p.state(), mapId);
  double others = mapId == WorldMap ? nextMissile(p.world, p.id, &MissileInfo::defId)
                                    : std::numeric_limits<double>::infinity();
  // Counts marches on the player's base of which the player has been warned; an attack not yet
  // announced does not affect the answer.
  for (const auto& march : p.world.all<MarchingTroop>())
    if (march.mapId == mapId && march.target == base && march.isMoving && !march.isHomeward &&
        std::ranges::count(march.warned, p.id) > 0)
      others = std::min(others, march.until);
  if (nextOwnAttack(p.world, p.id, mapId) < others) refuse(Code::AttackOnItsWay);
}

void dropShield(Player& p, std::int32_t mapId) {
  if (mapId == WorldMap) return endBuff(p, shieldCoverage);
  // A map whose war has no such hook leaves everything as it is.
  if (const auto& drop = mapWarOn(mapId).dropShield) drop(p);
}

// Asks for no distance from neighbours, so a player may choose a tile right beside another base.
// Tiles picked by freeTileNear are held to the stricter hasElbowRoom.
bool isFreeTile(const World& world, std::int32_t mapId, std::int32_t pos) {
  return tileMap(mapId).admitsBase(pos) && !takenTiles(world, mapId).contains(pos);
}

std::int32_t freeTileNear(const World& world, std::int32_t mapId, std::int32_t pos) {
  const auto& tiles = tileMap(mapId);
  const auto taken = takenTiles(world, mapId);
  const auto [x, y] = tiles.nearestOnMap(numToTile(pos));
  // Searches outward in square rings, so the first hit lies in the nearest ring that has one. From
  // a tile on the map no other is further than the longer side minus one, so these rings cover the
  // whole map.
  for (int ring = 0; ring < std::max(tiles.width(), tiles.height()); ++ring) {
    for (int dx = -ring; dx <= ring; ++dx) {
      // Walks just the outline of the ring. With ring 2, the columns dx -2 and 2 take all 5 tiles,
      // and the three between step by 4 from dy -2 to 2, which makes 16. Ring 0 steps by 1, as a
      // step of 2 * ring would be 0 and never end.
      for (int dy = -ring; dy <= ring; dy += std::abs(dx) == ring ? 1 : 2 * ring) {
        const auto tile = tileToNum(x + dx, y + dy);
        if (tiles.contains(Tile{x + dx, y + dy}) && tiles.admitsBase(tile) &&
            hasElbowRoom(tile, taken))
          return tile;
      }
    }
  }
  refuse(Code::TileTaken);
}

std::int32_t randomFreeTile(const World& world, std::int32_t mapId) {
  // Just the starting point is random; the result is the nearest suitable tile, so the edges of
  // crowded areas come up more often.
  const auto x = random(0, tileMap(mapId).width() - 1), y = random(0, tileMap(mapId).height() - 1);
  return freeTileNear(world, mapId, tileToNum(int(x), int(y)));
}

std::int32_t freeTileByCorps(const Player& p) {
  const Role* highest = nullptr;
  for (const auto& [id, state] : p.world.roles) {
    const auto& role = state.get<Role>();
    // A smaller junTuanPos is the higher position. Among equals the first one walked stays.
    if (id != p.id && areAllies(p.role, role) &&
        (!highest || role.junTuanPos < highest->junTuanPos))
      highest = &role;
  }
  // Without any ally the search starts from the player's own tile.
  return freeTileNear(p.world, WorldMap, std::int32_t((highest ? *highest : p.role).zuoBiao));
}

// Rises by one level a day up to the cap. With an opening level of 3 and a highest of 10, day 1
// gives 3, day 5 gives 7 and day 20 gives 10.
std::int32_t openMineLevel(const World& world) {
  return std::int32_t(std::min(commonCfg("mineLevelAtOpening") + openDays(world) - 1,
                               commonCfg("highestMineLevel")));
}

void mapObjectKind(std::int32_t type, MapObjectKind kind, std::source_location where) {
  // The assignment below would replace an earlier kind of the same type without a word, so the
  // type is claimed first, together with the place that registers it.
  claimName("thing on the map " + std::to_string(type), placeText(where));
  kinds()[type] = std::move(kind);
}

// Looks for a base first, then listed things by ascending type, then the tables. The first match
// wins, so a thing standing on a tile hides the table's object there.
std::optional<MapViewData> objectAt(const World& world, std::int32_t mapId, std::int32_t pos) {
  if (const RoleId id = baseAt(world, mapId, pos))
    return viewOf(world, look(world, id), mapId, pos);
  for (auto& thing : listedOn(world, mapId))
    if (thing.pos == pos) return thing;
  const auto row = tileMap(mapId).getPosInfo(pos);
  if (!row) return {};
  return MapViewData{
      .pos = pos, .playerId = row->id, .playerName = row->name, .type = row->type, .lv = row->lvl};
}

// The view is a square, not a circle: each axis is compared on its own and the edge counts as
// inside. A radius of 5 would show 11 by 11 tiles.
bool isInView(std::int32_t viewed, std::int32_t pos) {
  const Tile one = numToTile(viewed), other = numToTile(pos);
  return std::abs(one.x - other.x) <= viewRadius && std::abs(one.y - other.y) <= viewRadius;
}

}  // namespace server
