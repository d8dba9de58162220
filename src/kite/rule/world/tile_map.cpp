/*
 * Sparse models of the three maps are built from the config tables and then asked what stands on a
 * tile, which zone it is in and whether a base fits there. A TileMap first reads objects and
 * decorations by tile, then draws borders as further decorations, and last spreads each known
 * decoration over the tiles it covers. Only that last step fills the blocked tiles and the owners
 * of land, so it must follow the others. Callers get their maps from tileMap, which keeps one per
 * MapId and rebuilds it when a table version changes.
 */
#include "kite/rule/world/tile_map.h"

#include <algorithm>
#include <array>

#include "kite/config/table.h"
#include "kite/message/world/troop_kind.h"

namespace kite {

using namespace GameDef;
using namespace WorldUtil;

namespace {

// A rectangle whose two corners both belong to it. No man's land spans x 72 to 88 and y 12 to 28,
// and its border is drawn on the outermost of these tiles, not around them.
struct Zone {
  MapZone zone;
  MapBorder border;
  Tile from, to;
};
constexpr Zone zones[] = {
    {NoMansLand,
     NoMansLandBorder,
     {NO_MANS_LAND_X - NO_MANS_LAND_OFFSET_X, NO_MANS_LAND_Y - NO_MANS_LAND_OFFSET_Y},
     {NO_MANS_LAND_X + NO_MANS_LAND_OFFSET_X, NO_MANS_LAND_Y + NO_MANS_LAND_OFFSET_Y}},
    {SafeMineZone,
     SafeMineBorder,
     {SAFE_MINE_LAND_X - SAFE_MINE_LAND_OFFSET_X, SAFE_MINE_LAND_Y - SAFE_MINE_LAND_OFFSET_Y},
     {SAFE_MINE_LAND_X + SAFE_MINE_LAND_OFFSET_X, SAFE_MINE_LAND_Y + SAFE_MINE_LAND_OFFSET_Y}}};

template <class Row>
std::optional<MapObjectRow> objectRow(std::int32_t id, TroopType type) {
  const Row* row = config<Row>().find(id);
  if (!row) return {};
  // Tables differ in their columns, so each optional one is copied only if the row type has it.
  // Without it, `exname` repeats the name, the level stays 0 and the zone stays NoZone.
  MapObjectRow common{.id = id, .type = type, .name = row->name, .exname = row->name};
  if constexpr (requires { row->exname; }) common.exname = row->exname;
  if constexpr (requires { row->lvl; }) common.lvl = row->lvl;
  if constexpr (requires { row->wzzd; }) common.wzzd = row->wzzd;
  return common;
}

std::int32_t valueAt(const std::unordered_map<std::int32_t, std::int32_t>& layer,
                     std::int32_t pos) {
  // 0 can stand for an empty tile because read() never stores an id of 0.
  const auto found = layer.find(pos);
  return found == layer.end() ? 0 : found->second;
}

std::uint32_t tableVersion(MapId map) {
  const auto tiles = map == WorldMap         ? config<ZuoBiaoCfg>().version()
                     : map == CrossServerMap ? config<KFZuoBiaoCfg>().version()
                                             : config<KFZuoBiao2Cfg>().version();
  // The decoration table counts too, since the blocked tiles and land owners are derived from its
  // sizes and types. Without it, a change there would leave an old map in use.
  return tiles + config<ZhuangShiWuCfg>().version();
}

}  // namespace

std::optional<MapObjectRow> getCfgById(std::int64_t wideId, std::int32_t mapId) {
  const auto id = std::int32_t(wideId);
  // An id that does not fit into 32 bits is refused rather than cut: 4294967301 would otherwise
  // pass for 5.
  if (id == 0 || id != wideId) return {};
  // The peak war has a table of its own, and its ids are not looked up in the others.
  if (mapOf(mapId) == PeakWarMap) return objectRow<DFDJjudianCfg>(id, TROOP_JUDIAN);
  // The first table that holds the id decides the type, so the order matters if two tables share
  // an id.
  if (auto row = objectRow<KuangDianCfg>(id, TROOP_RES)) return row;
  if (auto row = objectRow<ChengShiCfg>(id, TROOP_CITY)) return row;
  if (auto row = objectRow<HaiDaoCfg>(id, TROOP_PIRATE)) return row;
  if (auto row = objectRow<HunterCfg>(id, TROOP_MONSTER)) return row;
  if (auto row = objectRow<JLShuXingCfg>(id, TROOP_ROBBER)) return row;
  return objectRow<JunTuanLingDiCfg>(id, TROOP_MANOR);
}

TileMap::TileMap(MapId map) : _map(map) {
  switch (map) {
    case WorldMap:
      _width = _height = WORLD_MAX_TILE;
      read<ZuoBiaoCfg>();
      for (const auto& zone : zones) markBorder(zone.from, zone.to, zone.border);
      break;
    case CrossServerMap:
      _width = KF1_MAX_X, _height = KF1_MAX_Y;
      read<KFZuoBiaoCfg>();
      break;
    case PeakWarMap:
      _width = KF2_MAX_X, _height = KF2_MAX_Y;
      read<KFZuoBiao2Cfg>();
  }
  // Needs the size set above. It replaces whatever decoration the tables put on the edge.
  markBorder({0, 0}, {_width - 1, _height - 1}, MapEdge);
  storeOccupancy();
}

template <class Row>
void TileMap::read() {
  for (const auto& row : config<Row>()) {
    // The id of a row is the number of its tile.
    if (row.decoration != 0) _decorations[row.id] = row.decoration;
    if (row.object != 0) _objects[row.id] = row.object;
  }
}

void TileMap::markBorder(Tile from, Tile to, MapBorder border) {
  // Both ends are included, so the corners are written twice with the same value.
  for (int x = from.x; x <= to.x; ++x)
    _decorations[tileToNum(x, from.y)] = _decorations[tileToNum(x, to.y)] = border;
  for (int y = from.y; y <= to.y; ++y)
    _decorations[tileToNum(from.x, y)] = _decorations[tileToNum(to.x, y)] = border;
}

void TileMap::storeOccupancy() {
  for (const auto& [anchor, id] : _decorations) {
    const auto* row = config<ZhuangShiWuCfg>().find(id);
    if (!row) continue;
    // The anchor is the corner with the lowest x and y. A decoration at (10, 5) with `kuan` 2 and
    // `gao` 3 covers x 10 to 11 and y 5 to 7.
    const Tile corner = numToTile(anchor);
    for (int x = corner.x; x < corner.x + row->kuan; ++x) {
      for (int y = corner.y; y < corner.y + row->gao; ++y) {
        if (row->leixing == row->Blocking || row->leixing == row->Sea)
          _blocked.insert(tileToNum(x, y));
        if (row->leixing == ZhuangShiWuCfg::Land) _landOwners[tileToNum(x, y)] = anchor;
      }
    }
  }
}

// A tile is on the map exactly when clamping leaves it where it is.
bool TileMap::contains(Tile tile) const { return nearestOnMap(tile) == tile; }

Tile TileMap::nearestOnMap(Tile tile) const {
  return {std::clamp(tile.x, 0, _width - 1), std::clamp(tile.y, 0, _height - 1)};
}

std::int32_t TileMap::objectAt(std::int32_t pos) const { return valueAt(_objects, pos); }

std::int32_t TileMap::decorationAt(std::int32_t pos) const { return valueAt(_decorations, pos); }

std::optional<MapObjectRow> TileMap::getPosInfo(std::int32_t pos) const {
  return getCfgById(objectAt(pos), _map);
}

const KuangDianCfg* TileMap::mineAt(std::int32_t pos) const {
  // Objects of the peak war are numbered by another table, so an equal id must not pass for a
  // mine.
  return _map == PeakWarMap ? nullptr : config<KuangDianCfg>().find(objectAt(pos));
}

bool TileMap::isBossOccupied(std::int32_t pos) const {
  // A squared distance of up to 2 covers the boss's tile and its eight neighbours: a diagonal one
  // has 1 + 1 = 2, while two tiles straight away make 4.
  return _map == WorldMap && squaredDistance(pos, WORLD_BOSS_POS) <= 2;
}

std::optional<std::int32_t> TileMap::getLandBelongs(std::int32_t pos) const {
  const auto found = _landOwners.find(pos);
  // An empty result, not 0, means no land, so every tile number remains usable as an anchor.
  return found == _landOwners.end() ? std::nullopt : std::optional(found->second);
}

MapZone TileMap::zoneAt(std::int32_t pos) const {
  if (_map != WorldMap) return NoZone;
  const auto [x, y] = numToTile(pos);
  for (const auto& [zone, border, from, to] : zones)
    if (x >= from.x && x <= to.x && y >= from.y && y <= to.y) return zone;
  return NoZone;
}

bool TileMap::admitsBase(std::int32_t pos) const {
  // Only the tables are asked here. Bases of players are not part of this model; hasElbowRoom
  // checks a position against those.
  if (!contains(pos) || objectAt(pos) != 0 || isBlocked(pos) || isBossOccupied(pos) ||
      zoneAt(pos) != NoZone)
    return false;
  // The walls of a city reach over the tiles around it, and its roofs hide the three behind those.
  const auto [x, y] = numToTile(pos);
  for (const int right : {-1, 0, 1, 2})
    for (const int down : {-1, 0, 1, 2}) {
      // Of the 16 offsets this keeps the nine around the tile and (1, 2), (2, 1) and (2, 2). A
      // city at (12, 11) bars a base at (10, 10), but one at (12, 10) does not.
      const bool isInTheWay = std::max(right, down) < 2 || right + down > 2;
      const auto id = objectAt(tileToNum(x + right, y + down));
      if (isInTheWay && config<ChengShiCfg>().find(id)) return false;
    }
  return true;
}

std::optional<std::int32_t> TileMap::getKuangDianNearBy(std::int32_t pos, int lv, int maxLv,
                                                        int maxLayer) const {
  const auto [x, y] = numToTile(pos);
  // The search starts beside `pos`, so a mine on that very tile is not found.
  for (int ring = 1; ring < maxLayer; ++ring) {
    struct Line {
      Tile start, step;
    };
    // The four sides of the ring in a fixed order: lowest y, highest y, lowest x, highest x. The
    // first match wins, so a mine in a corner can come before one straight ahead in the same ring.
    for (const auto& [start, step] :
         {Line{{x - ring, y - ring}, {1, 0}}, Line{{x - ring, y + ring}, {1, 0}},
          Line{{x - ring, y - ring}, {0, 1}}, Line{{x + ring, y - ring}, {0, 1}}}) {
      for (int i = 0; i <= 2 * ring; ++i) {
        const Tile tile{start.x + step.x * i, start.y + step.y * i};
        const auto* mine = contains(tile) ? mineAt(tileToNum(tile.x, tile.y)) : nullptr;
        if (mine && mine->lvl >= lv && mine->lvl <= maxLv) return tileToNum(tile.x, tile.y);
      }
    }
  }
  return {};
}

bool hasElbowRoom(std::int32_t pos, const std::set<std::int64_t>& taken) {
  for (const int x : {-1, 0, 1})
    for (const int y : {-1, 0, 1})
      if (taken.contains(pos + tileToNum(x, y))) return false;
  return true;
}

const TileMap& tileMap(std::int32_t mapId) {
  struct Built {
    std::optional<TileMap> tiles;
    std::uint32_t version = 0;
  };
  static std::array<Built, 3> all;
  const MapId map = mapOf(mapId);
  auto& built = all[map];
  // A rebuild replaces the map in place, so references handed out earlier see the new one, but
  // iterators into objects() do not survive it.
  if (const auto version = tableVersion(map); !built.tiles || built.version != version)
    built = {TileMap(map), version};
  return *built.tiles;
}

std::optional<std::int32_t> getKuafCityIdByPos(int x, int y) {
  for (const auto& city : config<ChengShiCfg>())
    if (city.kuafu == 1 && city.zuobiao == std::vector{x, y}) return city.id;
  return {};
}

std::vector<const ChengShiCfg*> getZhuCityCfg() {
  std::vector<const ChengShiCfg*> cities;
  for (const auto& city : config<ChengShiCfg>())
    if (city.kuafu != 1 && city.zhongli == 0 && city.leix == 1) cities.push_back(&city);
  return cities;
}

}  // namespace kite
