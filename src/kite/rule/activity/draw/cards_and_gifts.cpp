/*
 * Describes two draws as rows of data: a board of nine cards, where turning the rest at once is
 * paid by the cards still covered, and a gift draw that reads its prices from two columns.
 */
#include "kite/rule/activity/draw/cards_and_gifts.h"

#include "kite/rule/activity/descriptor.h"
#include "kite/rule/activity/task/goal_tabs.h"

namespace kite::activity {

// A card counts as covered while the detail has no row with its number. With rows for three cards,
// 9 - 3 = 6 are left. With all nine there the sum is 0, which becomes 9, so a price that is
// multiplied by this never drops to nothing.
std::int64_t coveredCards(const ActivityState& state) {
  std::int64_t covered = 0;
  for (int card = 1; card <= nineCards; ++card) covered += !state.find(card);
  return covered == 0 ? nineCards : covered;
}

namespace {

Goals turnedCards() {
  Goals goals = drawGoals("activity_1804", 100);
  goals.tab = "activity_1800";
  return goals;
}

const ActivityRow cards({
    .id = YYHD_NINE_CARDS,
    .isUtcAbroad = true,
    .parts = {Draw{.tab = "activity_1799",
                   .freeIn = 2,
                   .highlights = "speShow",
                   .ending = Ending::None,
                   .stagesMany = true,
                   .offersAgain = false,
                   .oneLabel = "draw_turn",
                   .manyLabel = "activity_1805",
                   .price =
                       [](const ActivityState& state, int count, int) {
                         // Any count but 1 pays for the covered cards, whatever the count itself
                         // says. At a price of 50 with four cards turned, that is 50 * 5 = 250.
                         return state.cell("price").number() *
                                (count == 1 ? 1 : coveredCards(state));
                       }},
              turnedCards()},
});

const ActivityRow gifts({
    .id = YYHD_GIFT_TRIO,
    .isUtcAbroad = true,
    .parts = {Draw{.tab = "activity_1829",
                   .pool = "creward_1",
                   .one = "price_1",
                   .ten = "price_2",
                   .freeIn = 2,
                   .highlights = "speshow",
                   .ending = Ending::Strip,
                   .oneLabel = "draw_open",
                   .manyLabel = "treasure_buyTenBtn"},
              drawGoals("activity_1830")},
});

}  // namespace
}  // namespace kite::activity
