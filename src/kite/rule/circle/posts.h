#pragma once
#include <cstddef>
#include <cstdint>

namespace kite {

inline constexpr std::size_t circlePageSize = 20;
inline constexpr std::size_t longestPost = 70, longestPostComment = 100;  // characters of markup
// The commander level from which a player may read the circle.
inline constexpr int circleLevel = 25, japaneseCircleLevel = 20;
// The level that it takes to post there, by the language code of the player's edition.
constexpr int circlePostLevel(std::int32_t language) {
  constexpr std::int32_t japanese = 101;
  return language == japanese ? japaneseCircleLevel : 35;
}

}  // namespace kite
