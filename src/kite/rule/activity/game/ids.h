#pragma once
#include <cstdint>

// Activities that are games, and hunts on the world map. The card flip is in rule/activity/ids.h.
namespace kite::GameDef {

enum GameActivityId : std::int32_t {
  YYHD_QQXH_ACT = 12087,      // the monster hunt
  YYHD_ACT_12090_ID = 12090,  // the hunt for the corps boss
  YYHD_ACT_12093_ID = 12093,  // the bandit hunt
  YYHD_ACT_12137_ID = 12137,  // the elimination board
  YYHD_ACT_12141_ID = 12141,  // lantern riddles
  YYHD_ACT_12156_ID = 12156,  // the boat race
};

}  // namespace kite::GameDef
