#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/core/fields.h"
#include "kite/message/records.h"
#include "kite/message/role/looks.h"

// The player's own corps: its record, its members and their posts, and its settings.
namespace kite {

namespace Code {
constexpr std::int32_t NotInCorps = 22401;
constexpr std::int32_t AlreadyInCorps = 22402;
constexpr std::int32_t NoCorpsRight = 22403;
constexpr std::int32_t NoSuchCorps = 22404;
constexpr std::int32_t NoSuchMember = 22405;
constexpr std::int32_t CorpsFull = 22406;
constexpr std::int32_t BelowCorpsLimits = 22407;
constexpr std::int32_t CorpsNameUnfit = 22408;
constexpr std::int32_t CorpsNameTaken = 22409;
constexpr std::int32_t CorpsTextUnfit = 22410;
constexpr std::int32_t TooManyDeputies = 22411;
constexpr std::int32_t ChiefCannotLeave = 22412;
constexpr std::int32_t ChiefIsActive = 22413;
constexpr std::int32_t NotInvited = 22414;
constexpr std::int32_t ApplicantGone = 22415;
constexpr std::int32_t PlayerHasCorps = 22416;
constexpr std::int32_t CorpsLimitToday = 22417;
constexpr std::int32_t CorpsLevelTooLow = 22419;
constexpr std::int32_t CorpsClaimed = 22420;
constexpr std::int32_t CorpsTooSoon = 22421;
constexpr std::int32_t TooManyApplicants = 22450;
}  // namespace Code

namespace GameDef {
enum CorpsPost : std::int32_t {
  CORPS_POS_1 = 1,  // the chief
  CORPS_POS_2,      // a deputy
  CORPS_POS_3,      // a member
};
}  // namespace GameDef

enum CorpsJoinType : std::int32_t { JoinFreely = 1, JoinByApproval };

struct CorpsInfoReq {};
struct CorpsInfoRsp {
  std::string corpsName;
  std::int32_t corpsLv = 0;
  std::int32_t curMemberNum = 0;
  std::int32_t joinType = 0;
  std::int32_t lvLimit = 0;
  std::int64_t powerLimit = 0;
  std::string announceInner;  // the notice for members
  std::string annouceOuter;   // and the one for everybody else
  std::int64_t conTtl = 0;    // construction points, which pay for the corps's buildings
  std::int64_t wage = 0;      // the player's balance in the wage shop
  std::string weChat;         // how to reach the corps outside the game
  std::int32_t sWeaponBuildingLv = 0;
  std::string corpsTitle;
  std::int32_t titBorder = 0;
  std::vector<std::int32_t> titleBorderList;
  std::vector<KeyInt64> emblemList;  // the seconds left of each; 0: for good, -1: expired
  std::string chiefName;
};

struct CorpsLvNotify {
  std::int32_t level = 0;
};

struct CorpsMember {
  std::int64_t roleId = 0;
  std::string name;
  std::int32_t lv = 0;
  std::int64_t power = 0;
  std::int32_t corpsPost = GameDef::CORPS_POS_3;
  std::int32_t isLeader = 0;               // the one member whom the others rally around
  std::int64_t gongXian = 0;               // contribution of this week
  std::vector<KeyInt32> joinWarTimesList;  // by kind of war
  Looks looks;
  std::int64_t awaySeconds = 0;  // 0: online
  Local<std::int64_t> joinTotal;
};

struct CorpsMemberListReq {};
struct CorpsMemberListRsp {
  std::vector<CorpsMember> memberList;
};

struct CorpsQuitReq {
  std::int64_t corpsId = 0;
};
struct CorpsQuitRsp {};

struct CorpsKickoutReq {
  std::int64_t roleId = 0;
};
struct CorpsKickoutRsp {
  std::int64_t roleId = 0;
};
struct CorpsKickoutNotify {};

struct CorpsAppointReq {
  std::int64_t roleId = 0;
  std::int32_t corpsPost = 0;
  std::int32_t isLeader = 0;
};
struct CorpsAppointRsp {
  std::int64_t roleId = 0;
  std::int32_t corpsPost = 0;
};

struct CorpsLeaderSettingReq {
  std::int64_t roleId = 0;
  std::int32_t leaderLabel = 0;
};
struct CorpsLeaderSettingRsp {
  std::int64_t roleId = 0;
  std::int32_t leaderLabel = 0;
};

struct CorpsDemiseChiefReq {
  std::int64_t roleId = 0;
};
struct CorpsDemiseChiefRsp {
  std::int64_t roleId = 0;
};

// Takes the post of a chief who has been away for long. The new member list is the answer.
struct CorpsImpeachChiefReq {};

struct CorpsApplicant {
  std::int64_t roleId = 0;
  std::string name;
  std::int32_t lv = 0;
  std::int64_t power = 0;
  Looks looks;
};

struct CorpsApplyListReq {};
struct CorpsApplyListRsp {
  std::vector<CorpsApplicant> applyList;
};
struct CorpsApplyNotify {
  CorpsApplicant info;
};

enum CorpsVerdict : std::int32_t { AcceptApplicant = 1, RefuseApplicant };
struct CorpsProcessApplyReq {
  std::int64_t roleId = 0;  // 0: every applicant
  std::int32_t isPass = 0;
};
struct CorpsProcessApplyRsp {
  std::int64_t roleId = 0;
  std::int32_t isPass = 0;
  std::int32_t memberAmount = 0;
};

struct CorpsSettingReq {
  std::int32_t joinType = 0;
  std::int32_t lv = 0;
  std::int64_t power = 0;
  std::string announceInner, announceOuter;
};
struct CorpsSettingRsp {
  std::int32_t joinType = 0;
  std::int32_t lv = 0;
  std::int64_t power = 0;
  std::string announceInner, announceOuter;
};

struct CorpsChangeNameReq {
  std::string corpsName;
};
struct CorpsChangeNameRsp {
  std::string corpsName;    // the name from now on
  std::int64_t result = 0;  // above 0: unchanged, and the seconds until it may change again
};

struct CorpsSetWeChatReq {
  std::string weChat;
};
struct CorpsSetWeChatRsp {
  std::string weChat;
};

enum CorpsHelpType : std::int32_t { HelpBuilding = 1, HelpResearch, HelpTreasure };

// Asks the other members to shorten something that runs.
struct CorpsHelpReq {
  std::int32_t buildId = 0;  // building or technology
  std::int32_t type = 0;
};
struct CorpsHelpRsp {
  std::int32_t buildId = 0;
};

struct CorpsHelpNotify {
  std::int32_t type = 0;
  std::int32_t buildId = 0;  // of a treasure: the kind of chest
  Countdown time;            // what is left now
  std::string helpName;
};

}  // namespace kite
