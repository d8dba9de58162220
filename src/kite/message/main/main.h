#pragma once
#include <vector>

#include "kite/message/records.h"

namespace kite {

// The rewards that wait for the player, with their state: 0 can be claimed.
struct RewardReminderInfoReq {};

struct RewardReminderInfoRsp {
  std::vector<KeyInt32> rewardInfoList;
};

struct RewardReminderDrawReq {
  std::int32_t id = 0;
};

struct RewardReminderDrawRsp {
  std::int32_t id = 0;
};

struct RewardReminderDrawNotify {
  std::int32_t id = 0;
  std::int32_t state = 0;  // 1: it is gone
};

// How much waits in a window, by its number.
struct ModuleRewardsReq {};

struct ModuleRewardsAddNotify {
  std::vector<KeyInt32> infoList;
};

}  // namespace kite
