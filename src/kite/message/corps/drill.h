#pragma once
#include <string>
#include <vector>

#include "kite/message/records.h"
#include "kite/message/world/map.h"

// The drill, in which a corps attacks a boss on the world map.
namespace kite {

namespace Code {
constexpr std::int32_t DrillLocked = 22475;
constexpr std::int32_t DrillNoAttempts = 22476;
constexpr std::int32_t DrillAlreadySet = 22477;
constexpr std::int32_t DrillCoolingDown = 22478;
constexpr std::int32_t DrillTooSoon = 22479;
constexpr std::int32_t DrillNotSet = 22480;
constexpr std::int32_t DrillNotStarted = 22481;
constexpr std::int32_t DrillOfOthers = 22482;
constexpr std::int32_t DrillMarchUnderWay = 22483;
constexpr std::int32_t DrillJustCalled = 22484;
}  // namespace Code

namespace GameDef {
constexpr std::int32_t ACT_YANXI_ID = 1014;  // runs while a drill is set; `time3` is its start
}  // namespace GameDef

struct CorpsBossInfoReq {};
struct CorpsBossInfoRsp {
  std::vector<KeyInt32> bossInfo;   // levels by boss
  std::int32_t corpsBossTimes = 0;  // attempts left this week
  std::int32_t actBossId = 0;       // 0: no drill is set
  std::int64_t startTime = 0;
  std::int64_t endTime = 0;
  std::int64_t challengeTime = 0;  // no drill can be set before it
  std::int32_t actBossXY = 0;
  std::int32_t hasReward = 0;  // 1: a settlement waits for the player
};

struct CorpsBossStartReq {
  std::int32_t bossId = 0;
  std::int32_t hour = 0;
  std::int32_t min = 0;
  std::int32_t isUtc = 0;  // 0: by the clock of the server
};
struct CorpsBossStartRsp {};

struct CorpsBossAssemblyReq {};
struct CorpsBossAssemblyRsp {};
struct CorpsBossAssemblyNotify {
  std::int32_t bossId = 0;
  std::int64_t startTime = 0;
};

struct YanxiBranch {
  enum Result : std::int32_t { Running, Completed, Failed };
  std::int32_t id = 0;  // in JTYXJieDuanCfg
  std::int32_t value = 0;
  std::int32_t result = 0;
  std::int64_t time = 0;  // seconds left
};

struct CorpsBossActInfoReq {};
struct CorpsBossActInfoRsp {
  std::int32_t bossId = 0;
  std::int32_t level = 0;
  std::int64_t defenderAmount = 0;
  std::int64_t maxAmount = 0;
  std::vector<YanxiBranch> taskArr;
  std::int64_t startTime = 0;
  std::int32_t pos = 0;
};

struct YanxiDefensiveInfoReq {
  std::int32_t pos = 0;
};
struct YanxiDefensiveInfoRsp {
  std::vector<CityDefender> troopList;
  std::int64_t hpCur = 0;
  std::int64_t hpMax = 0;
  std::vector<KeyInt64> buffList;
};

struct CorpsBossNengLiangReq {};
struct CorpsBossNengLiangNotify {
  std::int32_t amount = 0;
};

struct CorpsBossRewardInfoReq {};
struct CorpsBossRewardInfoRsp {
  std::int32_t bossId = 0;
  std::int32_t level = 0;
  std::int32_t lvChanged = 0;
  std::int64_t totalSecs = 0;
  std::int32_t result = 0;  // 1: victory
  std::int64_t endedAt = 0;
};
struct CorpsBossRewardReq {};
struct CorpsBossRewardRsp {};

}  // namespace kite
