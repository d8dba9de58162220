/*
 * Describes task activities as constant descriptors, each with an id, a period and the parts that
 * make up its pages. Where plain columns are enough, a Goals part names them; otherwise wolfGoals
 * and recommendations build the list from the state, or an `adjust` function completes each goal.
 * Keys within one activity must differ, because goals and rank claims share the same numbers.
 */
#include "kite/rule/activity/ids.h"
#include "kite/rule/activity/task/goals.h"

// Task activities with a stage or a page of their own.
namespace kite::activity {
namespace {

using namespace GameDef;

constexpr auto goalsTab = "activity_tab_goals";

// Two hidden lists share this activity: the tasks with the keys 1 to 9, and the lines, whose
// keyBase of 9 puts them behind the tasks.
const ActivityRow taskBoard({
    .id = YYHD_TASK_BOARD,
    .period = Period::Whole,
    .parts = {OwnPart{goalsTab, "board"}, TextLine{goalsTab, "activity_1670"},
              Goals{.reward = "rwreward_",
                    .task = "renwu_",
                    .rule = GoalRule::RowStatus,
                    .layout = GoalLayout::Hidden},
              Goals{.need = "",
                    .reward = "mbreward_",
                    .keyBase = boardTasks,
                    .rule = GoalRule::RowStatus,
                    .layout = GoalLayout::Hidden,
                    .adjust =
                        [](auto&, Goal& line) {
                          line.need = boardSide;
                          line.counts = own(std::to_string(line.number));
                        }}},
});

// The bands come from a second table, named before the colon. The claimKey 12 follows the ten task
// rows and boatLevelRow, which is 11, and must stay clear of them.
const ActivityRow dragonBoat({
    .id = YYHD_DRAGON_BOAT,
    .period = Period::Phases,
    .parts = {OwnPart{"activity_1217"}, Ranks{.band = "Act_12050_RankCfg:rank_",
                                              .reward = "Act_12050_RankCfg:rankreward_",
                                              .counts = own("points"),
                                              .isOfCorps = true,
                                              .pace = 60,
                                              .claimKey = 12,
                                              .ownRank = "rank_my_team"}},
    .params = {{1, own("points")}},
});

std::vector<Goal> wolfGoals(const ActivityState& state) {
  const std::tuple<std::string, const char*, Count> kinds[] = {
      {"pt", "activity_1275", during(Deed::MonsterBeaten)},
      {"xy", "activity_1274", own("leaders")},
      {"jf", "activity_1276", own("points")}};
  std::vector<Goal> goals;
  for (const auto& [prefix, title, counts] : kinds) {
    // The key is the place in `kinds`, from 1 to 3, and stepGoal also uses it to find the row with
    // the present step. Reordering the kinds would therefore tie a goal to another goal's row. The
    // first kind reads the columns ptrequire and ptreward.
    Goal goal = stepGoal(state, int(goals.size()) + 1, prefix + "require", prefix + "reward");
    goal.title = title;
    goal.counts = counts;
    goal.go = {.scene = WORLD_SCENE};
    goals.push_back(std::move(goal));
  }
  return goals;
}

// The claimKey 11 keeps the ranking apart from the goal keys 1 to 3. The ranking counts the same
// deed as the first goal.
const ActivityRow snowWolf({
    .id = YYHD_SNOW_WOLF,
    .period = Period::Phases,
    .isUtcAbroad = true,
    .parts = {OwnPart{"activity_1269", "stage"},
              Goals{.tab = "activity_1269",
                    .rule = GoalRule::RowStatus,
                    .read = wolfGoals,
                    .heading = "activity_1097"},
              Ranks{
                  .counts = during(Deed::MonsterBeaten), .pace = 8, .claimKey = 11, .scoreIn = 1}},
});

const ActivityRow pointTracks({
    .id = YYHD_POINT_TRACKS,
    .isUtcAbroad = true,
    .parts = {OwnPart{goalsTab, "tracks"}},
});

// `claimedIn` and the entry in `params` both mean parameter 2, so they have to change together.
const ActivityRow activeness({
    .id = YYHD_BACK_ACTIVENESS,
    .period = Period::Countdown,
    .parts = {Goals{.need = "huoyue_",
                    .reward = "award_",
                    .title = "activity_1535",
                    .counts = own("points"),
                    .counterIn = 1,
                    .claimedIn = 2,
                    .layout = GoalLayout::Chests,
                    .heading = "activity_1536"},
              OwnPart{goalsTab, "tasks"}},
    .params = {{2, own("claimed")}},
});

std::vector<Goal> recommendations(const ActivityState& state) {
  std::vector<Goal> goals;
  // `kind` is a std::string because + can't join two plain literals. The order fixes the keys:
  // city is 1, jungong 2 and caiji 3, and all three compare their need with the level.
  for (std::string kind : {"city", "jungong", "caiji"}) {
    goals.push_back({.key = int(goals.size()) + 1,
                     .need = state.cell(kind + "Level").number(),
                     .reward = state.cell(kind + "Reward").items(),
                     .counts = inAll(Deed::Level)});
  }
  return goals;
}

const ActivityRow recommendedPlay({
    .id = YYHD_RECOMMEND_PLAY,
    .period = Period::None,
    .screen = "RecommendPlayMod",
    .parts = {Goals{
        .rule = GoalRule::RowStatus, .layout = GoalLayout::Hidden, .read = recommendations}},
});

// The table is named here because it does not follow the pattern Act_<id>Cfg; problemsOfTable
// finds the activity by this name.
const ActivityRow weaponTreasure({
    .id = ACTIVITY_TRES_ID,
    .period = Period::None,
    .table = "TanBaoputongCfg",
    .screen = "WeaponTreasureMod",
    .parts = {OwnPart{"activity_1129"}, OwnPart{"activity_1130"}},
});

}  // namespace
}  // namespace kite::activity
