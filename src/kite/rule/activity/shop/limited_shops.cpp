/*
 * Registers two shops that list their packs in the order of a column, and a page without packs.
 * rowsInOrder() does the sorting for both shops, and vipPacks() also takes its keys from the
 * resulting positions.
 */
#include "kite/rule/activity/shop/discount_shop.h"

// Discount shops with gates and orders of their own, and the page for gift codes.
namespace kite::activity {
namespace {

std::vector<Pack> limitedPacks(const ActivityState& state) {
  std::vector<Pack> packs;
  for (Cell row : rowsInOrder(state, "paixu")) {
    Pack& pack = packs.emplace_back(offeredPack(state, row, std::int32_t(row.key())));
    pack.isDaily = row["isreset"].number() == 1;
    if (!pack.isDaily) pack.note = "activity_1277";
  }
  return packs;
}

// Only the rows that the detail carries are on offer.
std::vector<Pack> vipPacks(const ActivityState& state) {
  std::vector<Pack> packs;
  for (std::int32_t number = 0; Cell row : rowsInOrder(state, "order")) {
    // The count goes up for skipped rows too, so a key is the row's place in the full order:
    // without key 2 in the detail, the third row still has key 3.
    const auto* offered = state.find(++number);
    if (!offered) continue;
    Pack& pack = packs.emplace_back(discountPack(state, row, number));
    pack.vip = row["vip_level"].id();
    if (offered->value1 == "0") pack.locked = "activity_1808";
  }
  return packs;
}

const ActivityRow limitedShop({
    .id = 12004,
    .period = Period::Whole,
    .parts = {TextLine{"activity_tab_shop", "activity_1028"},
              Offers{.buying = Buying::Batch, .read = limitedPacks}},
});

const ActivityRow vipShop({
    .id = 12161,
    .parts = {Offers{.buying = Buying::Batch, .layout = OfferLayout::Cards, .read = vipPacks},
              TextLine{"activity_tab_shop", "activity_1793"}},
});

const ActivityRow giftCodes({
    .id = 12029,
    .period = Period::None,
    .ignoresGrade = true,
    .asksDetail = false,
    .parts = {OwnPart{"activity_exchange"}},
});

}  // namespace

std::vector<Cell> rowsInOrder(const ActivityState& state, std::string_view column) {
  auto rows = state.rows();
  // Stable, so that rows with equal values keep the table's order; the keys in vipPacks() depend
  // on it.
  std::ranges::stable_sort(rows, {}, [column](Cell row) { return row[column].number(); });
  return rows;
}

}  // namespace kite::activity
