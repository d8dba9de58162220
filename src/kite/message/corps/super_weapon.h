#pragma once
#include "kite/message/corps/corps.h"
#include "kite/message/world/troop_kind.h"

// The super weapons that members make in the corps's building, and what their use sets off.
namespace kite {

namespace Code {
constexpr std::int32_t SuperWeaponLocked = 22440;
constexpr std::int32_t SuperWeaponQueueFull = 22441;
constexpr std::int32_t NoMissileTarget = 22442;
constexpr std::int32_t MissileGone = 22443;
constexpr std::int32_t RelocationOver = 22444;
constexpr std::int32_t NoRoomThere = 22445;
}  // namespace Code

enum SuperWeaponUse : std::int32_t { UsedAtOnce = 1, UsedOnTile, UsedOnName, UsedAsMissile };

struct SuperWeaponOrder {
  std::int32_t techId = 0;
  std::int32_t weaponId = 0;
  std::int64_t doneSecs = 0;  // the server time at which it is finished
  std::int32_t amount = 1;
};

struct SuperWeaponProduceReq {
  std::int32_t weaponId = 0;
  std::int32_t techId = 0;
};
struct SuperWeaponProduceRsp {};

struct SuperWeaponProduceQueueReq {};
struct SuperWeaponProduceQueueRsp {
  std::vector<SuperWeaponOrder> produceQueue;
};

struct DeproduceTechReq {
  std::int32_t techId = 0;
  std::int64_t doneSecs = 0;
  std::int32_t amount = 0;
};
struct DeproduceTechRsp {
  std::int32_t techId = 0;
  bool timeOut = false;  // it left the queue because it is finished
};

struct SuperWeaponBagReq {};
struct SuperWeaponBagRsp {
  std::vector<KeyInt32> itemList;
};

struct UseSuperWeaponReq {
  std::int32_t weaponId = 0;
  std::vector<std::int32_t> args1;  // a tile
  std::vector<std::string> args2;   // a player's name
  std::int64_t seenId = anybody;    // whose base stood on the tile when the player looked
};
struct UseSuperWeaponRsp {
  std::int32_t weaponId = 0;
  std::int32_t useResult = 0;
  std::int32_t useType = 0;
  std::vector<std::int32_t> args1;
};

// An invitation to move the base to where the corps gathers.
struct RelocationInvite {
  std::int64_t inviterId = 0;
  std::int64_t deadline = 0;
  std::string inviterName;
  std::int32_t pos = 0;
};

struct SuperWeaponMigrateInfoReq {};
struct SuperWeaponMigrateInfoRsp {
  std::vector<RelocationInvite> inviteInfoList;
};
struct SuperWeaponMigrateNotify {
  std::int32_t opType = 0;  // 0: a new one; otherwise it is over
  RelocationInvite inviteInfo;
};

struct SupuerWeaponMigrateReq {
  std::int64_t inviterId = 0;
  std::int32_t pos = 0;
  std::int64_t deadline = 0;
  std::int32_t opType = 0;  // 1 accepts
};
struct SupuerWeaponMigrateRsp {
  std::int64_t inviterId = 0;
  std::int32_t pos = 0;  // where the base stands now
  std::int64_t deadline = 0;
  std::int32_t opType = 0;
};

// A missile on its way.
struct MissileInfo {
  std::int64_t id = 0;
  std::int32_t weaponId = 0;
  std::int64_t atkId = 0, defId = 0;
  std::string atkName, defName;
  std::int32_t from = 0, pos = 0;  // tiles
  std::int64_t totalTime = 0;
  Countdown leftTime;
};

// All missiles that the player has fired or is the target of.
struct MissileTargetNotify {
  std::vector<MissileInfo> infoList;
};
struct MissileHitNotify {};

struct MissileTargetInfoReq {
  std::int64_t id = 0;  // 0: the next one to hit the player
};
struct MissileTargetInfoRsp {
  MissileInfo info;
};

// Asks where a missile was fired from.
struct MissileLocationReq {
  std::int64_t id = 0;
  std::int64_t defId = 0;
};
struct MissileLocationRsp {
  std::int32_t pos = 0;
};

}  // namespace kite
