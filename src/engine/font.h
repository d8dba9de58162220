#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/geometry.h"
#include "engine/utf8.h"

namespace engine {

class Canvas;

// A character's outline and advance for text of size 1, y growing downward from the baseline.
// Everything else is scaled from it, so measures are the same on every display.
struct Glyph {
  struct Step {
    enum Kind : std::uint8_t { Move, Line, Curve, Close } kind;
    Point control1, control2, to;
  };
  float advance = 0;
  bool known = true;  // false: the font has no such character and shows its stand-in
  std::vector<Step> outline;
};

enum class Weight { Regular, Bold };

// The typeface is Noto Sans CJK, from the folder that KITE_FONTS names or one of the usual ones.
// Without it the program ends with a sentence for the player.
const Glyph& glyph(char32_t character, Weight weight);

// Adds the outline of a text to the canvas' free path, starting at a point on the baseline.
void traceText(Canvas& canvas, std::string_view text, Point start, float size, Weight weight);

}  // namespace engine
