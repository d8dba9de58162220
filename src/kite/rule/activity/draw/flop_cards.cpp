/*
 * Describes two draws on the same board of cards: one adds a ranking by ship refits and a link to
 * the refit screen, the other adds goals for the number of draws.
 */
#include "kite/rule/activity/draw/flop_cards.h"

#include "kite/rule/activity/descriptor.h"

namespace kite::activity {
namespace {

constexpr auto cardsTab = "activity_1322";

// Both activities take their board from here, so a change reaches both. The highlights name their
// table in full, which means that supplyCards reads them from the table numbered 12077 too.
Draw cards() {
  return {.tab = cardsTab,
          .freeIn = 2,
          .highlights = "Act_12077Cfg:speShow",
          .ending = Ending::None,
          .stagesMany = true,
          .offersAgain = false,
          .oneLabel = "draw_turn",
          .manyLabel = "draw_turn_ten"};
}

// The score comes from refits made during the activity, not from cards turned. The link names the
// same tab as the ranks to appear with them.
const ActivityRow refit({
    .id = refitCards,
    .period = Period::Phases,
    .parts = {cards(), TextLine{cardsTab, "activity_1562"},
              Ranks{.tab = "rank_title",
                    .bandsTab = "activity_1207",
                    .counts = during(Deed::ShipRefitted),
                    .pace = 4,
                    .claimKey = 50,
                    .scoreIn = 1,
                    .scoreTitle = "activity_1333",
                    .ownScore = "activity_1332",
                    .hint = "activity_1334"},
              Link{"rank_title",
                   {.screen = "ShipMod", .label = "activity_1373", .values = {{"param1", 4}}}}},
});

// A `keyBase` of 100 keeps the goals clear of the detail rows 1 to 20, which belong to the cards.
const ActivityRow supply({
    .id = supplyCards,
    .period = Period::Phases,
    .parts = {cards(), TextLine{cardsTab, "activity_1562"},
              Goals{.title = "activity_turn_cards",
                    .keyBase = 100,
                    .rule = GoalRule::RowValue,
                    .counts = own("draws"),
                    .layout = GoalLayout::Featured}},
});

}  // namespace
}  // namespace kite::activity
