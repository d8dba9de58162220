/*
 * Turns fragments into products and breaks entries up into items, for one position or for a batch
 * filtered by quality. The callers supply the recipes and yields as functions. Both ways collect
 * the results over the loop and hand them out together at the end.
 */
#include "server/armory/fragments.h"

#include "kite/message/armory/weapon_part.h"
#include "kite/message/bag/bag.h"
#include "kite/rule/armory/weapon_part.h"
#include "kite/rule/item_sum.h"
#include "server/answer.h"
#include "server/rows.h"

namespace server {

std::vector<ItemCount> compose(Player& p, const Bag::Places& places, const ComposeChoice& choice,
                               const std::function<FragmentRecipe(std::int32_t)>& recipeOf) {
  constexpr std::int64_t mostAtOnce = 999;  // each product is an entry of its own
  std::vector<ItemCount> made;
  std::int64_t room = mostAtOnce;
  const bool isBatch = !choice.qualities.empty();
  for (const auto& entry : listOf(places)) {
    const auto [product, fragments] = recipeOf(entry.itemId);
    const bool isChosen = isBatch
                              ? std::ranges::count(choice.qualities, itemQuality(entry.itemId)) > 0
                              : entry.pos == choice.pos;
    if (fragments <= 0 || !isChosen) continue;
    // In a batch, 25 fragments at 10 apiece make 2 products and leave 5; a single request makes
    // one. The entries share `room`.
    const auto times = std::min(isBatch ? entry.count / fragments : 1, room);
    if (times == 0) continue;
    room -= times;
    // With 10 needed and 7 held, the gap is 3: 7 come from the stack and 3 from the universal
    // item. In a batch it is 0, since at least one full set is there.
    const auto gap = choice.universal != 0 ? std::max<std::int64_t>(fragments - entry.count, 0) : 0;
    take(p, entry.itemId, times * fragments - gap);
    if (gap > 0) take(p, choice.universal, gap);
    addItems(made, {{product, times}});
  }
  if (made.empty()) refuse(Code::NothingToCompose);
  giveAll(p, made);
  return made;
}

std::vector<ItemCount> decompose(Player& p, Bag::Places& places, const DecomposeChoice& choice,
                                 const Yield& yieldOf) {
  std::vector<ItemCount> got;
  const bool isBatch = !choice.positions.empty();
  for (const auto pos : isBatch ? choice.positions : std::vector{choice.pos}) {
    // A batch uses up the entry, so a position named twice is not found the second time.
    ItemData& entry = required(places, pos);
    const auto count = isBatch ? entry.count : choice.count;
    if (count < 1 || count > entry.count) refuse(Code::TooFew);
    const auto yield = yieldOf(entry, count);
    if (yield.empty() ||
        (isBatch && std::ranges::count(choice.qualities, itemQuality(entry.itemId)) == 0))
      refuse(Code::Impossible);
    addItems(got, yield);
    if ((entry.count -= count) == 0) places.erase(pos);
  }
  giveAll(p, got);
  return got;
}

}  // namespace server
