#pragma once
#include <optional>
#include <set>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "kite/config/world/map.h"
#include "kite/rule/world/world_util.h"

// What the tables put on the tiles of the three maps. Client and server read the same model.
namespace kite {

namespace GameDef {
inline constexpr int KF1_MAX_X = 60, KF1_MAX_Y = 60, KF2_MAX_X = 24, KF2_MAX_Y = 24;
inline constexpr int NO_MANS_LAND_X = 80, NO_MANS_LAND_Y = 20;
inline constexpr int NO_MANS_LAND_OFFSET_X = 8, NO_MANS_LAND_OFFSET_Y = 8;
inline constexpr int SAFE_MINE_LAND_X = 20, SAFE_MINE_LAND_Y = 80;
inline constexpr int SAFE_MINE_LAND_OFFSET_X = 6, SAFE_MINE_LAND_OFFSET_Y = 6;
inline constexpr std::int32_t WORLD_BOSS_POS = WorldUtil::tileToNum(62, 62);
}  // namespace GameDef

// Maps as messages name them. Each battle of the peak war has an id of its own.
enum MapId : std::int32_t { WorldMap, CrossServerMap, PeakWarMap };
constexpr MapId mapOf(std::int32_t mapId) {
  if (mapId == PeakWarMap || (mapId >= 11 && mapId <= 14)) return PeakWarMap;
  return mapId == CrossServerMap ? CrossServerMap : WorldMap;
}

enum MapZone : std::int32_t { NoZone, NoMansLand, ManorZone, SafeMineZone };  // `wzzd`
enum MapBorder : std::int32_t { SafeMineBorder = 999997, NoMansLandBorder, MapEdge };

// What the rows of all tables of map objects have in common.
struct MapObjectRow {
  std::int32_t id = 0;
  std::int32_t type = 0;     // TroopType
  std::string name, exname;  // text keys
  std::int32_t lvl = 0;
  std::int32_t wzzd = NoZone;
};
std::optional<MapObjectRow> getCfgById(std::int64_t id, std::int32_t mapId = WorldMap);

class TileMap {
 public:
  explicit TileMap(MapId map);

  int width() const { return _width; }
  int height() const { return _height; }
  bool contains(WorldUtil::Tile tile) const;
  bool contains(std::int32_t pos) const { return contains(WorldUtil::numToTile(pos)); }
  WorldUtil::Tile nearestOnMap(WorldUtil::Tile tile) const;

  // The ids that are anchored at a tile; 0: none.
  std::int32_t objectAt(std::int32_t pos) const;
  std::int32_t decorationAt(std::int32_t pos) const;
  std::optional<MapObjectRow> getPosInfo(std::int32_t pos) const;
  const KuangDianCfg* mineAt(std::int32_t pos) const;
  const std::unordered_map<std::int32_t, std::int32_t>& objects() const { return _objects; }

  bool isBlocked(std::int32_t pos) const { return _blocked.contains(pos); }
  bool isBossOccupied(std::int32_t pos) const;
  std::optional<std::int32_t> getLandBelongs(std::int32_t pos) const;  // the anchor of its land
  MapZone zoneAt(std::int32_t pos) const;  // of the two that have a border
  // Nothing of the tables is in the way of a base there.
  bool admitsBase(std::int32_t pos) const;

  // The nearest mine of these levels, ring by ring. The last ring is `maxLayer` - 1.
  std::optional<std::int32_t> getKuangDianNearBy(std::int32_t pos, int lv, int maxLv,
                                                 int maxLayer = 10) const;

 private:
  template <class Row>
  void read();
  void markBorder(WorldUtil::Tile from, WorldUtil::Tile to, MapBorder border);
  void storeOccupancy();

  MapId _map;
  int _width = 0, _height = 0;
  std::unordered_map<std::int32_t, std::int32_t> _decorations, _objects, _landOwners;
  std::unordered_set<std::int32_t> _blocked;
};

// Whether a base there would have no other one on the tiles around it.
bool hasElbowRoom(std::int32_t pos, const std::set<std::int64_t>& taken);

// Built on first use, and again when its tables have changed.
const TileMap& tileMap(std::int32_t mapId = WorldMap);

std::optional<std::int32_t> getKuafCityIdByPos(int x, int y);
std::vector<const ChengShiCfg*> getZhuCityCfg();  // the main cities of the world map

}  // namespace kite
