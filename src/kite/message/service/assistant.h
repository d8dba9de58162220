#pragma once
#include <cstdint>
#include <vector>

namespace kite {

// Development points, which grow through the day while builders, factories and troops are busy.
struct ActivityInfoReq {};

struct ActivityInfoRsp {
  double pace = 0;  // points a minute
  double progress = 0;
  std::int32_t rewardProgress = 0;  // the last milestone that was claimed
};

struct ActivityPaceNotify {
  double pace = 0;
  double progress = 0;
};

struct ActivityRewardReq {
  std::int32_t value = 0;
};

struct ActivityRewardRsp {
  std::int32_t value = 0;
};

// Has the assistant do these chores (xmsMainCfg).
struct OneKeyAutoDoReq {
  std::vector<std::int32_t> idList;
};

struct OneKeyAutoDoRsp {};

// Where the player's power could still grow.
struct PowerPromoteEntry {
  std::int32_t id = 0;  // ZDLpromoteCfg
  std::int64_t curValue = 0;
};

struct PowerPromoteReq {};

struct PowerPromoteRsp {
  std::vector<PowerPromoteEntry> infoList;
  std::int32_t powerRank = 0;
};

}  // namespace kite
