/*
 * Registers the two card collections and answers what the pages ask about a player's cards. Both
 * boards come from the kaArray column through cardPrizes, which serves the draw as its prizes and
 * cardsOf as the list of card items. The copies of a card are read from the detail rows that
 * cardRow names. isSetDue combines the list with these counts, while the target goals only need
 * the size of what cardsOfTarget returns.
 */
#include "kite/rule/activity/collect/cards.h"

#include "kite/rule/activity/task/goal_tabs.h"

namespace kite::activity {
namespace {

using namespace GameDef;

// Entries of the board are {item, weight}.
std::vector<Prize> cardPrizes(const ActivityState& state, int /*pool*/) {
  std::vector<Prize> prizes;
  // The order of the column is kept, since cardsOf turns the position of an entry into the place
  // of the card.
  for (Cell card : state.cell("kaArray").entries())
    prizes.push_back({{card[1].id(), 1}, card[2].number()});
  return prizes;
}

Draw cardDraw(std::string tab, Light light, std::string label) {
  return {.tab = std::move(tab),
          .many = 0,
          .freeIn = 1,
          .light = light,
          .oneLabel = std::move(label),
          .prizes = cardPrizes};
}

Goals taskTab(std::string tab, std::string heading) {
  Goals goals = taskGoals("Condition", "Reward1", std::move(heading));
  goals.tab = std::move(tab);
  return goals;
}

std::vector<Goal> targets(const ActivityState& state) {
  const auto targetCount = std::int32_t(state.series("target").size());
  std::vector<Goal> goals;
  // Goal 1 is the whole collection and goal n reads target number n - 1, so the keys run one past
  // the number of targets: nine targets give the keys 1 to 10.
  for (std::int32_t key = 1; key <= targetCount + 1; ++key) {
    const bool isWhole = key == 1;
    goals.push_back({.key = key,
                     .need = std::ssize(cardsOfTarget(state, key)),
                     .reward = isWhole ? state.cell("JituRewaed1").items()
                                       : state.row().at("targetReward", key - 1).items(),
                     .title = "activity_205" + std::to_string(key),
                     .counts = own("target" + std::to_string(key)),
                     .number = key});
  }
  return goals;
}

const ActivityRow nineCards({
    .id = YYHD_ACT_12169_ID,
    .parts = {cardDraw("activity_1861", {}, "activity_1878"), OwnPart{"activity_1861", "chances"},
              taskTab("activity_1862", "activity_1882")},
    .drawn =
        [](auto& draw, auto& state) {
          constexpr std::int32_t wholeSet = 1;
          // An answer of type 1 leaves parameter 1 as it is. Any other type stores wuZi there,
          // where moreWaitingOnBoard reads it.
          if (draw.type != wholeSet) state.detail.param1 = draw.wuZi;
        },
});

const ActivityRow museum({
    .id = YYHD_ACT_12193_ID,
    .isUtcAbroad = true,
    .parts = {cardDraw("activity_2044", {.slowFromLap = 2, .testAfter = 1, .zone = 8},
                       "card_draw_exhibit"),
              OwnPart{"activity_2044", "chances"}, taskTab("activity_2045", "activity_2049"),
              Goals{.tab = "activity_2046", .rule = GoalRule::RowStatus, .read = targets}},
    .counters = {.wuZi = 1},
});

}  // namespace

std::vector<std::int32_t> cardsOf(const ActivityState& state) {
  std::vector<std::int32_t> cards;
  for (const Prize& card : cardPrizes(state, 0)) cards.push_back(card.item.id);
  return cards;
}

std::int32_t cardRow(std::int32_t actId, int place) {
  // In 12193 the goals take their status from the rows 1, 2 and so on, so the cards are moved out
  // of their way: place 5 is row 1005 there, but row 5 in the other collection.
  constexpr int behindTheGoals = 1000;
  return actId == YYHD_ACT_12193_ID ? behindTheGoals + place : place;
}

std::int64_t copiesOf(const ActivityState& state, int place) {
  return state.value(cardRow(state.id(), place));
}

bool isSetDue(const ActivityState& state) {
  if (state.id() != YYHD_ACT_12169_ID || !state.hasDetail || state.param(2) == 1) return false;
  const auto count = int(cardsOf(state).size());
  for (int place = 1; place <= count; ++place)
    if (copiesOf(state, place) <= 0) return false;
  // An empty board passes the loop without a missing card and must not count as a full set.
  return count > 0;
}

int moreWaitingOnBoard(const ActivityState& state) {
  // The first draw is counted elsewhere: a parameter of 3 and a due set give 2 + 1 = 3, and a
  // parameter of 0 adds 0, not -1.
  return int(std::max<std::int64_t>(state.param(1) - 1, 0)) + isSetDue(state);
}

std::vector<std::int32_t> cardsOfTarget(const ActivityState& state, std::int32_t goal) {
  if (goal == 1) return cardsOf(state);
  const auto cards = state.row().at("target", goal - 1).numbers();
  return {cards.begin(), cards.end()};
}

}  // namespace kite::activity
