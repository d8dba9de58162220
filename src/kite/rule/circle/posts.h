#pragma once
#include <cstddef>

namespace kite {

inline constexpr std::size_t circlePageSize = 20;
inline constexpr std::size_t longestPost = 70, longestPostComment = 100;  // characters of markup
// The commander level from which a player may read the circle, and post in it.
inline constexpr int circleLevel = 25, circlePostLevel = 35, japaneseCircleLevel = 20;

}  // namespace kite
