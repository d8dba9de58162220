#pragma once
#include <cstdint>
#include <string>
#include <vector>
#include "kite/message/records.h"

// What the commander earns to show: achievements, titles, fashion and military rank.
namespace kite {

struct AchievementPandectMod {};  // the stages of achievement points
struct AchievementRewardMod {
  std::int32_t jdId = 1;  // stage
};

// An achievement that a player has shared.
struct AchievementShareMod {
  std::string roleName;
  std::int32_t achieveId = 0;             // family
  std::int32_t dangCiId = 0;              // tier
  std::vector<KeyInt64> dangCiList = {};  // tier, progress
};

struct FashionMod {
  std::int32_t index = 1;  // tab: uniforms, name frames, chat bubbles
};

struct GradeMod {};    // all military ranks
struct ExploitMod {};  // the player's merit, and one rank at a time

namespace EventName {
struct GUIDE_ACHIEVEMENT_1 {};  // the player has looked at the details of an achievement
}  // namespace EventName

}  // namespace kite
