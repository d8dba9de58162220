#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/message/troop/formation.h"
#include "kite/message/world/troop_kind.h"

// Troops that are out on a map.
namespace kite {

namespace Code {
constexpr std::int32_t NoMarchSlot = 22203;
constexpr std::int32_t TargetGone = 22204;
constexpr std::int32_t TargetShielded = 22205;
constexpr std::int32_t TargetIsAlly = 22206;
constexpr std::int32_t TargetNoAlly = 22207;
constexpr std::int32_t TroopMovedOn = 22208;
constexpr std::int32_t GarrisonFull = 22209;
constexpr std::int32_t MineNotOpen = 22210;
constexpr std::int32_t AlreadyThere = 22211;
constexpr std::int32_t TargetChanged = 22212;
constexpr std::int32_t NoBaseThere = 22213;
constexpr std::int32_t MineFull = 22214;
constexpr std::int32_t AttackOnItsWay = 22215;
}  // namespace Code

// A march as everybody sees it.
struct XingJunInfo {
  std::int64_t playerId = 0;
  std::int64_t teamId = 0;
  std::int32_t startPos = 0;
  std::int32_t targetPos = 0;
  std::int32_t type = 0;  // TroopType
  Countdown remainTime;   // 0: it has ended
  std::int64_t totalTime = 0;
  std::int32_t hangMuLv = 0;
  std::int32_t pause = 0;
  std::int32_t isFake = 0;
  std::vector<WeaponUnit> fightUnitList;
  std::int64_t junTuanId = 0;
  std::string playerName;
  std::int32_t playerLv = 0;
  std::int64_t btId = 0;  // the last battle of a troop against the world boss
};

struct XingJunNotify {
  std::vector<XingJunInfo> xingJunList;
};

// What a harbor or a trade city offers of one kind.
struct TradeGoods {
  std::int32_t key = 0;
  std::int32_t tax = 0;  // in 1/10000
  std::int64_t amount = 0;
  std::int32_t refreshTimes = 0;  // today
};

struct AddTaskTroopReq {
  std::int32_t type = 0;
  std::int32_t targetXY = 0;
  std::int64_t income = 0;
  std::int32_t direction = 1;
  std::int32_t shipIndex = 0;
  std::int64_t commanderId = 0;
  std::vector<WeaponUnit> fightUnit;
  std::vector<GeneralUnit> generalUnitList;
  std::int32_t mapId = 0;
  KeyInt64 ammoInfo;
  std::int64_t tradeId = 0;      // goods, or the owner of the convoy that is attacked
  std::int64_t tradeAmount = 0;  // their tax, or the convoy's troop id
  std::int32_t tradeDistance = 0;
  std::int32_t pixX = 0, pixY = 0;
  std::int64_t seenId = anybody;  // who stood at the target when the player looked
};

struct JointMember {
  std::int32_t head = 0;
  std::string name;
  std::int32_t lv = 0;
  std::int64_t power = 0;
};

struct CarriedItem {
  std::int32_t itemId = 0;
  std::int64_t count = 0;
};

// A troop as its owner sees it.
struct TaskTroopInfo {
  std::int64_t id = 0;
  std::int32_t type = 0;
  std::int64_t targetId = 0;
  std::string targetName;
  std::int32_t targetPos = 0;
  std::int32_t targetLv = 0;
  std::int64_t time = 0;        // server seconds at which the values below were true
  std::int64_t valueSpeed = 0;  // a second; troops that gather: a minute
  std::int64_t valueMax = 0;
  std::int64_t valueCur = 0;
  std::int32_t isGatherOver = 0;  // 1: the mine is exhausted
  std::int32_t isGarrison = 0;    // 1: it has the extra slot for garrisons
  std::int32_t isFake = 0;        // made up by a guide
  std::int64_t departureTime = 0;
  std::int32_t corpsMemberTtl = 0;  // players who work together, with the owner
  std::vector<JointMember> corpsMembers;
  std::vector<CarriedItem> itemInfo;
  std::int32_t mapId = 0;
  Countdown remainTime;  // of a march on the world boss
  std::int64_t totalTime = 0;
  Local<bool> isSpeed;  // of a deleted troop: the player had sped it up
};

struct TaskTroopReq {};

struct TaskTroopRsp {
  std::vector<TaskTroopInfo> troopList;
  TaskTroopInfo garrisonTroop;
};

struct TaskTroopNotify {
  std::vector<std::int64_t> deleteList;
  std::vector<TaskTroopInfo> troopList;
  Local<std::vector<TaskTroopInfo>> deleteInfo;  // the deleted troops as they were
};

struct TaskTroopSpeedUpReq {
  std::int64_t id = 0;
  std::int32_t type = 0;  // what the troop was doing when the player agreed; 0: whatever it does
};
struct TaskTroopSpeedUpRsp {};

struct TaskTroopReturnReq {
  std::int64_t id = 0;
};
struct TaskTroopReturnRsp {};

struct TaskTroopDetail {
  std::int32_t type = 0;
  std::int64_t power = 0;
  std::vector<WeaponUnit> unitList;
  std::int64_t zaizhong = 0;
  std::int64_t targetId = 0;
  std::string name;
  std::int32_t level = 0;
  std::int64_t leftTime = 0;
  std::vector<std::int32_t> commanderList;
  std::int32_t shipIndex = 0;
};

struct TaskTroopDetailReq {
  std::int64_t id = 0;
};
struct TaskTroopDetailRsp {
  TaskTroopDetail detailInfo;
};

struct ArmyBattleResultNotify {
  std::int32_t type = 0;
  std::int32_t result = 0;  // 1: won
};

// Marches on the world boss, which are kept apart from all others.
struct WorldBossMapInfoNotify {
  std::int32_t actState = 0;  // 2: the fight is on
};
struct WorldBossTroopReq {};
struct WorldBossTroopRsp {
  XingJunInfo info;
};
struct WorldBossTroopNotify {
  XingJunInfo info;
};

}  // namespace kite
