#pragma once
#include <cstdint>

namespace kite {

// Answered by RewardReminderDrawRsp, like all rewards that wait for the player.
struct CmdCenterRewardReq {
  std::int32_t lv = 0;
};

}  // namespace kite
