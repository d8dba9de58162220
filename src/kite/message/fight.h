#pragma once
#include <cstdint>
#include <vector>

#include "kite/core/item_count.h"
#include "kite/message/formation.h"

// Fights that are decided at once, and the power of a troop.
namespace kite {

enum FightType : std::int32_t { ChapterFight = 1, CorpsChapterFight = 4, TowerFight, TrialFight };

struct FightUnit {
  std::int32_t location = 0;  // place 1 to 6
  std::int32_t id = 0;
  std::int64_t hp = 0;  // how many
};

struct FightReq {
  std::int32_t shipIndex = 0;
  std::int32_t type = ChapterFight;
  std::int32_t id = 0;  // battle, floor or stage
  std::int32_t foggy = 0;
  std::vector<FightUnit> fightUnit;
  std::vector<GeneralUnit> generalUnitList;
  KeyInt64 ammoInfo;
};

struct FightReward {
  std::int32_t star = 0;
  std::vector<ItemCount> itemList;
};

struct FightResV2 {
  std::int32_t result = 0;  // 1: won
  FightReward fightReward;
  std::int32_t foggyStar = 0;
};

struct FightSweepRsp {
  std::int32_t result = 0;
  FightReward fightReward;
  std::int32_t foggyStar = 0;
};

struct TroopPowerReq {
  std::int32_t shipIndex = 0;
  std::int64_t roleId = 0;  // the player, or the line-up of an enemy
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalUnitList;
};

struct TroopPowerRsp {
  std::int64_t roleId = 0;
  std::int64_t power = 0;
};

}  // namespace kite
