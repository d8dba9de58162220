#pragma once
#include "kite/rule/activity/descriptor.h"

// The card flip: the player starts a hand, turns the cards without a star over again, and ends it
// for the reward of its stars.
namespace kite::activity {

inline constexpr int handCards = 6, reflipsOfHand = 5;
inline constexpr int handKinds = 2;  // the second costs more and finds stars more often

// What one of the two buttons does now.
struct HandStep {
  enum class Act : std::uint8_t { Start, Flip, End } act;
  std::string label;          // text key
  std::int64_t price = 0;     // in gold
  std::int32_t kind = 1;      // of the hand
  std::string question = {};  // text key, filled with `asked`; none: it is done at once
  std::int64_t asked = 0;
  std::string alert = {};  // the name under which the question can be silenced
  bool isOpen = true;
};
std::array<HandStep, 2> handSteps(const ActivityState& state, int stars);

inline bool isHandRunning(const ActivityState& state) { return state.param(1) != 0; }
// What a hand with so many stars pays.
std::vector<ItemCount> handReward(const ActivityState& state, int stars);

}  // namespace kite::activity
