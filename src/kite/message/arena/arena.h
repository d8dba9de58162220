#pragma once
#include "kite/core/fields.h"
#include "kite/message/service/report.h"

// The arena's ladder, and the reports that it shares with fair play.
namespace kite {

namespace Code {
constexpr std::int32_t OpponentMoved = 22901;
constexpr std::int32_t NoChallengesLeft = 22902;
constexpr std::int32_t TroopIsResting = 22903;
constexpr std::int32_t NoMoreChallengesSold = 22904;
constexpr std::int32_t NoArenaReward = 22905;
constexpr std::int32_t TooFewArenaPoints = 22906;
constexpr std::int32_t ExchangeLimitReached = 22907;
}  // namespace Code

enum ArenaReadType : std::int32_t { ArenaReport, FairPlayReport };
// Unlike other statuses, 0 means that the reward can be claimed.
enum ArenaRewardStatus : std::int32_t { RankRewardReady, RankRewardClaimed, NoRankReward };

struct ArenaRankEntry {
  std::int64_t roleId = 0;
  std::int32_t rank = 0;
  std::string name;
  std::int32_t lv = 0;
  std::int64_t power = 0;
};

struct ArenaInfoReq {};
struct ArenaInfoRsp {
  std::vector<ArenaRankEntry> arenaRank;  // the player and those who can be challenged
  std::int32_t times = 0;                 // challenges left
  std::int32_t ttlTimes = 0;              // the free ones and those bought today
  std::int32_t streak = 0;
  std::int64_t score = 0;
  std::int32_t lastRank = 0;  // for which the daily reward is paid; 0: none
  Countdown cdTime;
  std::int32_t rankReward = NoRankReward;
};

struct ArenaFormationReq {};
struct ArenaFormationRsp {
  WeaponFormation formationInfo;
  std::int32_t initial = 0;  // 0: the player has not set one, and the server has chosen it
  std::int32_t ammoNjd = 0;  // durability of its ammunition
};
struct ArenaFormationSettingReq {
  WeaponFormation formationInfo;
};
struct ArenaFormationSettingRsp {
  WeaponFormation formationInfo;
  std::int32_t initial = 0;
  std::int32_t ammoNjd = 0;
};

// Answered by ArenaInfoRsp, ArenaReportRsp and FightResV2.
struct ArenaChallengeReq {
  std::int32_t rank = 0;
};

struct ArenaBuyTimesReq {};
struct ArenaBuyTimesRsp {
  std::int32_t totalTimes = 0;
};
struct ArenaCleanCdTimeReq {};
struct ArenaCleanCdTimeRsp {};

struct ArenaRankRewardReq {};
struct ArenaRankRewardRsp {};
struct ArenaRewardStateReq {};
struct ArenaRewardStateRsp {
  std::int32_t state = 0;  // 1: a reward is waiting
};

struct ArenaTheFirstReq {};
struct ArenaTheFirstRsp {
  ArenaRankEntry info;
};

struct ArenaShopListReq {};
struct ArenaShopListRsp {
  std::vector<KeyInt32> shopList;  // purchases by row of JJCDuiHuanCfg
};
struct ArenaExchangeReq {
  std::int32_t itemId = 0;  // the row of JJCDuiHuanCfg, not an item
};
struct ArenaExchangeRsp {
  std::int64_t score = 0;
};

struct ArenaReportBrief {
  std::int64_t id = 0;
  std::int32_t readStatus = 0;
  std::int64_t challengeTime = 0;
  std::string atkerName;  // empty in the player's own list when the player attacked
  std::int64_t defId = 0;
  std::string defName;
  std::int32_t result = 0;  // 1: the attacker won
};

struct ArenaReportReq {};
struct ArenaReportRsp {
  std::vector<ArenaReportBrief> privateReportBriefList, publicReportBriefList;
};

// In the next two requests, id 0 stands for all of the player's reports.
struct ArenaReadReportReq {
  std::int64_t reportId = 0;
  std::int32_t readType = ArenaReport;
};
struct ArenaReadReportRsp {
  std::int32_t readType = ArenaReport;
  std::int64_t id = 0;
  std::vector<ArenaReportDetail> reportDetail;
};
struct ArenaDelReportReq {
  std::int64_t id = 0;
  std::int32_t readType = ArenaReport;
};
struct ArenaDelReportRsp {
  std::int32_t readType = ArenaReport;
  std::int64_t id = 0;
};

// Asks for a report that another player has shared.
struct ArenaShareReportReq {
  std::int64_t roleId = 0;
  std::int64_t reportId = 0;
  std::int32_t readType = ArenaReport;
};
struct ArenaShareReportRsp {
  ArenaReportDetail info;
  std::int32_t readType = ArenaReport;
};

}  // namespace kite
