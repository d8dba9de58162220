#pragma once
#include <cstdint>

#include "kite/config/breakthrough.h"

// Chains of tasks beyond the highest level.
namespace kite {

enum class Chain : std::int32_t { Commander = 1, Buildings, Officers, Talents, Research, Parts };
constexpr std::int32_t chains = 6;

// What a task counts.
enum class Deed : std::int32_t { BuildingLevels = 1, SkillLevels, TalentPoints };

const TupoTaskCfg* firstTask(Chain chain);
const Act_RenWuCfg* deedOf(std::int32_t taskId);

}  // namespace kite
