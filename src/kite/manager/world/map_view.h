#pragma once
#include <map>
#include <optional>
#include <unordered_map>

#include "kite/event/world/map.h"
#include "kite/event/world/scene.h"
#include "kite/game/base_manager.h"

namespace kite {

// What the server has shown of each map around the tile that the player looks at, and what searches
// on the maps have found.
class MapView final : public BaseManager {
 public:
  template <class Record>
  using ByTile = std::unordered_map<std::int32_t, Record>;

  const ByTile<MapViewData>& getViewPlayers(int sceneId = WORLD_SCENE) const;
  const MapViewData* getViewPlayer(std::int32_t pos, int sceneId = WORLD_SCENE) const;
  const MapMineData* getViewMine(std::int32_t pos, int sceneId = WORLD_SCENE) const;
  bool isMyMine(std::int32_t pos, int sceneId = WORLD_SCENE) const;
  // Who works in a mine and has to be beaten for it; null: nobody but the player and members of the
  // same corps.
  const MapMineData* getHostileMine(std::int32_t pos, int sceneId = WORLD_SCENE) const;
  // A mine in which only they work, so that a troop joins them without a battle.
  const MapMineData* getAlliedMine(std::int32_t pos, int sceneId = WORLD_SCENE) const;
  // What stands on a tile: what the server has shown there, else what the tables say.
  std::optional<MapObject> objectAt(std::int32_t pos, int sceneId = WORLD_SCENE) const;
  bool isPosOccupied(std::int32_t pos, int sceneId = WORLD_SCENE) const;

  const MapCityInfo* getCityInfoByPos(std::int32_t pos, int sceneId = WORLD_SCENE) const;
  const MapCityInfo* getTopWarCityInfoByPos(std::int32_t pos, std::int32_t mapId) const;
  const std::optional<CityScoutRsp>& getCityScoutMsg(int sceneId = WORLD_SCENE) const;
  const ByTile<YanxiBossProgress>& getTeamBossInfoList() const { return _session->drillBosses; }

  const std::vector<MapSearchInfo>& getNearList() const { return _kept->nearList; }
  std::int32_t getKdPos() const { return _kept->foundMine; }
  std::int32_t getKuanDianLvlOpen() const { return _kept->openLevels.mineLv; }
  std::int32_t getHaiDaoLvlOpen() const { return _kept->openLevels.pirateLv; }
  // How often the player has jumped today, by the type of the jump.
  void setJumpCount(std::int32_t first, std::int32_t second) { _session->jumps = {first, second}; }
  std::int32_t getJumpCount(std::int32_t type) const { return _session->jumps[type == 1 ? 0 : 1]; }

  void reqMapViewPlayer(std::int32_t pos, std::int32_t jumpType, int sceneId);
  void reqPlayerDetail(std::int64_t playerId, int sceneId);
  void reqSearchMap(std::int32_t lv, std::optional<std::int32_t> pos = {}, std::int32_t type = 0,
                    int sceneId = WORLD_SCENE);
  void reqMapSearchKd(std::int32_t type, std::int32_t level, std::int32_t isChangeScene) {
    request(MapSearchKdReq{type, level, isChangeScene});
  }
  void reqMapPlayerSamePlaceReq(std::int32_t pos, std::int64_t id, std::int32_t mapId = 0) {
    request(MapPlayerSamePlaceReq{pos, id, mapId});
  }

 private:
  struct Viewed {
    ByTile<MapViewData> entries;
    ByTile<MapMineData> mines;
    ByTile<MapCityInfo> cities;
    std::optional<CityScoutRsp> cityScout;
  };
  struct Session {
    std::array<Viewed, 3> maps;                                 // by MapId
    std::map<std::int32_t, ByTile<MapCityInfo>> peakWarCities;  // by battle
    ByTile<YanxiBossProgress> drillBosses;
    std::array<std::int32_t, 2> jumps{};
  };
  struct Kept {
    std::vector<MapSearchInfo> nearList;
    std::int32_t foundMine = 0;
    MinePirateLvNotify openLevels;
  };
  void registerAll() override;
  const Viewed& ofScene(int sceneId) const;
  Viewed& ofMap(std::int32_t mapId);
  void toViewPlayers(EventName::TO_VIEW_PLAYERS& view);
  void onView(MapViewPlayerRsp& view);
  void onChange(MapViewPlayerNotify& push);
  static void goToMine(std::int32_t pos);

  PerLogin<Session> _session{this};
  PerRole<Kept> _kept{this};
};

}  // namespace kite
