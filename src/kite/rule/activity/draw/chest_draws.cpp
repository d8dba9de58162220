/*
 * Describes three draws that share one set-up with points for each chest, and a fourth with a
 * package and tasks beside its chests. In the shared one, chestGifts sets the points of a chest
 * against the marks in the activity's row and the number of gifts already claimed. In the fourth,
 * the package is counted in a parameter, while the detail rows say which tasks are on offer and
 * the activity's row holds their rewards.
 */
#include "kite/rule/activity/draw/chest_draws.h"

#include "kite/config/activity/task.h"
#include "kite/rule/activity/descriptor.h"

namespace kite::activity {

ChestTrack chestGifts(const ActivityState& state, int chest) {
  ChestTrack track{.value = state.param(chest)};
  // The detail holds only a count, so gifts are taken to be claimed in order. With marks 10, 30
  // and 60 and a count of 2, the places 0 and 1 are below 2 and claimed, and 60 is still open.
  for (auto mark : state.row().at("mark_", chest).numbers())
    track.marks.push_back({mark, std::ssize(track.marks) < state.value(chest)});
  return track;
}

namespace {

// The parameters 1 to 3 belong to the three pools, and chestGifts reads them by the chest's
// number, so both must stay in step.
Activity pointChests(std::int32_t id, Period period) {
  return {.id = id,
          .period = period,
          .parts = {Draw{.pool = "chests_",
                         .pools = 3,
                         .one = "price_",
                         .freeIn = 4,
                         .pointsEach = 10,
                         .oneLabel = "draw_open",
                         .manyLabel = "treasure_buyTenBtn"},
                    TextLine{"activity_tab_draw", "activity_1444"}},
          .params = {{1, own("points1")}, {2, own("points2")}, {3, own("points3")}},
          .counters = {.byPool = true},
          .drawn = [](auto& draw, auto& state) {
            // This is the parameter that `freeIn` names. A draw of any other number leaves it as
            // it is.
            if (draw.num == 1) state.detail.param4 = 0;  // the free draw is used
          }};
}

const ActivityRow adjutants(pointChests(adjutantChests, Period::Phases));
const ActivityRow medals(pointChests(medalChests, Period::Phases));
const ActivityRow fleet(pointChests(fleetChests, Period::Play));

constexpr auto packageTab = "activity_1628";

// A list of one, as Offers reads a list. The cell `price` holds only an amount, and the currency
// is fixed to gold here.
std::vector<Pack> package(const ActivityState& state) {
  return {{.key = packageKey,
           .title = state.cell("name").text(),
           .goods = state.cell("gift").items(),
           .price = {{GameDef::ITEM_GOLD, state.cell("price").number()}},
           .limit = state.cell("giftnum").number(),
           .bought = state.param(packagesBoughtIn),
           .note = state.cell("desc").text()}};
}

// The rows of the tasks name them in `value1`.
std::vector<Goal> packageTasks(const ActivityState& state) {
  // These two columns run side by side: the place of a task in `renwu` picks its reward in
  // `rwreward`. With the tasks 7, 9 and 12, task 9 has place 1 and gets the second reward.
  const auto ids = state.cell("renwu").numbers();
  const auto rewards = state.cell("rwreward").entries();
  std::vector<Goal> tasks;
  for (int number = 1; number <= state.cell("times").number(); ++number) {
    const auto* row = state.find(packageTaskBase + number);
    // A number without a detail row looks up task 0, and one whose task is not found is left out.
    // Keys follow the number and not the length of the list, so number 3 keeps the key 13 even
    // when number 2 is missing.
    const auto* task = config<Act_RenWuCfg>().find(row ? std::atoi(row->value1.c_str()) : 0);
    if (!task) continue;
    // A task that is not in `renwu` gets the place after the last one, which gives it no reward
    // while both columns are equally long.
    const auto place = std::size_t(std::ranges::find(ids, task->id) - ids.begin());
    tasks.push_back(
        {.key = packageTaskBase + number,
         .need = task->target(),
         .reward = place < rewards.size() ? rewards[place].items() : std::vector<ItemCount>(),
         .title = task->renwudesc,
         .go = wayOf(*task),
         .number = number});
  }
  return tasks;
}

// The last goals count the gold spent during the activity, not the draws.
const ActivityRow grand({
    .id = grandChests,
    .parts = {Draw{.tab = "activity_1627",
                   .pool = "chests_",
                   .pools = 3,
                   .one = "price_",
                   .vouchers = "quan_",
                   .oneLabel = "draw_open",
                   .manyLabel = "treasure_buyTenBtn"},
              TextLine{"activity_1627", "activity_1444"}, OwnPart{packageTab, "package"},
              Offers{.tab = packageTab, .question = "activity_1095", .read = package},
              OwnPart{packageTab, "refresh"},
              Goals{.tab = packageTab, .rule = GoalRule::RowStatus, .read = packageTasks},
              Goals{.tab = "activity_1629",
                    .title = "activity_raffle_goal",
                    .rule = GoalRule::RowValue,
                    .counts = during(Deed::Spent, GameDef::ITEM_GOLD)}},
});

}  // namespace
}  // namespace kite::activity
