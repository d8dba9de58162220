#pragma once
#include <cstdint>
#include <string>

// The base with its buildings and queues.
namespace kite {

struct BuildMod {
  std::int32_t buildId = 0;
  std::int32_t index = 0;  // the same, where a link gives it
};
// The ring of actions around something that was tapped.
struct BuildCircleMod {
  std::int32_t id = 0;
};
struct DismantleMod {
  std::int32_t id = 0;
};
struct QuickBuildMod {
  std::int32_t index = 1;  // tab
};
struct BuildTuPoSuccessMod {
  std::int32_t buildType = 0;
};
struct EvaluateGameMod {};
struct EvaluateGameRewardMod {};

namespace EventName {

struct BUILD_HELPED {  // the corps was asked to help
  std::int32_t buildId;
};
struct BUILD_CONTROL_LEVEL_UP {
  std::int32_t level;
};
struct OPEN_BUILD_CIRCLE {
  bool isOpen;
  std::int32_t buildId;
};

struct FRD_CAN_ACTIVE {  // the next level of prosperity
  bool can;
};
// For guides: the player sets out on the breakthrough of a building, of research.
struct COMMANDER_TUPO_GUIDE_3 {};
struct COMMANDER_TUPO_GUIDE_5 {};

// Question: the officer who has all the merit for his breakthrough.
struct OFFICER_TUPO_CHECK {
  std::int32_t id = 0;
};
// Question: whether a sale makes speed-ups cheaper, told as a text behind the price.
struct SPEED_UP_SALE {
  int index;
  std::int64_t gold;
  std::string text = {};
};

}  // namespace EventName
}  // namespace kite
