#pragma once
#include "kite/rule/activity/state.h"

// The conscription draw: three reels, whose combinations the server draws.
namespace kite::activity {

constexpr std::int32_t conscription = 12012;

// What three equal or matching symbols give, beside the prize of the draw.
struct CombinationGift {
  int section = 0;                    // in the list of gifts
  std::vector<std::int64_t> symbols;  // items, from the left
  std::vector<ItemCount> reward;
};
std::vector<CombinationGift> combinationGifts(const ActivityState& state);

// A combination is told as three digits: the place of each reel's symbol, from 1.
std::vector<int> placesOn(std::int32_t combination);
std::vector<ItemCount> giftFor(const ActivityState& state, std::int32_t combination);

// All that one draw can bring, with the weight of each.
struct Outcome {
  std::int32_t combination = 0;
  std::vector<ItemCount> reward;
  std::int64_t weight = 0;
};
std::vector<Outcome> outcomes();

}  // namespace kite::activity
