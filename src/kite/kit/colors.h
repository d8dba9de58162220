#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/node.h"
#include "look/theme.h"

// Colors by their role, and as codes for rich texts.
namespace kite {

using engine::Color;

inline constexpr Color COLOR_1 = look::palette::ice;     // plain
inline constexpr Color COLOR_2 = look::palette::green;   // enough, gained
inline constexpr Color COLOR_5 = look::palette::brass3;  // stands out
// Short or refused; lighter than other reds, so that thin letters can be read on navy.
inline constexpr Color COLOR_6 = look::lighter(look::palette::red, 0.25);
inline constexpr Color COLOR_7 = look::palette::steel3;  // second text

// "#5bd67a": colors what follows it in a rich text.
std::string colorCode(Color color);
inline std::string colored(std::string_view text, Color color, Color after = COLOR_1) {
  return colorCode(color) + std::string(text) + colorCode(after);
}

// Names of items and officers. Qualities below 1 and above 6 look like the nearest.
constexpr Color getQualityColor3b(int quality) { return look::qualityColors(quality).light; }
inline std::string getQualityRGB(int quality) { return colorCode(getQualityColor3b(quality)); }
// Resources have colors of their own; none for other items.
std::optional<Color> resourceColor(std::int32_t itemId);
// Tints a white or gray picture; 0 leaves it as it is.
engine::Node::Filter getColorFilter(int quality);

// "#a0b5c7", "0xA0B5C7" or a plain number; nothing for any other text.
std::optional<Color> parseColor3b(std::string_view text);
// The text without its color codes.
std::string subColorStr(std::string_view text);

// Gray and a little darker, with everything below the node. It still takes touches.
void setGray(engine::Node& node, bool gray);

}  // namespace kite
