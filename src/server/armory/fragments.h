#pragma once
#include "server/bag/bag.h"

// Composing things from fragments and taking them apart, for weapon parts and energy cards alike.
namespace server {

struct FragmentRecipe {
  std::int32_t product = 0;
  std::int32_t fragments = 0;  // 0: the item is no fragment that can be composed
};
// Composes one product from the fragments at `pos`, or, with qualities, all that can be made of
// those. Of a huge stock the rest stays for the next time.
struct ComposeChoice {
  std::int32_t pos = 0;
  std::vector<std::int32_t> qualities;
  std::int32_t universal = 0;  // the item that makes up for missing fragments of one product
};
// Returns what was made.
std::vector<kite::ItemCount> compose(
    Player& p, const Bag::Places& places, const ComposeChoice& choice,
    const std::function<FragmentRecipe(std::int32_t itemId)>& recipeOf);

// Decomposes `count` of what lies at `pos`, or everything at `positions`, which must have one of
// the qualities.
struct DecomposeChoice {
  std::int32_t pos = 0, count = 0;
  std::vector<std::int32_t> positions, qualities;
};
using Yield =
    std::function<std::vector<kite::ItemCount>(const kite::ItemData& entry, std::int64_t count)>;
// Returns what the player got. What yields nothing is refused.
std::vector<kite::ItemCount> decompose(Player& p, Bag::Places& places,
                                       const DecomposeChoice& choice, const Yield& yieldOf);

}  // namespace server
