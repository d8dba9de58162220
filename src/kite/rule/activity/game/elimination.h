#pragma once
#include <array>
#include <cstdint>
#include <vector>

#include "kite/rule/activity/state.h"

// The elimination board: three by three icons. Places count from 1, line by line from the top left.
namespace kite::activity {

inline constexpr int gridSide = 3, boardPlaces = gridSide * gridSide;
enum IconKind : std::int64_t { RedIcon = 1, BlueIcon, GoldIcon };

using IconBoard = std::array<std::int64_t, boardPlaces>;  // kinds; 0 is not known yet
IconBoard boardOf(const ActivityState& state);

// The place and all that hang together with it: the same kind, side by side. None for a place
// beyond the board.
std::vector<int> groupOf(const IconBoard& board, int place);

// Where the icon of each place comes from once a group is gone; 0 is a new one from above.
std::array<int, boardPlaces> sourcesAfter(const std::vector<int>& group);

// Both scores fill a chest of their own. The emblem between them has two halves.
inline constexpr std::int32_t redChest = 100, blueChest = 200;  // the index of a claim
enum Emblem : std::int64_t { NoHalf, RedHalf, BlueHalf, BothHalves };
inline constexpr std::size_t fillsHalf = 3;        // so many red or blue icons at once
std::int64_t chestAt(const ActivityState& state);  // what fills a chest

}  // namespace kite::activity
