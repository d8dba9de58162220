/*
 * Registers the greeting cards and turns detail rows and tables into tasks, letters and styles.
 * One detail list holds the rows of all kinds, told apart by the indexes in GreetingRow:
 * dealtTasks looks its rows up by key, the card pack reads its own row, and lettersOf filters a
 * range. unreadLetters builds on lettersOf, while greetingStyles needs no state of the player.
 */
#include "kite/rule/activity/collect/greetings.h"

#include "kite/config/activity/task.h"

namespace kite::activity {
namespace {

using namespace GameDef;

constexpr auto lettersTab = "activity_1494", tasksTab = "activity_1496";

// The server deals the tasks and names them in their rows.
std::vector<Goal> dealtTasks(const ActivityState& state) {
  std::vector<Goal> goals;
  const auto count = std::int32_t(state.cell("times").number());
  for (std::int32_t key = FirstGreetingTask; key < FirstGreetingTask + count; ++key) {
    const auto* row = state.find(key);
    // The row carries the task's id as text in value1. A missing row, or an id that the task table
    // does not have, yields no goal, so fewer goals than `times` may come back.
    const auto* task = row ? config<Act_RenWuCfg>().find(std::atoi(row->value1.c_str())) : nullptr;
    if (!task) continue;
    // The number follows from the key, so key 23 is task 3 even if a task before it was skipped.
    goals.push_back({.key = key,
                     .need = task->target(),
                     .reward = task->reward,
                     .title = task->renwudesc,
                     .go = wayOf(*task),
                     .number = key - FirstGreetingTask + 1,
                     .value = row->value});
  }
  return goals;
}

// Only a claim of index 1000, which is NewGreetingTasks, is followed by a tip; the empty key of
// the others means none.
const ActivityRow greetingCards({
    .id = YYHD_ACT_12121_ID,
    .parts = {Goals{.tab = lettersTab,
                    .title = "activity_1511",
                    .counts = own("blessings"),
                    .counterIn = 1,
                    .layout = GoalLayout::Chests,
                    .heading = "activity_1506"},
              OwnPart{lettersTab, "letters"}, OwnPart{"activity_1495"},
              Offers{.tab = tasksTab,
                     .boughtIn = 3,
                     .read =
                         [](const ActivityState& state) {
                           return std::vector{
                               Pack{.key = CardPack,
                                    .title = state.cell("name").text(),
                                    .goods = state.cell("gift").items(),
                                    .price = {{ITEM_GOLD, state.cell("price").number()}},
                                    .limit = state.cell("giftnum").number(),
                                    .bought = state.value(CardPack),
                                    .number = 1}};
                         }},
              OwnPart{tasksTab, "renew"},
              Goals{.tab = tasksTab, .rule = GoalRule::RowStatus, .read = dealtTasks}},
    .claimTip = [](auto& claim) { return claim.info.index == 1000 ? "act12121_renewed" : ""; },
});

}  // namespace

std::vector<ActDetailRow> lettersOf(const ActivityState& state) {
  std::vector<ActDetailRow> letters;
  for (const auto& row : state.detail.detailList)
    if (row.index >= FirstLetter && row.index <= LastLetter) letters.push_back(row);
  // The index stands for the age of a letter, so 103 comes before 101.
  std::ranges::stable_sort(letters, std::greater(), &ActDetailRow::index);
  return letters;
}

int unreadLetters(const ActivityState& state) {
  const auto letters = lettersOf(state);
  // A letter is unread until its status is ActClaimed: five letters with two claimed give 3.
  return int(std::ssize(letters) - std::ranges::count(letters, ActClaimed, &ActDetailRow::status));
}

std::vector<GreetingStyle> greetingStyles() {
  std::vector<GreetingStyle> styles;
  for (Cell row : activityTable("Act_12121_QianCfg").entries()) {
    // Styles count from 1. A smaller number is raised to 1, since style - 1 is used as an index
    // below.
    const auto style = std::size_t(std::max<std::int64_t>(row["style"].number(), 1));
    // The rows may name styles in any order. If style 3 comes first, three entries are made, and
    // the first two stay empty until rows of theirs follow.
    if (styles.size() < style) styles.resize(style);
    // The first name that is not empty stays; later rows of the style only add their texts.
    if (styles[style - 1].name.empty()) styles[style - 1].name = row["name"].text();
    styles[style - 1].texts.push_back(row["desc"].text());
  }
  return styles;
}

}  // namespace kite::activity
