#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/core/fields.h"

// Garrisons, alarms, invitations to joint attacks, the mines of a corps, and refugees.
namespace kite {

enum GarrisonPlace : std::int32_t { InWorldBase, InCity, InCrossServerBase };
enum GarrisonState : std::int32_t { GarrisonWaits, GarrisonDefends, GarrisonGone };

struct GarrisonInfo {
  std::int64_t id = 0;  // of its owner
  std::int64_t troopId = 0;
  std::string roleName;
  std::int32_t lv = 0;
  std::int32_t headId = 0;
  std::int32_t state = 0;  // GarrisonState
  std::int64_t startTime = 0;
  std::int64_t arrivalTime = 0;
  std::int64_t power = 0;
};

struct GarrisonListReq {
  std::int32_t type = 0;  // GarrisonPlace
  std::int32_t pos = 0;   // of a city
};
struct GarrisonListRsp {
  std::int32_t type = 0;
  std::vector<GarrisonInfo> garrisonList;
};
struct GarrisonStateNotify {
  std::int32_t type = 0;
  std::vector<GarrisonInfo> garrisonList;
};
struct SetGarrisonStateReq {
  std::int64_t id = 0;
  std::int32_t state = 0;
  std::int32_t type = 0;
  std::int32_t pos = 0;
  std::int64_t troopId = 0;  // in a city a player may have several
};
struct RepatriateGarrisonReq {
  std::int64_t id = 0;
  std::int32_t type = 0;
  std::int32_t pos = 0;
  std::int64_t troopId = 0;
};

// A troop that is on its way to the player's base, or to a place that the player's troops hold.
struct AlarmInfo {
  std::int64_t atkerId = 0;
  std::string atkerName;
  std::int64_t nameId = 0;  // the target
  std::string name;
  std::int64_t troopId = 0;
  std::int32_t type = 0;
  Countdown timeLeft;  // 0: it is over
  std::int32_t atkerLv = 0;
  std::int32_t atkerHead = 0;
  std::int32_t startPos = 0;
  std::int32_t targetPos = 0;
  Local<std::int32_t> mapId;  // of the list or notice that brought this alarm
};

struct AtkAlarmReq {
  std::int32_t mapId = 0;
};
struct AtkAlarmRsp {
  std::int32_t mapId = 0;
  std::vector<AlarmInfo> alarmList;
};
struct AtkAlarmNotify {
  std::int32_t mapId = 0;
  std::vector<AlarmInfo> alarmInfo;
};

enum InviteType : std::int32_t {
  InviteToMine = 1,
  InviteToPirate,
  InviteToPlayer,
  InviteToRobber,
  InviteToManorMine
};

struct TeamInviteInfo {
  std::int32_t minePos = 0;
  std::int64_t mineId = 0;
  std::string mineName;
  std::int32_t inviteType = 0;
  std::int32_t num = 0;     // troops of the corps that are there or on their way
  std::int32_t status = 0;  // 0: open
  std::int32_t lv = 0;
  std::string inviterName;
  Local<std::int64_t> distance;  // squared, from the player's base when the invitation came
};

struct TeamInviteReq {
  std::vector<std::int64_t> idList;  // empty: the whole corps
  std::int32_t inviteType = 0;
  std::int32_t minePos = 0;
};
struct TeamInviteNotify {
  TeamInviteInfo info;
};

// The members of the corps who could be invited.
struct TeamInviteMemReq {
  std::int32_t inviteType = 0;
  std::int32_t minePos = 0;
};
struct InvitedMember {
  std::int64_t id = 0;
  std::string name;
  std::int32_t head = 0;
  std::int32_t lv = 0;
  std::int64_t power = 0;
  std::int32_t pos = 0;
};
struct TeamInviteMemRsp {
  std::vector<InvitedMember> memberList;
};

struct TeamInviteInfoReq {};
struct TeamInviteInfoRsp {
  std::vector<TeamInviteInfo> infoList;
};

struct TeamInviteLookReq {
  std::int32_t minePos = 0;
  std::int32_t inviteType = 0;
};
struct TeamInviteLookRsp {
  std::int32_t minePos = 0;
  std::int32_t status = 0;  // 0: it is still open
  std::int32_t num = 0;
  Local<bool> isRemove;
};

struct TeamInviteDelNotify {
  std::int32_t minePos = 0;
};
struct TeamInviteClearReq {};
struct TeamInviteClearRsp {};

// Somebody has followed the player's invitation.
struct TeamInviteReplyNotify {
  std::int64_t targetId = 0;
  std::string targetName;
  std::string replyName;
  std::int32_t targetLv = 0;
};

inline constexpr std::size_t longestMineName = 12;  // characters
struct CorpsMineInfo {
  std::int32_t pos = 0;
  std::int32_t status = 0;  // how many of the corps gather there; 0: it is no longer held
  std::string name;         // that they gave it
};
struct CorpsMineListReq {};
struct CorpsMineListRsp {
  std::vector<CorpsMineInfo> infoList;
};
struct CorpsMineListNotify {
  std::vector<CorpsMineInfo> infoList;
};
struct CorpsMineNameReq {
  std::int32_t pos = 0;
  std::string name;
};
struct CorpsMineNameRsp {
  std::int32_t pos = 0;
  std::string name;
};

struct RefugeeListReq {};
struct RefugeeListRsp {
  std::vector<std::int32_t> refugeeList;
};
struct RefugeeRewardReq {
  std::int32_t id = 0;
};
struct RefugeeRewardRsp {
  std::int32_t id = 0;
};
struct RefugeeBornNotify {
  std::vector<std::int32_t> idList;
};

}  // namespace kite
