#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/message/records.h"

// Saved plans and line-ups of units.
namespace kite {

struct WeaponUnit {
  std::int32_t index = 0;  // place 1 to 6
  std::int32_t id = 0;
  std::int64_t amount = 0;
};

struct GeneralUnit {
  std::int32_t location = 0;
  std::int64_t id = 0;
};

// How a troop that the server keeps for a player goes with the player's army.
enum TroopGrowth : std::int32_t {
  PlacedByHand,
  GrowsWithArmy,  // it is what the auto-fill makes, also when the army has changed
  Outgrown,       // placed by hand, and by now the army could form a much stronger one
};

struct WeaponFormation {
  std::int32_t id = 0;
  std::string name;
  std::vector<WeaponUnit> unitList;
  std::int64_t commanderId = 0;
  std::int32_t shipIndex = 0;
  std::vector<GeneralUnit> generalUnitList;
  KeyInt64 ammoInfo;  // ammunition, and which piece of it
  std::int32_t growth = PlacedByHand;
};

struct WeaponFormationReq {};

struct WeaponFormationRsp {
  std::vector<WeaponFormation> formationList;
};

struct FormatWeaponReq {
  WeaponFormation formation;
};

struct FormatWeaponRsp {
  WeaponFormation formation;
};

struct FormationRenameReq {
  std::int32_t idx = 0;
  std::string name;
};

struct FormationRenameRsp {
  std::int32_t idx = 0;
  std::string name;
};

struct MaxPowerTroopReq {};

// The strongest troop that the player can field.
struct MaxPowerTroopRsp {
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalUnitList;
  std::int32_t shipIndex = 0;
  std::int64_t power = 0;
};

struct WeaponDefInfoReq {
  std::int32_t mapId = 0;
};

// The units that defend a base: map 0 is the home, all others are one base across servers.
struct WeaponDefInfoRsp {
  std::int32_t mapId = 0;
  std::int64_t commanderId = 0;
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalUnitList;
  std::int32_t shipIndex = 0;
  KeyInt64 ammoInfo;
  std::int32_t growth = PlacedByHand;
};

struct DefWeaponNotify {
  std::int32_t mapId = 0;
  std::int64_t commanderId = 0;
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalUnitList;
  std::int32_t shipIndex = 0;
  KeyInt64 ammoInfo;
  std::int32_t growth = PlacedByHand;
};

struct SetDefWeaponReq {
  std::int32_t mapId = 0;
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalUnitList;
  std::int32_t shipIndex = 0;
  KeyInt64 ammoInfo;
  std::int32_t growth = PlacedByHand;
};

struct SetDefWeaponRsp {
  std::int32_t mapId = 0;
  std::int64_t commanderId = 0;
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalUnitList;
  std::int32_t shipIndex = 0;
  KeyInt64 ammoInfo;
  std::int32_t growth = PlacedByHand;
};

}  // namespace kite
