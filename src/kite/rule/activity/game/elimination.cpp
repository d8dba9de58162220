/*
 * Reads the board from the rank rows and works out what a chosen place removes and how the rest
 * falls. The group that groupOf finds on the board of boardOf is what sourcesAfter takes. Places
 * count from 1 but the arrays from 0, hence the "- 1" at each access.
 */
#include "kite/rule/activity/game/elimination.h"

#include <algorithm>

#include "kite/rule/activity/descriptor.h"
#include "kite/rule/activity/game/ids.h"

namespace kite::activity {
namespace {

const ActivityRow elimination({
    .id = GameDef::YYHD_ACT_12137_ID,
    .parts = {OwnPart{.tab = "activity_1618"},
              Goals{.tab = "task_1002",
                    .rule = GoalRule::RowValue,
                    // Each goal counts something else; the run keeps its number.
                    .adjust =
                        [](auto&, Goal& goal) {
                          // Goal 3 thus counts own("goal3").
                          goal.counts = own("goal" + std::to_string(goal.number));
                        }}},
});

// The neighbors of a place above, below, left and right of it.
std::vector<int> besides(int place) {
  const int line = (place - 1) / gridSide, column = (place - 1) % gridSide;
  std::vector<int> places;
  if (line > 0) places.push_back(place - gridSide);
  if (line < gridSide - 1) places.push_back(place + gridSide);
  if (column > 0) places.push_back(place - 1);
  if (column < gridSide - 1) places.push_back(place + 1);
  return places;
}

}  // namespace

IconBoard boardOf(const ActivityState& state) {
  IconBoard board{};
  for (int place = 1; place <= boardPlaces; ++place)
    if (const auto* row = state.findRankRow(place)) board[std::size_t(place) - 1] = row->value;
  return board;
}

std::vector<int> groupOf(const IconBoard& board, int place) {
  if (place < 1 || place > boardPlaces) return {};
  std::vector<int> group{place};
  // The group is also the queue of places still to look around. It grows during the loop, so it is
  // walked by index: push_back may move its elements.
  for (std::size_t at = 0; at < group.size(); ++at) {
    for (int beside : besides(group[at])) {
      if (board[std::size_t(beside) - 1] == board[std::size_t(place) - 1] &&
          std::ranges::count(group, beside) == 0)
        group.push_back(beside);
    }
  }
  return group;
}

std::array<int, boardPlaces> sourcesAfter(const std::vector<int>& group) {
  std::array<int, boardPlaces> sources{};
  for (int column = 1; column <= gridSide; ++column) {
    int to = boardPlaces - gridSide + column;
    // `from` climbs the column from the bottom, and `to` follows only when an icon stays. With the
    // group {4, 7}, place 7 gets its icon from 1, while 4 and 1 keep source 0.
    for (int from = to; from > 0; from -= gridSide) {
      if (std::ranges::count(group, from) > 0) continue;
      sources[std::size_t(to) - 1] = from;
      to -= gridSide;
    }
  }
  return sources;
}

// At least 1, as a target of 0 would be reached without any score.
std::int64_t chestAt(const ActivityState& state) {
  return std::max<std::int64_t>(state.cell("mubiao_1").number(), 1);
}

}  // namespace kite::activity
