/*
 * Scales the type size down so that a text fits a width, measuring capitals where the style has
 * them.
 */
#include "look/texts.h"

namespace look {

TextStyle fitted(std::string_view text, TextStyle style, float width) {
  float natural =
      engine::textWidth(style.capitals ? engine::capitals(text) : text, style.size, style.bold);
  // 10 is the floor, even where the text stays too wide; a width of 0 or less sets no limit.
  if (natural > width && width > 0)
    style.size = std::max(10.f, std::floor(style.size * width / natural));
  return style;
}

}  // namespace look
