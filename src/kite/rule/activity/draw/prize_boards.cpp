/*
 * Registers activities in which a light runs over a board of prizes, each put together from a
 * `Draw` and parts such as goals, ranks or text lines. Two helpers build draws that have most
 * settings in common. The `counters` of a row name the detail parameters that a draw's answer is
 * written to, and the same numbers appear in `freeIn`, `scoreIn` and `counterIn`, so they have to
 * be changed together.
 */
#include "kite/rule/activity/draw/prize_boards.h"

#include "kite/core/sum.h"
#include "kite/rule/activity/descriptor.h"

// Boards on which a light runs to the prize.
namespace kite::activity {

Draw elevenPrizes(const std::string& tab) {
  return {.tab = tab,
          .one = "price_1",
          .ten = "price_2",
          .freeIn = 2,
          .light = Light{.tick = 0.06, .testAfter = 11},
          .ending = Ending::Strip};
}

namespace {

constexpr auto boardTab = "activity_tab_draw", researchTab = "activity_1321";

// The two research activities draw alike. They differ in the columns named by `cells`, "reward_"
// for one and "recopose_" for the other.
Draw research(std::string cells) {
  return {.tab = researchTab,
          .cells = std::move(cells),
          .freeIn = 2,
          .prizesHavePoints = true,
          .light = Light(),
          .ending = Ending::Strip};
}

// A draw's answer puts its param1 into parameter 1, the number that `scoreIn` gives to the ranks.
const ActivityRow shipResearchRow({
    .id = shipResearch,
    .period = Period::Phases,
    .parts = {research("reward_"), TextLine{researchTab, "activity_1561"},
              Ranks{.tab = "rank_title",
                    .bandsTab = "activity_1207",
                    .counts = own("points"),
                    .pace = 40,
                    .scoreIn = 1}},
    .counters = {.param1 = 1, .param2 = 2},
});

// Points and draws are separate counts here: parameter 1 stands for the points, while the goals go
// by the draws.
const ActivityRow researchTargetsRow({
    .id = researchTargets,
    .period = Period::Phases,
    .parts = {research("recopose_"), TextLine{researchTab, "activity_1561"},
              Goals{.title = "activity_1310",
                    .keyBase = 10,
                    .rule = GoalRule::RowValue,
                    .counts = own("draws"),
                    .layout = GoalLayout::Featured}},
    .params = {{1, own("points")}},
    .counters = {.param1 = 1, .param2 = 2},
});

// The ranking has a window of its own.
const ActivityRow ruinsTurntable({
    .id = 12066,
    .period = Period::Phases,
    .parts = {Draw{.tab = boardTab,
                   .freeIn = 2,
                   .pointsEach = 10,
                   .light = Light{.slowFromLap = 6, .testAfter = 12, .skips = false},
                   .ending = Ending::Blink,
                   .oneLabel = "activity_1285",
                   .manyLabel = "activity_1286"},
              OwnPart{boardTab, "ways"}, TextLine{boardTab, "treasureMap_6"},
              Ranks{.tab = {},
                    .bandsTab = {},
                    .counts = own("points"),
                    .pace = 120,
                    .claimKey = 2,
                    .stateKey = 1,
                    .scoreIn = 1}},
    .counters = {.param1 = 1, .param2 = 2},
});

// What each goal of the tank wheel counts.
void readTankGoal(const ActivityState&, Goal& goal) {
  // Static, so that the counts are built on the first call and not for each goal.
  static const Count counts[] = {during(Deed::LoginDay), during(Deed::Gathered),
                                 during(Deed::UnitsRefitted)};
  // Goals count from 1, so goal 1 takes index 0. The subtraction is unsigned: a number of 0 wraps
  // to a huge index, fails the test below and counts draws, as goal 4 and later ones do.
  const auto index = std::size_t(goal.number) - 1;
  goal.counts = index < std::size(counts) ? counts[index] : own("draws");
}

// The counters name a place for param2 only. The points in parameter 3, `tankPointsIn`, are kept
// by the two callbacks instead: a draw adds its `wuZi` and a claim its `subIndex`.
const ActivityRow tankWheelRow({
    .id = tankWheel,
    .parts = {Draw{.tab = "activity_1341",
                   .freeIn = 2,
                   .pointsEach = 2,
                   .light = Light(),
                   .ending = Ending::Strip},
              OwnPart{"activity_1341", "points"},
              Goals{.tab = "activity_1342",
                    .keyBase = 10,
                    .rule = GoalRule::RowValue,
                    .adjust = readTankGoal}},
    .params = {{tankPointsIn, own("points")}},
    .counters = {.param2 = 2},
    .drawn = [](auto& draw, auto& state) { addFitted(state.detail.param3, double(draw.wuZi)); },
    .claimed =
        [](auto& claim, auto& state) {
          // With 50 points there, a claim whose `subIndex` is 30 leaves 80.
          addFitted(state.detail.param3, claim.subIndex);
          return false;
        },
    .pointsItem = "jifenID",
});

// The goals read their count from parameter 1, which is where the counters put the param1 of each
// answer.
const ActivityRow grandPrize({
    .id = 12100,
    .period = Period::None,
    .parts = {elevenPrizes(boardTab), Goals{.tab = boardTab,
                                            .title = "activity_1310",
                                            .rule = GoalRule::AnyRow,
                                            .counts = own("draws"),
                                            .counterIn = 1}},
    .counters = {.param1 = 1, .param2 = 2},
});

// Has the price columns of `elevenPrizes`, but the default light and a column of highlights, so
// its draw is written out here.
const ActivityRow spinTasks({
    .id = 12133,
    .parts = {Draw{.tab = "activity_1677",
                   .one = "price_1",
                   .ten = "price_2",
                   .freeIn = 2,
                   .highlights = "speShow",
                   .light = Light(),
                   .ending = Ending::Strip},
              TextLine{"activity_1677", "activity_1558"},
              Goals{.title = "activity_1310", .counts = own("draws"), .counterIn = 1}},
    .counters = {.param1 = 1, .param2 = 2},
});

}  // namespace
}  // namespace kite::activity
