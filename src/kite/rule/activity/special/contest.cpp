/*
 * Describes the contest between servers and works out its scores. The row offers two ladders of
 * goals, the player's on parameter 1 and the server's on parameter 2, then the ranking and a
 * hidden reward for the winners. contestPoints turns counted deeds into points by the table, and
 * pointsToNext reads the gap to the next place from the ranking.
 */
#include "kite/rule/activity/special/contest.h"

#include "kite/core/number.h"
#include "kite/rule/activity/special/ids.h"
#include "kite/rule/bag/item.h"

namespace kite::activity {
namespace {

using namespace GameDef;

// The separate key bases, 100 and 200, keep the claims of the two ladders apart.
Goals goalsFor(std::string need, std::string reward, std::string heading, int counterIn,
               int keyBase) {
  return {.tab = "activity_1094",
          .need = std::move(need),
          .reward = std::move(reward),
          .title = "activity_1078",
          .keyBase = keyBase,
          .counterIn = counterIn,
          .heading = std::move(heading)};
}

// The best server's players share one more reward.
std::vector<Goal> rewardOfWinners(const ActivityState& state) {
  return {{.key = serverReward,
           .need = 1,
           .reward = state.cell("phreward").items(),
           .counts = own("hasWon")}};
}

// The eight ways follow the order of `measures` in contestPoints, so the third leads to recharging
// in both; change them together.
const ActivityRow contest({
    .id = YYHD_ACT_12154_ID,
    .period = Period::Phases,
    .parts = {OwnPart{contestTasksTab, "rivals"},
              Notes{.tab = contestTasksTab,
                    .title = "maindesc_",
                    .text = "desc_",
                    .ways = {{.scene = WORLD_SCENE},
                             {.screen = "ChapterMod"},
                             toRecharge(),
                             {.screen = "StoreMod"},
                             {.scene = WORLD_SCENE},
                             {.scene = WORLD_SCENE},
                             {.screen = "ArmoryMod"},
                             {.screen = "RepackMod"}}},
              goalsFor("grpoint", "grreward", "activity_1544", 1, 100),
              goalsFor("qfpoint", "qfreward", "activity_1751", 2, 200), OwnPart{contestRankTab},
              Ranks{.tab = "",
                    .bandsTab = "",
                    .counts = own("points"),
                    .pace = 2500,
                    .claimKey = contestRankReward},
              Goals{.rule = GoalRule::RowStatus,
                    .layout = GoalLayout::Hidden,
                    .read = rewardOfWinners}},
    .params = {{1, own("points")}, {2, own("serverPoints")}},
});

}  // namespace

std::int64_t contestPoints(Cell row, int task, const std::function<std::int64_t(Measure)>& count) {
  static const Measure measures[] = {
      measure(Deed::Gathered),      measure(Deed::Spent, ITEM_ENERGY),
      measure(Deed::Recharged),     measure(Deed::Spent, ITEM_GOLD),
      measure(Deed::MonsterBeaten), measure(Deed::MeritEarned),
      measure(Deed::UnitsProduced), measure(Deed::UnitsRefitted)};
  // `task` runs from 1 to contestTasks, which is also the length of `measures`.
  const Measure& what = measures[task - 1];
  const auto units = row.at("renwu_", task).numbers(), points = row.at("rwreward_", task).numbers();
  // For these two deeds the `renwu_` cells name kinds of units, each counted by itself; for the
  // others they say how many deeds earn the points once.
  const bool isByUnit = what.what == Deed::UnitsProduced || what.what == Deed::UnitsRefitted;
  std::int64_t sum = 0;
  for (std::size_t i = 0; i < std::min(units.size(), points.size()); ++i) {
    if (isByUnit) {
      sum += count({what.what, std::int32_t(units[i])}) * points[i];
    } else if (units[i] > 0) {
      // Whole lots only: 250 deeds at 100 a lot and 3 points give 250 / 100 * 3 = 6. The test
      // above also keeps out a division by 0.
      sum += count(what) / units[i] * points[i];
    }
  }
  return sum;
}

std::int64_t pointsToNext(const std::vector<RankData>& ranking, std::int32_t ownRank,
                          std::int64_t ownPoints) {
  // Rank 1 has nobody ahead, and a rank more than one past the end of the list has no known
  // neighbour.
  if (ownRank < 2 || ownRank - 1 > std::ssize(ranking)) return 0;
  // Rank 3 reads entry 1, the second place. With 500 points there against 480 of one's own, 21 are
  // lacking, one more than a tie.
  const RankData& ahead = ranking[std::size_t(ownRank) - 2];
  // A player who is not among the first is listed right behind them.
  return ahead.value3 == 1 ? 0 : fitted<std::int64_t>(double(ahead.value) - double(ownPoints) + 1);
}

}  // namespace kite::activity
