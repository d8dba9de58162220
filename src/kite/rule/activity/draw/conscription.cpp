/*
 * Describes the draw with three reels and reads its two tables. The outcomes flatten the prize
 * table into weighted results, from which the prizes on show are taken. The gifts come from the
 * activity's own rows, where giftFor looks for the extra reward of a combination, after turning
 * its digits into places and the places into symbols.
 */
#include "kite/rule/activity/draw/conscription.h"

#include "kite/rule/activity/descriptor.h"

namespace kite::activity {
namespace {

// Any count but 1 takes the price from `tencost` as it stands, without multiplying. The first
// parameter chooses the grade.
std::int64_t price(const ActivityState& state, int count, int) {
  const auto& prices = count == 1 ? state.common().onecost : state.common().tencost;
  return ofGrade(prices, std::int32_t(state.param(1)));
}

// Only the first item of each reward is listed, and outcomes without a reward are dropped, so
// these weights can add up to less than those of all outcomes.
std::vector<Prize> prizes(const ActivityState&, int) {
  std::vector<Prize> all;
  for (const auto& [combination, reward, weight] : outcomes())
    if (!reward.empty()) all.push_back({reward.front(), weight});
  return all;
}

const ActivityRow draw({
    .id = conscription,
    .table = "Act_12012_QianCfg",
    .parts = {Draw{.tab = "activity_1164",
                   .freeIn = 2,
                   .ending = Ending::Strip,
                   .stagesMany = true,
                   .oneLabel = "draw_spin",
                   .manyLabel = "draw_spin_ten",
                   .price = price,
                   .prizes = prizes},
              TextLine{"activity_1164", "activity_1008"}, OwnPart{"activity_1048", "gifts"},
              Goals{.title = "quest",
                    .keyBase = 10,
                    .rule = GoalRule::RowValue,
                    .counts = own("draws"),
                    .layout = GoalLayout::Featured}},
    .counters = {.param2 = 2},
});

}  // namespace

std::vector<CombinationGift> combinationGifts(const ActivityState& state) {
  std::vector<CombinationGift> all;
  for (Cell row : state.rows())
    all.push_back({int(row["style"].number()), row["zuhe"].numbers(), row["reward"].items()});
  return all;
}

// For 315 this gives 3, 1 and 5. A number below 100 starts with a 0, which giftFor treats as no
// symbol.
std::vector<int> placesOn(std::int32_t combination) {
  return {combination / 100 % 10, combination / 10 % 10, combination % 10};
}

// With the symbols 501, 502 and 503, the combination 131 shows 501, 503, 501, and a gift must list
// the same items in the same order. A place outside the list shows 0. The first match wins, and
// without one the reward is empty.
std::vector<ItemCount> giftFor(const ActivityState& state, std::int32_t combination) {
  const auto& symbols = state.common().lbtubiao;
  std::vector<std::int64_t> shown;
  for (const int place : placesOn(combination))
    shown.push_back(place >= 1 && place <= std::ssize(symbols) ? symbols[std::size_t(place) - 1]
                                                               : 0);
  for (auto& gift : combinationGifts(state))
    if (gift.symbols == shown) return gift.reward;
  return {};
}

std::vector<Outcome> outcomes() {
  std::vector<Outcome> all;
  for (Cell row : activityTable("Act_12012Cfg").entries()) {
    // The columns count from 1 and the first missing weight ends the row, so a gap would hide what
    // comes after it. A row with two weights yields two outcomes of the same combination.
    for (std::int64_t n = 1; Cell weight = row.at("gailv_", n); ++n)
      all.push_back({std::int32_t(row.key()), row.at("reward_", n).items(), weight.number()});
  }
  return all;
}

}  // namespace kite::activity
