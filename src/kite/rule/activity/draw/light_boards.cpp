/*
 * Describes four draws as rows of data, each with its board, goals and counters together. One
 * borrows its board from elevenPrizes, and the others spell theirs out, with a pool for each cell
 * or one column for the whole pool. Payment differs as well: the double fortune reads its prices
 * from columns, while the season draw works them out in tickets. Where code reads a parameter, as
 * the leftover check does, it depends on what `params` of the same row puts there.
 */
#include "kite/rule/activity/descriptor.h"
#include "kite/rule/activity/draw/ids.h"
#include "kite/rule/activity/draw/prize_boards.h"
#include "kite/rule/activity/rank/races.h"
#include "kite/rule/activity/task/goal_tabs.h"

// Boards on which a light runs to the prize.
namespace kite::activity {
namespace {

// Changes a copy of the shared board, so the highlights set here do not reach the other activities
// that use elevenPrizes.
Draw arsenalPrizes() {
  Draw draw = elevenPrizes("activity_2011");
  draw.highlights = "speReward";
  return draw;
}

const ActivityRow arsenalFestival({.id = 12188,
                                   .parts = {arsenalPrizes(), Goals{.title = "activity_2010",
                                                                    .rule = GoalRule::AnyRow,
                                                                    .counts = own("draws"),
                                                                    .counterIn = 1}},
                                   .counters = {.param1 = 1, .param2 = 2}});

// Each cell has a pool of its own.
const ActivityRow supplyRing({
    .id = YYHD_SUPPLY_RING,
    .parts = {Draw{.tab = "activity_1884",
                   .cells = "reward_",
                   .freeIn = 2,
                   .light = Light{},
                   .ending = Ending::Strip},
              TextLine{"activity_1884", "activity_1888"},
              Goals{.need = "condition",
                    .reward = "reward",
                    .title = "activity_1887",
                    .keyBase = 10,
                    .rule = GoalRule::RowValue,
                    .counts = own("draws")}},
    .params = {{1, own("draws")}},
    .counters = {.param1 = 1, .param2 = 2},
});

// The check for leftovers reads parameter 2, which `params` ties to the luck counter. If one
// number is changed, the other must follow, or the check looks at a different value. Luck of 0
// counts as nothing left.
const ActivityRow doubleFortune({
    .id = YYHD_DOUBLE_FORTUNE,
    .parts = {Draw{.tab = "activity_2094",
                   .pool = "daojureward",
                   .one = "price_1",
                   .ten = "price_2",
                   .freeIn = 1,
                   .highlights = "spereward",
                   .light = Light{.slowFromLap = 6, .testAfter = 1, .zone = 8},
                   .ending = Ending::Strip},
              TextLine{"activity_2094", "activity_2098"},
              TextLine{"activity_2094", "activity_1888"}, drawGoals("activity_2095")},
    .params = {{2, own("luck")}},
    .counters = {.wuZi = 1},
    .leftovers = {"leftover_luck", [](auto& state) { return state.param(2) > 0; }},
});

// The price grows evenly with the count, with no discount for many: at 3 tickets a draw, ten draws
// cost 30.
std::int64_t ticketsFor(const ActivityState& state, int count, int) {
  return state.cell("choujiangCost").number() * count;
}

// ticketsFor gives a bare amount, so `currency` has to say which item it is paid in. The light
// sets only its tick, test and zone; what is not named, such as `slowFromLap`, keeps the default
// of Light, unlike in the double fortune. The goals have a tab of their own and count draws, and
// the ranking comes ready-made from seasonRanks.
const ActivityRow blossomSeason({
    .id = YYHD_SEASON_DRAW,
    .isUtcAbroad = true,
    .parts = {Draw{.tab = "activity_2075",
                   .pool = "rewardAndquanzhong",
                   .currency = 24000009,  // Draw Ticket
                   .light = Light{.tick = 0.06, .testAfter = 1, .zone = 8},
                   .ending = Ending::Strip,
                   .price = ticketsFor},
              TextLine{"activity_2075", "activity_2078", 3},
              TextLine{"activity_2075", "activity_2079"},
              Goals{.tab = "activity_2076",
                    .need = "targetRewardNum",
                    .reward = "targetReward",
                    .title = "activity_2086",
                    .rule = GoalRule::RowStatus,
                    .counts = own("draws"),
                    .counterIn = 2,
                    .heading = "activity_2089",
                    .isClaimedAtOnce = true},
              seasonRanks()},
    .counters = {.param1 = 1, .param2 = 2},
});

}  // namespace
}  // namespace kite::activity
