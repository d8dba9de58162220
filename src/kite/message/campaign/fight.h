#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/core/item_count.h"
#include "kite/message/troop/formation.h"

// Fights that are decided at once, and the power of a troop.
namespace kite {

namespace Code {
constexpr std::int32_t NoTroop = 22106;
constexpr std::int32_t TooFewUnits = 22107;
constexpr std::int32_t OverCapacity = 22108;
}  // namespace Code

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

// One army as it went into a fight.
struct FightSide {
  std::string name;       // of a player, or the text key of a line-up
  std::int64_t head = 0;  // a player's portrait; 0: it is no player
  std::int64_t power = 0;
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalUnitList;
};

struct FightHit {
  std::int32_t location = 0;  // place on the other side
  std::int64_t damage = 0;
  std::int64_t lost = 0;  // units
};

// The units of one place fire.
struct FightSalvo {
  std::int32_t round = 0;  // from 1
  std::int32_t side = 0;   // 0 the attacker, 1 the defender
  std::int32_t location = 0;
  bool critical = false;
  std::vector<FightHit> hitList;
};

// Where the player's own troop stands.
enum OwnSide : std::int32_t { NoSide, AttackingSide, DefendingSide };

struct FightRecord {
  FightSide attacker, defender;
  std::vector<FightSalvo> salvoList;
};

// What a fight took of one type of the player's units.
struct FightLoss {
  std::int32_t id = 0;
  std::int64_t lost = 0;     // for good
  std::int64_t injured = 0;  // until they are repaired
};

struct FightResV2 {
  std::int32_t result = 0;  // 1: won
  FightReward fightReward;
  std::int32_t foggyStar = 0;
  std::vector<FightLoss> lossList;
  FightRecord record;
};

// One run of a sweep: a battle that was won before is fought again, and costs what a fight costs.
struct FightSweepReq {
  FightReq fight;
  std::int32_t goldRepair = 0;  // 1: afterwards all injured units are repaired for gold
};

struct FightSweepRsp {
  std::int32_t result = 0;
  FightReward fightReward;  // with the stars already held
  std::int32_t foggyStar = 0;
  std::vector<FightLoss> lossList;
  std::int64_t repairGold = 0;  // what was paid for repairs
};

struct TroopPowerReq {
  std::int32_t shipIndex = 0;
  std::int64_t roleId = 0;  // the player, or the line-up of an enemy
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalUnitList;
  KeyInt64 ammoInfo;
};

struct TroopPowerRsp {
  std::int64_t roleId = 0;
  std::int64_t power = 0;
};

}  // namespace kite
