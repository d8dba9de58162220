/*
 * Carries the data of a three-troop corps war between servers, from sign-up and troop setup
 * through technologies and battle results to ranking and reward. Most exchanges pair a request
 * with an answer, and notifications bring the stage, results and first ranking page unasked. The
 * structs hold data only, with rows and prizes shared with the other corps war.
 */
#pragma once
#include "kite/message/corps/war.h"

// The cross-server contest, in which each member sets three troops.
namespace kite {

struct KfCorpsWarPlusStateNotify {
  std::int32_t state = 0;  // CorpsWarStage
  std::int64_t startTime = 0;
  std::int64_t endTime = 0;
};
struct KfCorpsWarPlusSignUpInfoReq {};
struct KfCorpsWarPlusSignUpInfoRsp {
  std::int32_t state = 0;  // 0: the corps is not signed up
  std::vector<SignUpCorpsRow> signUpCorpsList;
  std::vector<std::int32_t> srvList;
  // An answer left at its defaults has no entries, so check the size before indexing by troop.
  std::vector<std::int32_t> landform;  // for each of the three troops
};
struct KfCorpsWarPlusSignUpReq {};
struct KfCorpsWarPlusSignUpRsp {
  std::int32_t state = 0;  // 1: success
};
struct KfCorpsPlusMemberSignUpInfoReq {};
struct KfCorpsPlusMemberSignUpInfoRsp {
  std::vector<MemberSignUpRow> memberList;
};

// The answer lays the troops out flat, with the suffix as troop number: what a setting with idx 2
// changes is found in unitList2 through tactics2.
struct KfCorpsWarPlusSignUpTroopReq {};
struct KfCorpsWarPlusSignUpTroopRsp {
  std::vector<WeaponUnit> unitList1;
  std::vector<GeneralUnit> generalList1;
  std::int32_t shipIndex1 = 0;
  KeyInt64 ammoInfo1;
  std::int64_t ammoNjd1 = 0;
  std::int32_t tactics1 = 0;
  std::vector<WeaponUnit> unitList2;
  std::vector<GeneralUnit> generalList2;
  std::int32_t shipIndex2 = 0;
  KeyInt64 ammoInfo2;
  std::int64_t ammoNjd2 = 0;
  std::int32_t tactics2 = 0;
  std::vector<WeaponUnit> unitList3;
  std::vector<GeneralUnit> generalList3;
  std::int32_t shipIndex3 = 0;
  KeyInt64 ammoInfo3;
  std::int64_t ammoNjd3 = 0;
  std::int32_t tactics3 = 0;
};
// Holds one troop, so setting all three takes three requests.
struct KfCorpsWarPlusSettingReq {
  std::int32_t idx = 0;  // 1 to 3
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalList;
  std::int32_t shipIndex = 0;
  KeyInt64 ammoInfo;
  std::int32_t tactId = 0;
};
// Repeats the troop and adds ammoNjd, which the request lacks; idx tells which troop to update.
struct KfCorpsWarPlusSettingRsp {
  std::int32_t idx = 0;
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalList;
  std::int32_t shipIndex = 0;
  KeyInt64 ammoInfo;
  std::int64_t ammoNjd = 0;
  std::int32_t tactId = 0;
};

struct CorpsWarPlusTechInfoReq {};
struct CorpsWarPlusTechInfoRsp {
  std::vector<std::int32_t> techIdList;
};
struct CorpsWarPlusTechLearningReq {
  std::int32_t id = 0;
};
struct CorpsWarPlusTechLearningRsp {
  std::int32_t id = 0;
};

struct kfCorpsWarplusEnterReq {};
struct kfCorpsWarplusLeaveReq {};
struct KfCorpsWarPlusBattleResultNotify {
  std::vector<CorpsWarBattlePair> battlePairList;
};
// Tells that all lists of reports are out of date.
struct CrsCorpsWarPlusBtlInfoNotify {};
struct KfCorpsPlusReportReq {
  std::int32_t reportType = 0;
};
struct KfCorpsPlusReportRsp {
  // Repeats the requested type, so that answers for different lists can be told apart.
  std::int32_t reportType = 0;
  std::vector<CorpsWarBattlePair> reportList;
};

struct KfCorpsWarPlusRankReq {
  std::int32_t page = 0;
};
struct KfCorpsWarPlusRankRsp {
  std::int32_t page = 0;
  std::vector<CorpsWarRank> rankList;
};
// The first page, which comes with the results of the contest.
struct KfCorpsPlusRankNotify {
  std::vector<CorpsWarRank> rankList;
};

struct KfCorpsWarPlusLastInfoReq {};
struct KfCorpsWarPlusLastInfoRsp {
  std::int32_t state = 0;  // 1: claimed
  CorpsWarPrize prize;
};
struct KfCorpsWarPlusGetRewardReq {};
// Brings no data; the claimed state is read from KfCorpsWarPlusLastInfoRsp.
struct KfCorpsWarPlusGetRewardRsp {};

}  // namespace kite
