/*
 * Describes activities that follow a merge: repeated recharging, packs, welfare notes, a race and
 * a contest. Much of it is plain data; the functions make goals from the table and the state.
 * nextClaim yields a single goal that moves on with the claims, and tasksOfDay picks the race's
 * tasks by the day in parameter 3. The race and the contest share the ranking that topTenBy lays
 * out.
 */
#include "kite/rule/activity/shop/stepped_packs.h"
#include "kite/rule/activity/special/ids.h"
#include "kite/rule/activity/task/goals.h"

// What runs after servers have merged. The days of the first week stand in sign_in/days.cpp.
namespace kite::activity {
namespace {

using namespace GameDef;

constexpr int topTen = 10;

// Every full `valua` of recharged gold earns one claim, up to `times`. The parameters alone tell
// whether the next one is due.
std::vector<Goal> nextClaim(const ActivityState& state) {
  // At least 1, as clamp needs an upper bound that is not below the lower one.
  const auto last = std::max<std::int64_t>(state.cell("times").number(), 1);
  // Parameter 2 holds the claims made. With `valua` 500 and two claims, the goal is number 3 and
  // needs 1500; after the last claim it stays at `last`.
  const auto number = std::clamp<std::int64_t>(state.param(2) + 1, 1, last);
  return {{.key = std::int32_t(number),
           .need = state.cell("valua").number() * number,
           .reward = state.cell("reward").items(),
           .title = "activity_1531",
           .go = toRecharge(),
           .claimIndex = 1,
           .number = int(number)}};
}

// Parameter 2 appears three times, as claimedIn, in `params` and inside nextClaim, and has to stay
// the same in all of them.
const ActivityRow repeatedRecharge({
    .id = YYHD_ACT_12123_ID,
    .period = Period::Whole,
    .parts = {OwnPart{"activity_tab_goals", "poster"},
              Goals{.counts = during(Deed::Recharged),
                    .counterIn = 1,
                    .claimedIn = 2,
                    .read = nextClaim,
                    .heading = "activity_1532"},
              OwnPart{"activity_tab_goals", "claims"},
              TextLine{"activity_tab_goals", "activity_1533"},
              OwnPart{"activity_tab_goals", "rules"}, Link{.way = toRecharge()}},
    .params = {{2, own("claims")}},
});

const ActivityRow packs({
    .id = YYHD_ACT_12124_ID,
    .period = Period::Whole,
    .parts = {steppedPacks(
        {.fullPrice = "yuanjia_", .title = "name_", .layout = OfferLayout::Cards})},
});

const ActivityRow welfare({
    .id = YYHD_ACT_12126_ID,
    .period = Period::Whole,
    .parts = {OwnPart{"activity_tab_info", "poster"},
              Notes{.text = "des_",
                    .icon = "lujin_",
                    .ways = {{.screen = "ChapterMod"},
                             {.screen = "ChapterMod", .index = 2},
                             {.scene = WORLD_SCENE},
                             {.scene = WORLD_SCENE}},
                    .figures = {"fuli_1", "fuli_2", "fuli_3", "fuli_4"}}},
});

// Days 1, 3 and 5 take set 1, day 7 takes set 3, and any other number falls to set 2.
int taskSetOf(std::int64_t day) { return day == 7 ? 3 : day == 1 || day == 3 || day == 5 ? 1 : 2; }

// The race has three sets of tasks, which take turns.
std::vector<Goal> tasksOfDay(const ActivityState& state) {
  const int set = taskSetOf(state.param(3));
  const Cell rewards = state.row().at("reward_", set);
  std::vector<Goal> tasks;
  for (auto taskId : state.row().at("renwu_", set).numbers()) {
    Goal task = taskGoal(std::int32_t(taskId));
    // The key is the place in the set, not the task's id, because the rewards are looked up by
    // place. It is taken before the push, so the first task gets 1.
    task.number = task.key = int(tasks.size()) + 1;
    task.reward = rewards[task.key].items();
    // Overrides the span that taskGoal gave, so that only the deeds of today count.
    task.counts.span = Count::Span::Today;
    tasks.push_back(std::move(task));
  }
  return tasks;
}

// Both rankings claim with key 200 and have their score in parameter 1; a change here reaches the
// race and the contest alike.
Ranks topTenBy(std::string tab, Count counts, std::int64_t pace, std::string hint) {
  return {.tab = std::move(tab),
          .bandsTab = "",
          .counts = std::move(counts),
          .pace = pace,
          .claimKey = 200,
          .scoreIn = 1,
          .hint = std::move(hint),
          .places = topTen};
}

const ActivityRow race({
    .id = YYHD_ACT_12125_ID,
    .period = Period::Phases,
    .parts = {TextLine{"activity_1543", "activity_1544", 1},
              TextLine{"activity_1543", "activity_1545", 2},
              Goals{.tab = "activity_1543",
                    .rule = GoalRule::RowValue,
                    .isDaily = true,
                    .read = tasksOfDay},
              topTenBy("activity_1759", during(Deed::Gained, ITEM_MERGE_POINT), 60,
                       "activity_1146")},
    .params = {{2, own("corpsPoints")}},
});

// Starts from the shared layout and replaces just the words for the score.
Ranks byMerit() {
  Ranks ranks = topTenBy("activity_1551", during(Deed::MeritEarned), 6000, "activity_1163");
  ranks.scoreTitle = "rank_self_4";
  ranks.ownScore = "activity_1555";
  return ranks;
}

// The unnamed namespace keeps this row apart from the one of the same name in contest.cpp.
const ActivityRow contest({
    .id = YYHD_ACT_12127_ID,
    .period = Period::Phases,
    .parts = {TextLine{"activity_1157", "activity_1549"},
              Notes{.tab = "activity_1157",
                    .title = "bonus_",
                    .text = "",
                    .figures = {"fuli_1", "-fuli_2"}},
              Goals{.tab = "activity_1157",
                    .reward = "rwreward_",
                    .task = "renwu_",
                    .counterIn = 1,
                    .heading = "activity_1550"},
              byMerit()},
});

}  // namespace
}  // namespace kite::activity
