/*
 * Describes a draw whose materials are traded in two lists on one tab. Both lists become packs
 * through exchangePack; one reads columns with an entry for each carrier, the other the numbered
 * columns of the activity's row. The key of a pack is what tells the lists apart afterwards, and
 * asksBeforeExchange uses it to find the goods in the table again.
 */
#include "kite/rule/activity/draw/carrier_draw.h"

namespace kite::activity {
namespace {

// The purchases are looked up under the same key that the pack carries, so the keys built below
// must match the detail rows.
Pack exchangePack(const ActivityState& state, std::int32_t key, Cell goods, Cell price,
                  std::int64_t limit) {
  return {.key = key,
          .goods = {{goods[1].id(), goods[2].number()}},
          .price = price.items(),
          .limit = limit,
          .bought = state.value(key)};
}

std::vector<Pack> packsOfCarriers(const ActivityState& state) {
  const Cell goods = state.cell("daoju_dh"), prices = state.cell("duihuan_hm"),
             limits = state.cell("hangmu_num");
  std::vector<Pack> packs;
  for (Cell each : goods.entries()) {
    // The carrier's number also picks its price and its limit: entry 3 gets the key 100 + 3 = 103,
    // `prices[3]` and `limits[3]`.
    const auto number = std::int32_t(each.key());
    packs.push_back(
        exchangePack(state, carrierKeys + number, each, prices[number], limits[number].number()));
    packs.back().number = number;
  }
  return packs;
}

std::vector<Pack> packsOfRows(const ActivityState& state) {
  std::vector<Pack> packs;
  for (Cell goods : state.series("daoju_")) {
    // Taken before the pack is added, so the first goods get 1 and are paired with number 1 of
    // `cailiao_` and `num_`.
    const auto number = std::int32_t(packs.size()) + 1;
    packs.push_back(exchangePack(state, number, goods, state.row().at("cailiao_", number),
                                 state.row().at("num_", number).number()));
    packs.back().number = number;
  }
  return packs;
}

const ActivityRow row({
    .id = carrierDraw,
    .parts = {Draw{.tab = "activity_1282", .freeIn = 2}, TextLine{"activity_1282", "activity_1560"},
              OwnPart{exchangeTab}, carrierExchange(), commonExchange(),
              Goals{.title = "activity_1310",
                    .keyBase = 10,
                    .rule = GoalRule::RowValue,
                    .counts = own("draws"),
                    .layout = GoalLayout::Featured}},
});

}  // namespace

// The key 103 with number 3 reads entry 3 of `daoju_dh`, the key 3 reads number 3 of `daoju_`. The
// comparison is strict, so common keys may go up to 100.
bool asksBeforeExchange(const ActivityState& state, const Pack& pack) {
  const Cell goods = pack.key > carrierKeys ? state.cell("daoju_dh")[pack.number]
                                            : state.row().at("daoju_", pack.number);
  return bool(goods[3]);
}

// Built on the first call and kept, so it is ready when the row above is set up at start-up, and
// callers get the same object each time.
const Offers& carrierExchange() {
  static const Offers offers{.tab = exchangeTab,
                             .question = "activity_1378",
                             .layout = OfferLayout::Hidden,
                             .read = packsOfCarriers,
                             .isExchange = true};
  return offers;
}

const Offers& commonExchange() {
  static const Offers offers{.tab = exchangeTab,
                             .question = "activity_1378",
                             .layout = OfferLayout::Hidden,
                             .read = packsOfRows,
                             .isExchange = true};
  return offers;
}

}  // namespace kite::activity
