/*
 * Prices table rows for the player's next purchase and lines them up by rank. packsByRank() gets
 * its packs from offeredPack(), which locks what discountPack() built if the detail lacks the key.
 * The purchase count in the state picks the discount, so packs have to be built again after a
 * purchase.
 */
#include "kite/rule/activity/shop/discount_shop.h"

#include "kite/rule/rates.h"

namespace kite::activity {
namespace {

std::vector<Pack> packsByRank(const ActivityState& state) {
  std::map<std::int64_t, Pack> slots;
  for (Cell row : state.rows()) {
    if (row["daditem"].number() == 1) continue;
    Pack pack = offeredPack(state, row, std::int32_t(row.key()));
    const auto next = row["sonitem"].id();
    // The follow-up also takes over once the detail carries it, even if the first row isn't sold
    // out.
    if (const Cell followUp = state.table()[next];
        followUp && (pack.isSoldOut() || state.find(next)))
      pack = offeredPack(state, followUp, next);
    // Of two rows with the same rank, the later one stays.
    slots[row["rank"].number()] = std::move(pack);
  }
  std::vector<Pack> packs;
  for (auto& [rank, pack] : slots) packs.push_back(std::move(pack));
  return packs;
}

const ActivityRow limitedShop({.id = 12153, .isUtcAbroad = true, .parts = {discountShop()}});
const ActivityRow conversionShop({.id = 12210, .parts = {discountShop()}});

}  // namespace

Pack discountPack(const ActivityState& state, Cell row, std::int32_t key) {
  const auto bought = state.value(key), fullPrice = row["price"].number();
  // The discount is that of the next purchase: with 2 bought, step 3. A full price of 250 at 75
  // percent gives 187.5, which is rounded up to 188.
  const auto percent = row["saleoff"].step(bought + 1).number();
  return {.key = key,
          .goods = row["purchase"].items(),
          .price = {{GameDef::ITEM_GOLD, divided(fullPrice * percent, 100, Round::Up)}},
          .fullPrice = fullPrice,
          .percent = percent,
          .limit = row["purnum"].number(),
          .bought = bought,
          .isSteady = row["saleoff"].size() <= 1,
          .isHot = row["ishot"].number() == 1,
          .note = row["reset"] && row["reset"].number() == 0 ? "activity_1277" : "",
          .subIndex = 1,
          .isDaily = row["reset"].number() == 1};
}

Pack offeredPack(const ActivityState& state, Cell row, std::int32_t key) {
  Pack pack = discountPack(state, row, key);
  if (!state.find(key)) pack.locked = "activity_1808";
  return pack;
}

Offers discountShop() {
  return {.buying = Buying::Batch, .layout = OfferLayout::Cards, .read = packsByRank};
}

}  // namespace kite::activity
