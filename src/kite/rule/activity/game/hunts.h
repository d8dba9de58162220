#pragma once
#include "kite/rule/activity/state.h"

// Hunts on the world map. Their monsters are rows of HunterCfg, in six strengths that follow each
// other: tables name the weakest, and the hunter's level decides.
namespace kite::activity {

inline constexpr std::int32_t bossFlare = 24700097;  // lures the corps boss
inline constexpr int preyStrengths = 6;

struct PreyKind {
  std::int32_t weakest;
  std::int64_t count;  // near each hunter
};
std::vector<PreyKind> preyKinds(const ActivityState& state);
bool belongsTo(const ActivityState& state, std::int32_t monster);  // to that hunt

std::int32_t preyFor(std::int32_t weakest, std::int64_t level);
inline bool isPrey(std::int32_t monster, std::int32_t weakest) {
  return monster >= weakest && monster < weakest + preyStrengths;
}

// New monsters come at each full hour from the first to the last of these.
struct PreyHours {
  int first = 0, last = 23;
};
PreyHours preyHours(const ActivityState& state);

// What a monster may leave behind, as its hunt's table tells.
std::vector<ItemCount> dropsOf(const ActivityState& state, std::int32_t monster);
std::string preyIcon(const ActivityState& state, std::int32_t monster);

}  // namespace kite::activity
