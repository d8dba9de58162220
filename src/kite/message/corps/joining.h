#pragma once
#include "kite/message/corps/corps.h"

// Finding, founding and joining a corps, and inviting players into one.
namespace kite {

struct CorpsSummary {
  std::int64_t corpsId = 0;
  std::string corpsName;
  std::int32_t corpsLv = 0;
  std::int32_t memberNum = 0;
  std::int64_t power = 0;
  std::int32_t actState = 0;  // 1: the player can join at once, 2: can apply, 0: neither
  std::int32_t joinType = 0;
  std::int32_t emblem = 0, border = 0;
  Local<bool> isSend;        // the player has applied
  Local<std::int32_t> step;  // -1: no corps, but the row that asks for more
};

enum CorpsListType : std::int32_t { AllCorps = 1, RecommendedCorps };
struct CorpsListReq {
  std::int32_t page = 1;
  std::int32_t reqType = AllCorps;
};
struct CorpsListRsp {
  std::int32_t reqType = AllCorps;
  std::int32_t page = 1;
  std::vector<CorpsSummary> corpsList;
  std::vector<std::int64_t> applyList;  // the corps that the player has applied to
};

struct CorpsDetail {
  CorpsSummary summary;
  std::string chiefName;
  std::string announceOuter;
  std::int32_t lvLimit = 0;
  std::int64_t powerLimit = 0;
  std::int32_t nationalId = 0;
  bool applied = false;
};

struct CorpsDetailReq {
  std::int64_t corpsId = 0;
};
struct CorpsDetailRsp {
  CorpsDetail corpsDetail;
};
struct CorpsSearchReq {
  std::string corpsName;
};
struct CorpsSearchRsp {
  CorpsDetail corpsDetail;
};

enum CorpsCostType : std::int32_t { FoundWithGold = 1, FoundWithResources };
struct CorpsCreateReq {
  std::int32_t joinType = JoinFreely;
  std::int32_t costType = FoundWithGold;
  std::string name;
  std::string announceInner;
  std::int32_t nationalId = 0;
};
struct CorpsCreateRsp {};

struct CorpsApplyJoinReq {
  std::int64_t corpsId = 0;
};
struct CorpsApplyJoinRsp {
  enum Result : std::int32_t { Applied = 1, Joined };
  std::int64_t corpsId = 0;
  std::int32_t result = Applied;
};
// An application was accepted.
struct CorpsApplyPassedNotify {
  std::string corpsName;
};

struct CorpsExitAndApplyReq {
  std::int64_t corpsId = 0;
};
struct CorpsExitAndApplyRsp {};

struct RecommendedPlayer {
  CorpsApplicant player;
  std::int32_t corpsActState = 0;  // 1: online, 2: seen today, 0: away for longer
  std::int64_t power = 0;
};
struct GetRecommendListReq {
  std::int32_t memberType = 0;  // 0: players without a corps, 1: those who were members before
};
struct GetRecommendListRsp {
  std::int32_t memberType = 0;
  std::vector<RecommendedPlayer> recommenList;
};

struct InviteMemberReq {
  std::int64_t roleId = 0;  // 0: every recommended player
  std::string comment;
};
struct InviteMemberRsp {};
struct CorpsInviteNotify {
  std::int64_t corpsId = 0;
  std::string corpsName, inviterName, comment;
  Local<std::int64_t> ownCorps = {};  // the player's when the invitation came; 0: none
};

struct ApplyInviteReq {
  std::int64_t corpsId = 0;
};
struct ApplyInviteRsp {};

struct GetRoleInfobyNameReq {
  std::string name;
};
struct GetRoleInfobyNameRsp {
  CorpsApplicant info;  // role id 0: nobody has that name
};

}  // namespace kite
