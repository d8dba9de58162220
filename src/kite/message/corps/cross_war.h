/*
 * Declares the messages of the cross-server corps war: its stage, sign-up, a player's troop,
 * technologies, fights, ranks and the prize. Rows and troop parts come from war.h, so a change
 * there reaches these messages and those of the local war alike. Messages with a troop spread it
 * over their own fields, which warTroopIn and withWarTroop match by name.
 */
#pragma once
#include "kite/message/corps/war.h"

// The war between the corps of several servers.
namespace kite {

struct KfCorpsWarStateNotify {
  // The values skip 1: WarOff is 0 and WarSignUp 2, so WarFighting arrives as 4.
  std::int32_t state = 0;  // CorpsWarStage
  std::int64_t startTime = 0;
  std::int64_t endTime = 0;
};
struct KfCorpsWarSignUpInfoReq {};
struct KfCorpsWarSignUpInfoRsp {
  std::int32_t state = 0;  // 0: the corps is not signed up
  std::vector<SignUpCorpsRow> signUpCorpsList;
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalList;
  std::int32_t shipIndex = 0;
  KeyInt64 ammoInfo;
  std::int64_t ammoNjd = 0;
};
struct KfCorpsWarSignUpReq {};
struct KfCorpsWarSignUpRsp {};
struct KfCorpsMemberSignUpInfoReq {};
struct KfCorpsMemberSignUpInfoRsp {
  std::vector<MemberSignUpRow> memberList;
};

// Without an ammoNjd field, warTroopIn leaves the troop's at 0 and withWarTroop drops it; the
// answer has room for it.
struct KfCorpsWarSettingReq {
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalList;
  std::int32_t shipIndex = 0;
  KeyInt64 ammoInfo;
};
struct KfCorpsWarSettingRsp {
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalList;
  std::int32_t shipIndex = 0;
  KeyInt64 ammoInfo;
  std::int64_t ammoNjd = 0;
};

struct KfCorpsWarTechInfoReq {};
struct KfCorpsWarTechInfoRsp {
  std::vector<std::int32_t> techIdList;
};
struct KfCorpsWarTechLearningReq {
  std::int32_t id = 0;
};
struct KfCorpsWarTechLearningRsp {
  std::int32_t id = 0;
};

struct KfCorpsWarEnterReq {};
struct KfCorpsWarLeaveReq {};
struct KfCorpsWarBattleResultNotify {
  std::vector<CorpsWarBattlePair> battlePairList;
};
struct KfCorpsReportReq {
  std::int32_t reportType = 0;
  std::int32_t page = 0;
};
// Names the type but not the page, so the asker has to remember which page it wanted.
struct KfCorpsReportRsp {
  std::int32_t reportType = 0;
  std::vector<CorpsWarBattlePair> reportList;
};

struct KfCorpsWarRankReq {};
struct KfCorpsWarRankRsp {
  std::vector<CorpsWarRank> rankList;
};
struct KfCorpsWarMemberRankReq {
  std::int32_t page = 0;
};
struct KfCorpsWarMemberRankRsp {
  std::int32_t page = 0;
  std::vector<CorpsWarMemberRank> rankList;
};

struct KfCorpsWarLastInfoReq {};
struct KfCorpsWarLastInfoRsp {
  std::int32_t state = 0;  // 1: claimed
  CorpsWarPrize prize;
};
struct KfCorpsWarGetRewardReq {};
struct KfCorpsWarGetRewardRsp {};

}  // namespace kite
