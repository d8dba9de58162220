/*
 * Converts colors to and from the text codes of rich texts, and picks tints by item or quality.
 * colorCode writes the form that parseColor3b reads back, while subColorStr drops such codes and
 * keeps the words.
 */
#include "kite/kit/colors.h"

#include <charconv>
#include <cstdio>

#include "engine/text.h"

#include "kite/rule/bag/item.h"

namespace kite {

std::string colorCode(Color color) {
  // Room for "#", six hex digits and the closing zero.
  char code[8];
  std::snprintf(code, sizeof code, "#%02x%02x%02x", color.r, color.g, color.b);
  return code;
}

std::optional<Color> resourceColor(std::int32_t itemId) {
  using namespace GameDef;
  switch (itemId) {
    case ITEM_GOLD:
      return look::palette::gold;
    case ITEM_GEM:
      return look::palette::gem;
    case ITEM_IRON:
      return look::palette::iron;
    case ITEM_PETROLEUM:
      return look::palette::oil;
    case ITEM_COPPER:
      return look::palette::copper;
    case ITEM_SILICON:
      return look::palette::silicon;
    default:
      return {};
  }
}

engine::Node::Filter getColorFilter(int quality) {
  if (quality <= 0) return {};
  const Color tint = look::qualityColors(quality).mid;
  return {float(tint.r) / 255, float(tint.g) / 255, float(tint.b) / 255};
}

std::optional<Color> parseColor3b(std::string_view text) {
  int base = 10;
  // A "#" with any other length than seven keeps base 10 and then fails on the sign itself.
  if (text.starts_with('#') && text.size() == 7) {
    text.remove_prefix(1);
    base = 16;
  } else if (text.starts_with("0x") || text.starts_with("0X")) {
    text.remove_prefix(2);
    base = 16;
  }
  std::uint32_t rgb = 0;
  const auto [end, error] = std::from_chars(text.begin(), text.end(), rgb, base);
  // The whole text must be used up, so "12px" gives nothing, as does an empty text or a value
  // beyond 24 bits.
  if (error != std::errc() || end != text.end() || rgb > 0xFFFFFF) return {};
  return Color::hex(rgb);
}

std::string subColorStr(std::string_view text) {
  std::string plain;
  for (const auto& piece : engine::colorPieces(text)) plain += piece.text;
  return plain;
}

void setGray(engine::Node& node, bool gray) {
  node.setFilter(gray ? engine::Node::Filter{0.75f, 0.75f, 0.75f, true} : engine::Node::Filter());
}

}  // namespace kite
