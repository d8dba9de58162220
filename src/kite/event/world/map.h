#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/geometry.h"
#include "kite/message/world/map.h"

// The tile maps: their screens, what their model tells the scene, and what it asks other features.
namespace kite {

// What stands on a tile, whether a table or the server put it there. For a convoy: its march.
struct MapObject {
  std::int32_t pos = 0;
  int sceneId = 0;
  std::int32_t type = 0;  // TroopType
  std::int64_t id = 0;    // of a player, or of a table row
  std::string name = {};
  std::int32_t lv = 0;
  std::int32_t wzzd = 0;
  MapViewData view = {};  // blank for what comes from a table
  XingJunInfo convoy = {};
};

// The ring of actions around a tile or a convoy.
struct MapCircleMod {
  std::int32_t pos = 0;
  std::optional<MapObject> info = {};    // none: the tile is empty
  std::optional<engine::Point> pt = {};  // where a convoy is in the scene
  std::int64_t power = 0;                // what is left in the mine of a territory
};
struct WildInfoMod {
  std::int32_t pos = 0;
  MapObject info = {};
};
struct RelocationHintMod {  // where the item for it is used
  std::int32_t itemId = 0;
};
struct MapHudMod {};
struct MapSearchMod {
  std::int32_t index = 1;
};
struct CollectedMod {};  // bookmarks
struct MapRadarMod {     // alarms, garrisons and invitations
  std::int32_t index = 1;
};
struct CorpsMineNameMod {
  std::int32_t pos = 0;
};
struct InviteMod {  // sends the march, alone or with an invitation to the corps
  AddTaskTroopReq request;
};
struct ArmyActionInfoView {
  TaskTroopDetail detailInfo;
};
struct AssistantInfoMod {
  std::int32_t tipType = 1;
};

// Screens of other features that the ring opens.
struct RobberOperateMod {
  std::int32_t pos = 0;
};
struct PirateGoMod {
  std::int32_t attackType = 1;
  std::int32_t type = 0;
  std::int32_t pos = 0;
  std::string name = {};
};
struct PirateMod {
  std::int32_t pos = 0;
};
struct TradeInfoMod {
  std::int64_t playerId = 0;
  MapCircleMod info = {};
  std::int32_t pos = 0;
};

namespace EventName {

// The view of a map has come to rest. Without a point it shows the player's own base.
struct TO_VIEW_PLAYERS {
  std::optional<engine::Point> at = {};  // in the scene
  std::int32_t jumpType = 0;
};
struct OPEN_CIRCLE_MOD {
  std::int32_t pos;
};
// Something on the tiles looks different. Any feature may raise it.
struct MAP_OBJECTS_CHANGE {};
struct DELETE_XING_JUN {
  std::vector<XingJunInfo> lines;
};
struct GATHER_COMPLETE {};

struct WORLD_BOSS_ACT_CHANGE {
  std::int32_t state;
};
struct WORLD_BOSS_TROOP_CHANGE {};
struct WORLD_BOSS_DELETE_XING_JUN {
  std::vector<XingJunInfo> lines;
};
struct WORLD_BOSS_OVER {};

// The ring of actions has opened around a thing on the map: time to ask for what its actions need.
struct MAP_RING_OPENED {
  std::int32_t type = 0;  // TroopType
  std::int64_t id = 0;
};

struct SHOW_WARLORD_RECOVER_PANEL {};
struct WARLORD_MOVE_BASE {  // the player has agreed to the price
  std::int32_t pos;
};

// Question to the warlord war.
struct WARLORD_FACTS {
  std::int32_t state = 0;                // 2 and 3: it is prepared, 4: fought, 5: over
  std::function<bool()> hasJoined = {};  // says no with a tip of its own
  bool hasRecord = false, isOut = false;
  double protectedFor = 0;     // seconds from now
  std::int32_t startTime = 0;  // of the fighting, as hhmm
  std::int32_t movesMade = 0;
  std::vector<std::int64_t> movePrices = {};
  std::int32_t rescueLimit = 0;
  std::int64_t marchFactor = 0, rescueFactor = 0;  // of the speed while it is fought, in 1/10000

  bool isOpen() const { return state >= 2 && state <= 4; }
};
// Question to the war on a map, for a troop that is to march there.
struct MAP_WAR_TROOPS {
  std::int32_t mapId;
  std::int64_t capacity = 0;              // units in each place: the usual number
  std::vector<WeaponUnit> setAside = {};  // stay for the defense of the base
};
struct TROOP_LIMITS_CHANGE {};  // that question has another answer now

// Question to the peak war.
struct PEAK_WAR_FACTS {
  std::int32_t state = 0;
  std::int32_t battleId = 0;                   // whose map is shown
  std::int32_t ownBattle = 0;                  // in which the player fights
  std::optional<std::int32_t> movesLeft = {};  // of the player's side; none without a score

  bool isOpen() const { return state == 3 || state == 4; }
};
// Question to the event of a zone.
struct MAP_ZONE_FACTS {
  std::int32_t wzzd;
  std::int32_t opensOnDay = 0;  // of the server
  bool isRunning = false;
};
// Question to the treasure map, and to the hunt that a monster belongs to.
struct HUNT_FACTS {
  struct Count {
    std::int32_t left = 0, most = 0;
  };
  std::int64_t monster = 0;
  Count hunters = {}, highHunters = {}, highGuards = {};
  std::int32_t hunt = 0;                         // that hunt; 0: none that is on
  std::optional<std::int64_t> rewardsLeft = {};  // of it today, if that is known
};
// Question to the super weapons: the one that moves the whole corps, if the player has it.
struct CORPS_MOVE_WEAPON {
  std::int32_t id = 0;
};

}  // namespace EventName
}  // namespace kite
