#pragma once
#include "kite/message/activity/activity.h"
#include "kite/message/records.h"

// Messages that single activities have to themselves.
namespace kite {

// The slot machine of the sign-in.

struct ActDayLoginLoteryReq {};

struct ActDayLoginLoteryRsp {
  std::int32_t index1 = 0;  // where each reel stops, from 1
  std::int32_t index2 = 0;
  std::int32_t index3 = 0;
};

// The weapon treasure hunt.

struct ActTresWeaponDrawReq {
  std::int32_t drawType = 0;  // 0: a free draw
  std::int32_t index = 0;     // 1 the normal hunt, 2 the advanced one
};

struct ActTresWeaponDrawRsp {
  std::int32_t drawType = 0;
  std::int32_t index = 0;
  std::int32_t freeTimes = 0;
  std::vector<ActItem> itemList;
};

struct ActTresWeaponStatusReq {};

struct ActTresWeaponStatusRsp {
  std::int32_t status = 0;  // 2: the hunt may level up
};

// The growth fund and red envelopes.

struct ActPmtpBuyReq {};

struct ActPmtpBuyRsp {};

struct ActRedEnvelopeReq {
  std::int32_t id = 0;
  std::int32_t index = 0;
};

// Rankings of corps levels and of servers.

struct ActCorpLvRankReq {};

struct ActCorpLvRankRsp {
  std::vector<RankData> rankList;  // `value` is the number of members
};

struct ActServerScore {
  std::int64_t key = 0;  // the score
  std::string value;     // the name of the server
};

struct ActTopRankFormSyncReq {
  std::int32_t type = 0;
};

struct ActTopRankFormSyncRsp {
  std::vector<ActServerScore> scoreList;
  std::string srvName;
  std::vector<RankData> rankList;
};

// Blessings that corps members share.

struct ActBlessReward {
  std::int32_t index = 0;
  std::vector<ActItem> items;
  std::string name;
  std::int64_t time = 0;  // when it expires, in server seconds
};

struct ActBlessRewardInfoReq {
  std::int32_t num = 0;
};

struct ActBlessRewardInfoRsp {
  std::vector<ActBlessReward> rewardList;
};

struct ActBlessRewardDrawReq {
  std::vector<std::int32_t> indexList;
};

struct ActBlessRewardDrawRsp {};

// The exchange shops of the time ship and the carrier action.

struct ActTimeShipPurchaseReq {
  std::int32_t shipIndex = 0;
  std::int32_t buyType = 0;
  std::int32_t id = 0;
};

struct ActTimeShipPurchaseRsp {};

struct ActTimeShipShopInfoReq {
  std::int32_t id = 0;
};

struct ActTimeShipShopInfoRsp {
  std::int32_t id = 0;
  // How often each row was bought, and how much there is of each material, by its item id.
  std::vector<KeyInt64> infoList;
};

struct ActTimeShipShopBuyReq {
  std::int32_t index = 0;
  std::int32_t id = 0;
};

struct ActTimeShipShopBuyRsp {
  std::int32_t id = 0;
  std::int32_t index = 0;
  std::int64_t num = 0;   // times bought now
  std::int64_t wuZi = 0;  // points left
};

// The gift of a festival day.

struct ActFestivalReq {};

struct ActFestivalRsp {
  std::int32_t id = 0;      // 0: today is no festival
  std::int32_t status = 0;  // 1: claimed
};

struct ActFestivalNotify {
  std::int32_t type = 0;
};

struct ActFestivalGetReq {
  std::int32_t id = 0;
};

struct ActFestivalGetRsp {
  std::int32_t id = 0;
  std::int32_t status = 0;
};

// Hunts on the world map.

struct ActMonster {
  std::int32_t id = 0;
  std::int32_t pos = 0;
  std::int32_t status = 0;  // 2: killed
};

struct ActMonsterListNotify {
  std::int32_t type = 0;  // the number of monsters
  std::vector<ActMonster> monterList;
};

struct ActMonsterGetRewardReq {
  std::int32_t pos = 0;
};

struct ActMonsterLeaveListen {};

struct ActMonsterTimesReq {};

struct ActMonsterTimesRsp {
  std::int32_t times = 0;
};

// Cards and gifts for other players.

struct ActSendCardsReq {
  std::int64_t roleId = 0;
  std::string content;
  std::int32_t cardId = 0;
  std::int32_t id = 0;
};

struct ActSendCardsRsp {
  std::int32_t id = 0;
  std::int32_t result = 0;  // 0: sent
};

// Merged servers.

struct MergeProtectStateReq {};

struct MergeProtectStateNotify {
  std::int32_t state = 0;  // 1: repairs have the prices of a merged server
};

// The boat race.

namespace Code {
constexpr std::int32_t RaceSignUpRefused = 24900;
constexpr std::int32_t RaceSkillUseless = 24901;
}  // namespace Code

struct ActBeachBoat {
  std::int32_t raceId = 0;  // its lane, from 1
  std::int64_t roleId = 0;
  std::string roleName;
  std::int32_t headId = 0;
  double curSpeed = 0;      // map pixels a second
  double curSpeedTime = 0;  // when the speed and the distance were measured
  double distance = 0;
  std::vector<std::int32_t> skillIdList;
};

struct ActBeachInfoNotify {
  std::int32_t status = 0;  // the phase
  std::int32_t round = 0;
  std::int64_t tipsParam = 0;  // the end of the countdown
  std::int32_t number = 0;     // of those who signed up
  std::vector<ActBeachBoat> raceList;
  std::int32_t annId = 0;
  std::string contentInfo;  // the arguments of the announcement, separated by "#"
};

struct ActBeachSceneReq {
  std::int32_t scene = 0;  // 1: the player watches
};

struct ActBeachApplyReq {
  std::int32_t shipId = 0;
  std::int32_t shipIndex = 0;
};

struct ActBeachApplyRsp {
  std::int32_t result = 0;  // 1: signed up
};

struct ActBeachCooldown {
  std::int32_t skillId = 0;
  std::int64_t nextTime = 0;
};

struct ActBeachUseSkillReq {
  std::int32_t skillId = 0;  // 0 only asks for the cooldowns
};

struct ActBeachUseSkillRsp {
  std::int32_t skillId = 0;
  std::int32_t raceId = 0;
  std::vector<ActBeachCooldown> skillList;
};

}  // namespace kite
