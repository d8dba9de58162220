#pragma once
#include <cstdint>
#include <functional>

#include "kite/config/commander/breakthrough.h"
#include "kite/message/role/role.h"
#include "kite/rule/deed.h"

// Chains of tasks beyond the highest level.
namespace kite {

// All are read from the state.
namespace Deed {
constexpr DeedName TalentPoints = "TalentPoints";  // that are spent
constexpr DeedName TechLevels = "TechLevels";      // of all technologies together
constexpr DeedName PartLevels = "PartLevels";      // of all weapon parts that units wear
}  // namespace Deed

enum class Chain : std::int32_t { Commander = 1, Buildings, Officers, Talents, Research, Parts };
constexpr std::int32_t chains = 6;

// The highest level, with all the experience that it holds.
bool isAtTheTop(const Role& role);
// How many of so many items are of use. Only those with experience can be too many: the highest
// level keeps no more than it holds.
std::int64_t usefulCount(const Role& role, std::int32_t itemId, std::int64_t count);
bool isChainOpen(Chain chain, const Role& role);              // it may begin
const std::vector<const TupoTaskCfg*>& tasksOf(Chain chain);  // in their order
const TupoTaskCfg* firstTask(Chain chain);
const Act_RenWuCfg* deedOf(std::int32_t taskId);

// Future technology, by what the player has researched of each.
enum class FutureKind : std::int32_t { Military = 1, Materials, Development };
using TechLevel = std::function<std::int64_t(std::int32_t tech)>;
const std::vector<const FutureTecShowCfg*>& futureTechs(FutureKind kind);
std::vector<const FutureTecShowCfg*> futureTechs(FutureKind kind, std::int32_t layer);
const std::vector<const FutureTecLevelCfg*>& futureTechLevels(std::int32_t tech);  // rising
bool isFutureTechOpen(std::int32_t tech, const TechLevel& levelOf);  // all before it is there
// In 1/10000: what a technology does for the production of its units, and how much more a unit
// carries.
enum class TechEffect : std::int32_t { Load = 60, Speed = 282, Cost = 285 };
std::int64_t techRate(std::int32_t tech, TechEffect effect, const TechLevel& levelOf);
std::int64_t loadRateOf(std::int32_t unit, const TechLevel& levelOf);

}  // namespace kite
