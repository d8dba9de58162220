#pragma once
#include "engine/text.h"
#include "look/theme.h"

// How texts look, by what they stand on.
namespace look {

using engine::Label;
using engine::TextStyle;

inline TextStyle bodyText(float size = type::body, Color color = palette::ice) {
  return {.size = size, .color = color};
}
// For descriptions: regular weight.
inline TextStyle quietText(float size = type::description, Color color = palette::steel3) {
  return {.size = size, .color = color, .bold = false};
}
// For pictures and bars.
inline TextStyle outlinedText(float size, Color color = palette::white) {
  return {.size = size,
          .color = color,
          .edge = TextStyle::Edge::Outline,
          .edgeColor = palette::abyss,
          .edgeWidth = 2};
}
inline TextStyle titleText(float size = type::title) {
  TextStyle style = outlinedText(size, palette::brass3);
  style.shades.assign(palette::titleShades.begin(), palette::titleShades.end());
  return style;
}
// Titles of windows are in capitals, like the words on buttons; no text needs to be written so.
inline TextStyle headlineText(float size = type::title) {
  TextStyle style = titleText(size);
  style.capitals = true;
  return style;
}
// Dark letters on brass.
inline TextStyle brassText(float size) {
  return {.size = size,
          .color = palette::onBrass,
          .edgeColor = Color::hex(0xFFFAE1, 0.55),
          .edgeWidth = 1};
}

// The style, made smaller where the text would be wider than it may.
TextStyle fitted(std::string_view text, TextStyle style, float width);

}  // namespace look
