#pragma once
#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "kite/event/troop/editor_number.h"
#include "kite/message/world/march.h"

namespace kite {

// Enemy types, as load data names them.
enum EnemyType : std::int32_t {
  SavedPlans = 0,
  HomeDefence,
  ChapterBattle,
  MapTarget,
  Pirate,
  Arena,
  Garrison,
  CorpsChapter,
  CorpsWar,
  City,
  WorldBoss,
  Trade,
  Tower,
  Rescue,
  Conquest,
  Trial,
  FairPlay,
  CorpsContest,
};

constexpr std::int32_t marchesTab = 2;  // of ArmyMod

// The troops screen, and what its formation is set up for.
struct ArmyMod {
  std::int32_t enemyType = HomeDefence;
  std::int32_t tabId = 1;
  std::int32_t battleId = 0;
  std::int32_t chapterId = 0;
  std::int32_t zyId = 0;             // the main battle of a foggy one
  std::optional<std::int32_t> rp;    // rate of repairs, in hundredths of a percent
  std::vector<WeaponUnit> unitList;  // what is left of a shared enemy
  std::int32_t mapId = 0;            // 0: the home world
  std::int32_t fromType = 0;         // 1: opened for repairs alone
  std::int32_t plan = 1;             // the saved plan that is shown
  bool newPlayer = false;            // a guide stages the fight, at this place of the map
  std::int32_t pos = 0;

  // The target of a march.
  std::int32_t attackType = 1;
  std::int32_t type = 0;  // TroopType
  std::int32_t targetXY = 0;
  std::string name = {};
  std::int32_t lv = 0;
  std::int64_t seenId = anybody;  // who stood there when the player looked
  std::int32_t id = 0;            // of a pirate
  bool isBox = false;             // a robber has a treasure box
  std::int64_t income = 0;
  std::int32_t wzzd = 0;                      // its zone
  std::int32_t kuangId = 0;                   // a manor mine
  bool isCpWar = false;                       // in the capital war
  bool isFriendly = false;                    // a place that the player's side holds
  bool isForWar = false;                      // pointless once the war over that city has ended
  std::int64_t playerId = 0, teamId = 0;      // a convoy
  std::optional<XingJunInfo> troopInfo = {};  // its march, while it moves

  bool isKfTeamBattle = false;  // the corps war is the cross-server one
  TradeGoods tradeInfo = {};
  std::int32_t harborLv = 0;
  bool isCity = false;  // the goods are those of a trade city
  bool isSuperBoss = false;
};

class Roster;

// Chooses the carrier that leads a formation.
struct ShipFightMod {
  std::int32_t shipIndex = 0;  // leads now
  EditorNumber editor = EditorNumber::None;
  std::int32_t atkType = 2;           // AttackType
  std::set<std::int32_t> taken = {};  // lead other troops of the same fight
  const Roster* roster = nullptr;     // absent: the player's own carriers
};

// Renames a saved plan, an equipment loadout or a crystal preset.
struct ArmyFangAnChangeMod {
  enum Kind : std::int32_t { Plan, Loadout, CrystalPreset };
  std::int32_t index = 1;
  std::string name = {};
  std::int32_t fangAnType = Plan;
};

// The player's units and ammunition.
struct MyArmyListMod {
  std::int32_t tabId = 1;
};

namespace EventName {

struct REFRESH_ALL_WEAPON {};  // the player has chosen other units for the base to show

// The player has chosen the carrier of a troop. 0: none leads it.
struct ARMY_SELECT_SHIP {
  EditorNumber editor;
  std::int32_t shipIndex;
};
// How strong the troop is that this editor has asked about.
struct ARMY_POWER {
  EditorNumber editor;
  std::int64_t power;
};

// Between the editor and the guides.
struct GUIDE_UI_INIT_COMPLETE {};
struct GUIDE_MAX_POWER {};
struct GUIDE_USE_SOME_WEAPON {};
struct XUANZE_JUNGUAN_OPEN {};  // the officers to choose from are shown
// In place of the request, for a fight that a guide stages.
struct GUIDE_FIGHT {
  std::int32_t pos, battleId, chapterId;
  std::vector<WeaponUnit> data;
};
// Shows which places of the enemy a kind of units reaches; 0 ends that.
struct GUIDE_SHOW_WEAPON_LINE {
  std::int32_t kind;
};

}  // namespace EventName
}  // namespace kite
