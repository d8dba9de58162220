/*
 * Caches what the server tells about objects, mines and cities on three maps, keyed by tile
 * number, and answers questions about a tile from that cache or, where it holds nothing, from the
 * tile tables. Messages enter through the handlers of registerAll, most of which store the records
 * and then dispatch MAP_OBJECTS_CHANGE. Handlers find a map by its map id and getters by scene id,
 * so both ways must lead to the same slot of _session->maps. Getters return pointers and
 * references into the cache, which a later message can change or remove; don't keep them.
 */
#include "kite/manager/world/map_view.h"

#include "kite/core/find.h"
#include "kite/kit/edition.h"
#include "kite/kit/names.h"
#include "kite/kit/screen/visits.h"
#include "kite/kit/world_pixels.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"

namespace kite {

using namespace EventName;

namespace {

// A later record replaces an earlier one for the same tile, and tiles absent from the message stay
// as they were. Whoever needs old tiles gone must clear the map first, as onView does.
template <class Record>
void put(MapView::ByTile<Record>& records, const std::vector<Record>& received) {
  for (const auto& record : received) records[record.pos] = record;
}

// The stamp has to be set before put, which copies the records.
void putStamped(MapView::ByTile<MapCityInfo>& records, std::vector<MapCityInfo>& received) {
  for (auto& city : received) city.receiveTime = getServerTime();
  put(records, received);
}

void fillName(MapViewData& entry) {
  const bool isExtended = entry.type == GameDef::TROOP_MONSTER && entry.vip == 0;
  // If no name is found, the one that came with the message stays.
  auto name = nameOf(entry.playerId, isExtended ? NameColumn::Extended : NameColumn::Name);
  if (!name.empty()) entry.playerName = std::move(name);
}

}  // namespace

void MapView::registerAll() {
  const auto redraw = [] { dispatchEvent(MAP_OBJECTS_CHANGE{}); };
  on<TO_VIEW_PLAYERS>(&MapView::toViewPlayers);
  on<MapViewPlayerRsp>(&MapView::onView, redraw);
  on<MapViewPlayerNotify>(&MapView::onChange, redraw);
  on<MapPlayerDetailRsp>(
      [this](auto& answer) {
        fillName(answer.mapViewData);
        put(ofMap(answer.mapId).entries, {answer.mapViewData});
      },
      redraw);
  on<MapViewMineNotify>([this](auto& push) { put(ofMap(push.mapId).mines, push.mapMineDataList); },
                        redraw);
  on<MapCityInfoNotify>([this](auto& push) { putStamped(ofMap(push.mapId).cities, push.infoList); },
                        redraw);
  on<MapPeakWarCityInfoNotify>(
      [this](auto& push) { putStamped(_session->peakWarCities[push.mapId], push.infoList); },
      redraw);
  on<YanxiBossJDNotify>([this](auto& push) { put(_session->drillBosses, push.list); }, redraw);
  on<CityScoutRsp>([this](auto& report) { ofMap(report.mapId).cityScout = report; });
  on<MapSearchRsp>([this](auto& answer) {
    for (auto& found : answer.infoList) found.name = nameOf(found.id, found.name);
    _kept->nearList = answer.infoList;
  });
  // The two steps split the answer by isChangeScene: 1 leads straight to the mine, anything else
  // only stores the tile for getKdPos. A pos of 0 does neither, so the mine found before stays.
  on<MapSearchKdRsp>(
      [this](auto& found) {
        if (found.pos != 0 && found.isChangeScene != 1) _kept->foundMine = found.pos;
      },
      ifStillWanted([](auto& found) {
        if (found.pos != 0 && found.isChangeScene == 1) goToMine(found.pos);
      }));
  on<MinePirateLvNotify>(keep(_kept->openLevels));
  // Jumps are counted per day, so the trigger for hour 0 starts them again.
  on<TimeTriggerNotify>([this](auto& trigger) {
    if (trigger.hours == 0) setJumpCount(0, 0);
  });
}

const MapView::Viewed& MapView::ofScene(int sceneId) const {
  // Clamping keeps the index inside the array for any scene: WORLD_SCENE + 1 gives 1, WORLD_SCENE
  // + 5 gives 2, and a scene below WORLD_SCENE gives 0.
  return _session->maps[std::size_t(std::clamp(sceneId - WORLD_SCENE, 0, 2))];
}

MapView::Viewed& MapView::ofMap(std::int32_t mapId) { return _session->maps[mapOf(mapId)]; }

// Without a point to look at, the view goes to the player's home. A point in pixels may lie off
// the map, so it is moved to the nearest tile on it.
void MapView::toViewPlayers(TO_VIEW_PLAYERS& view) {
  const int sceneId = the<SceneManager>().getSceneId();
  if (sceneId == BASE_SCENE) return;
  auto pos = the<WorldManager>().getHomePos(sceneId);
  if (view.at) {
    const auto [x, y] = tilesOf(sceneId).nearestOnMap(WorldUtil::pixToTile(*view.at));
    pos = WorldUtil::tileToNum(x, y);
  }
  // reqSearchMap starts from the last position when its caller names none.
  the<WorldManager>().setLastPos(pos, sceneId);
  reqMapViewPlayer(pos, view.jumpType, sceneId);
}

// Entries are replaced as a whole, so an object missing from the answer disappears; mines are only
// merged in. Names are filled first because put copies the records.
void MapView::onView(MapViewPlayerRsp& view) {
  auto& map = ofMap(view.mapId);
  std::ranges::for_each(view.mapViewDataList, fillName);
  map.entries.clear();
  put(map.entries, view.mapViewDataList);
  put(map.mines, view.mapMineDataList);
  // Type 1 counts in slot 0 and type 2 in slot 1. The test also keeps other types from indexing
  // outside the array.
  if (view.type == 1 || view.type == 2) ++_session->jumps[std::size_t(view.type - 1)];
}

// Unlike onView, this touches only the tiles named in the push. TILE_EMPTY means that a tile has
// become free, so its entry is erased and not stored; fake entries change nothing.
void MapView::onChange(MapViewPlayerNotify& push) {
  auto& entries = ofMap(push.mapId).entries;
  for (auto& entry : push.mapViewDataList) {
    fillName(entry);
    if (entry.isFake == 1) continue;
    if (entry.type == GameDef::TILE_EMPTY) {
      entries.erase(entry.pos);
    } else {
      entries[entry.pos] = entry;
    }
  }
}

void MapView::goToMine(std::int32_t pos) {
  the<WorldManager>().showTile(WORLD_SCENE, pos);
  // The scene may have no object on that tile; the event below goes out all the same.
  if (auto* mine = the<SceneManager>().getObj(pos)) showFlashEffect(*mine);
  dispatchEvent(OPEN_CIRCLE_MOD{pos});
}

const MapView::ByTile<MapViewData>& MapView::getViewPlayers(int sceneId) const {
  return ofScene(sceneId).entries;
}

const MapViewData* MapView::getViewPlayer(std::int32_t pos, int sceneId) const {
  return findIn(ofScene(sceneId).entries, pos);
}

const MapMineData* MapView::getViewMine(std::int32_t pos, int sceneId) const {
  return findIn(ofScene(sceneId).mines, pos);
}

bool MapView::isMyMine(std::int32_t pos, int sceneId) const {
  const auto* mine = getViewMine(pos, sceneId);
  return mine && std::ranges::count(mine->idList, the<RoleManager>().getRoleId()) > 0;
}

// Empty mines and those where the player works are never hostile. For corps 7, a mine of corps 7
// is not hostile and one of corps 9 is. Group id 0 means no corps, so it must not match a mine
// whose junTuanId is also 0.
const MapMineData* MapView::getHostileMine(std::int32_t pos, int sceneId) const {
  const auto* mine = getViewMine(pos, sceneId);
  const auto corps = the<RoleManager>().getGroupId();
  const bool isHostile = mine && !mine->idList.empty() && !isMyMine(pos, sceneId) &&
                         (corps == 0 || mine->junTuanId != corps);
  return isHostile ? mine : nullptr;
}

// Among mines with somebody in them this is the exact opposite of getHostileMine; an empty mine
// gives null in both.
const MapMineData* MapView::getAlliedMine(std::int32_t pos, int sceneId) const {
  const auto* mine = getViewMine(pos, sceneId);
  return mine && !mine->idList.empty() && !getHostileMine(pos, sceneId) ? mine : nullptr;
}

// The server's entry wins over the tables. Its name is ready to show, while the tables hold a
// language key that needs getLang. Only an object from the server carries the entry itself, and a
// tile unknown to both gives nothing.
std::optional<MapObject> MapView::objectAt(std::int32_t pos, int sceneId) const {
  if (const auto* entry = getViewPlayer(pos, sceneId)) {
    const auto row = getCfgById(entry->playerId);
    return MapObject{pos,
                     sceneId,
                     entry->type,
                     entry->playerId,
                     entry->playerName,
                     entry->lv,
                     row ? row->wzzd : 0,
                     *entry};
  }
  const auto row = tilesOf(sceneId).getPosInfo(pos);
  if (!row) return {};
  return MapObject{pos, sceneId, row->type, row->id, getLang(row->name), row->lvl, row->wzzd};
}

bool MapView::isPosOccupied(std::int32_t pos, int sceneId) const {
  const auto& tiles = tilesOf(sceneId);
  return tiles.objectAt(pos) != 0 || getViewPlayer(pos, sceneId) || tiles.isBlocked(pos);
}

const MapCityInfo* MapView::getCityInfoByPos(std::int32_t pos, int sceneId) const {
  return findIn(ofScene(sceneId).cities, pos);
}

// These cities are held by battle and not in the three maps, so the map id is looked up as it is;
// an unknown battle gives null.
const MapCityInfo* MapView::getTopWarCityInfoByPos(std::int32_t pos, std::int32_t mapId) const {
  const auto* cities = findIn(_session->peakWarCities, mapId);
  return cities ? findIn(*cities, pos) : nullptr;
}

const std::optional<CityScoutRsp>& MapView::getCityScoutMsg(int sceneId) const {
  return ofScene(sceneId).cityScout;
}

void MapView::reqMapViewPlayer(std::int32_t pos, std::int32_t jumpType, int sceneId) {
  request(MapViewPlayerReq{pos, jumpType, toServerSceneId(sceneId)});
  if (isFantiGloal()) request(CorpsMineListReq{});
}

void MapView::reqPlayerDetail(std::int64_t playerId, int sceneId) {
  request(MapPlayerDetailReq{playerId, toServerSceneId(sceneId)});
}

void MapView::reqSearchMap(std::int32_t lv, std::optional<std::int32_t> pos, std::int32_t type,
                           int sceneId) {
  request(MapSearchReq{pos.value_or(the<WorldManager>().getLastPos()), lv, type,
                       toServerSceneId(sceneId)});
}

}  // namespace kite
