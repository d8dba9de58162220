/*
 * Declares the messages of the corps war within one server, as types separate from their
 * cross-server counterparts even where the fields agree. Signing up can be cancelled here, and a
 * troop can be asked for on its own. The state is sent as a LocalWarState, without the start and
 * end times that the cross-server notice carries.
 */
#pragma once
#include "kite/message/corps/war.h"

// The daily war between the corps of one server.
namespace kite {

// Numbered apart from CorpsWarStage: 2 is JustSignedUp here but WarSignUp there, so a value of one
// must not be read as the other.
enum LocalWarState : std::int32_t { NotSignedUp, SignedUp, JustSignedUp, SignUpOver };

struct CorpsWarStateNotify {
  std::int32_t state = 0;  // LocalWarState
};
struct CorpsWarSignUpInfoReq {};
struct CorpsWarSignUpInfoRsp {
  std::int32_t state = 0;
  std::vector<SignUpCorpsRow> signUpCorpsList;
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalList;
  std::int32_t shipIndex = 0;
  KeyInt64 ammoInfo;
  std::int64_t ammoNjd = 0;
};
struct CorpsWarSignUpReq {};
struct CropsWarSignUpRsp {};
struct CorpsWarSignUpCancelReq {};
struct CorpsWarSignUpCancelRsp {};
struct CorpsMemberSignUpInfoReq {};
struct CorpsMemberSignUpInfoRsp {
  std::vector<MemberSignUpRow> memberList;
};

// Read by warTroopIn, generalList becomes the troop's generalUnitList, while tactId stays 0 and
// growth PlacedByHand, since no fields here supply them.
struct CorpsWarSettingReq {
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalList;
  std::int32_t shipIndex = 0;
  KeyInt64 ammoInfo;
};
struct CorpsWarSettingRsp {
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalList;
  std::int32_t shipIndex = 0;
  KeyInt64 ammoInfo;
  std::int64_t ammoNjd = 0;
};
// Carries no troop, so asking changes none; the answer has the same fields as CorpsWarSettingRsp.
struct CorpsWarSettingInfoReq {};
struct CorpsWarSettingInfoRsp {
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalList;
  std::int32_t shipIndex = 0;
  KeyInt64 ammoInfo;
  std::int64_t ammoNjd = 0;
};

struct CorpsWarTechInfoReq {};
struct CorpsWarTechInfoRsp {
  std::vector<std::int32_t> techIdList;
};
struct CorpsWarTechLearningReq {
  std::int32_t id = 0;
};
struct CorpsWarTechLearningRsp {
  std::int32_t id = 0;
};

// Results are pushed to players who have entered, until they leave.
struct CorpsWarEnterReq {};
struct CorpsWarLeaveReq {};
struct CorpsWarBattleResultNotify {
  std::vector<CorpsWarBattlePair> battlePairList;
};
struct corpsReportReq {
  std::int32_t reportType = 0;
  std::int32_t page = 0;
};
struct corpsReportRsp {
  std::int32_t reportType = 0;
  std::int32_t page = 0;
  std::vector<CorpsWarBattlePair> reportList;
};

struct CorpsWarRankReq {};
struct CorpsRankNotify {
  std::vector<CorpsWarRank> rankList;
};
struct CorpsWarMemberRankReq {
  std::int32_t page = 0;
};
struct CorpsWarMemberRankRsp {
  std::int32_t page = 0;
  std::vector<CorpsWarMemberRank> rankList;
};

}  // namespace kite
