/*
 * Reads character outlines through FreeType, scales them to text of size 1 and adds whole texts to
 * a canvas' path. glyph picks the Font of a weight, which is opened at its first use and keeps
 * each glyph it has read; traceText then only scales and shifts these outlines. Some signs are not
 * taken as the typeface draws them but built from others, turned or trimmed while they are read.
 */
#include "engine/font.h"

#include <freetype/freetype.h>
#include <freetype/ftoutln.h>

#include <cstdio>
#include <cstdlib>
#include <unordered_map>

#include "engine/canvas.h"

namespace engine {
namespace {

// Glyphs are loaded unscaled, in the font's own units: an advance of 500 becomes 0.5.
constexpr float unitsPerSize = 1000;

// FreeType's y grows upward and a Glyph's downward, hence the minus.
Point point(const FT_Vector* v) {
  return {float(v->x) / unitsPerSize, -float(v->y) / unitsPerSize};
}

using Step = Glyph::Step;

// FreeType stops tracing at any result but 0.
int add(void* steps, Step step) {
  static_cast<std::vector<Step>*>(steps)->push_back(step);
  return 0;
}

// FreeType reports where a contour begins but not where it ends, so a Close goes before every
// later Move and after the last contour. A space has no steps and gets none.
void traceOutline(FT_Outline& outline, Glyph& glyph) {
  FT_Outline_Funcs calls{};
  calls.move_to = [](const FT_Vector* to, void* steps) {
    if (!static_cast<std::vector<Step>*>(steps)->empty()) add(steps, {Step::Close, {}, {}, {}});
    return add(steps, {Step::Move, {}, {}, point(to)});
  };
  calls.line_to = [](const FT_Vector* to, void* steps) {
    return add(steps, {Step::Line, {}, {}, point(to)});
  };
  calls.conic_to = [](const FT_Vector* control, const FT_Vector* to, void* steps) {
    // A curve with one control point becomes one with two, each two thirds of the way from an end
    // to the old point: from 0 over 3 to 6 gives 2 and 4. The start is where the last step ended.
    Point from = static_cast<std::vector<Step>*>(steps)->back().to, c = point(control);
    Point end = point(to);
    return add(steps,
               {Step::Curve, from + (c - from) * (2 / 3.f), end + (c - end) * (2 / 3.f), end});
  };
  calls.cubic_to = [](const FT_Vector* c1, const FT_Vector* c2, const FT_Vector* to, void* steps) {
    return add(steps, {Step::Curve, point(c1), point(c2), point(to)});
  };
  FT_Outline_Decompose(&outline, &calls, &glyph.outline);
  if (!glyph.outline.empty()) glyph.outline.push_back({Step::Close, {}, {}, {}});
}

// One file of the typeface, in its face for simplified Chinese, with the glyphs read so far.
class Font {
 public:
  Font(FT_Library library, const char* file) {
    std::vector<std::string> folders = {
        "/usr/share/fonts/opentype/noto", "/usr/share/fonts/noto-cjk",
        "/usr/share/fonts/google-noto-cjk", "/usr/local/share/fonts"};
    // The chosen folder replaces the usual ones; they are not searched after it.
    if (const char* chosen = std::getenv("KITE_FONTS")) folders = {chosen};
    for (const std::string& folder : folders)
      if (open(library, folder + "/" + file)) return;
    std::fprintf(stderr,
                 "The font %s is missing in %s. Install the package fonts-noto-cjk, or set "
                 "KITE_FONTS to the folder that has it.\n",
                 file, folders.front().c_str());
    std::exit(1);
  }

  const Glyph& find(char32_t character) {
    auto known = _glyphs.find(character);
    if (known != _glyphs.end()) return known->second;
    // Reading may call find again for another sign and so grow the map; the iterator from above
    // must not be used any more. References to the glyphs stay valid, as an unordered_map doesn't
    // move its elements.
    return _glyphs.emplace(character, read(character)).first->second;
  }

 private:
  bool open(FT_Library library, const std::string& path) {
    FT_Long faces = 1;
    // The number of faces is known only once the first is open. The loop keeps one face at a time
    // and stops at the simplified Chinese one; if there is none, the last face stays.
    for (FT_Long index = 0; index < faces; ++index) {
      FT_Face face = nullptr;
      if (FT_New_Face(library, path.c_str(), index, &face)) return false;
      faces = face->num_faces;
      if (_face) FT_Done_Face(_face);
      _face = face;
      if (std::string_view(face->family_name).ends_with("SC")) break;
    }
    return true;
  }

  Glyph read(char32_t character) {
    // The typeface sets the ellipsis in the middle of a square; beside Latin letters it must be
    // three full stops.
    if (character == U'…') {
      Glyph dots, dot = find(U'.');
      for (int i = 0; i < 3; ++i) {
        append(dots, dot, dots.advance);
        dots.advance += dot.advance;
      }
      return dots;
    }
    // The font's own sign for times is thin and as wide as a Chinese character; a turned plus fits
    // digits.
    if (character == U'×') return turned(find(U'+'));
    Glyph result;
    // Control characters such as a line break have no outline and take no room, yet count as
    // known.
    if (character < U' ') return result;
    FT_UInt index = FT_Get_Char_Index(_face, character);
    result.known = index != 0;
    if (FT_Load_Glyph(_face, index, FT_LOAD_NO_SCALE)) return result;
    result.advance = float(_face->glyph->advance.x) / unitsPerSize;
    traceOutline(_face->glyph->outline, result);
    if (squared(character)) trim(result);
    return result;
  }

  // Signs that Latin texts use as well, but that this typeface centers in a full square.
  static bool squared(char32_t character) {
    return std::u32string_view(U"‘’“”·•÷±").find(character) != std::u32string_view::npos;
  }

  // Leaves 0.06 on both sides of the outline: one from 0.4 to 0.6 moves to 0.06 to 0.26 and gets
  // the advance 0.32.
  static void trim(Glyph& glyph) {
    constexpr float side = 0.06f;
    float left = 1, right = 0;
    // A Close carries no point of its own; its zeros would pull the left edge to 0.
    for (const Step& step : glyph.outline)
      if (step.kind != Step::Close)
        left = std::min(left, step.to.x), right = std::max(right, step.to.x);
    if (right <= left) return;
    Glyph moved;
    append(moved, glyph, side - left);
    moved.advance = right - left + 2 * side;
    glyph = std::move(moved);
  }

  // Turns by 45 degrees, whose sine and cosine are both the root of 0.5. The centre lies at half
  // the advance and 0.36 above the baseline; the advance stays.
  static Glyph turned(Glyph plus) {
    Point centre{plus.advance / 2, -0.36f};
    auto turn = [centre](Point p) {
      Point from = (p - centre) * std::sqrt(0.5f);
      return centre + Point{from.x - from.y, from.x + from.y};
    };
    for (Step& step : plus.outline)
      step = {step.kind, turn(step.control1), turn(step.control2), turn(step.to)};
    return plus;
  }

  // Leaves the advance of the target alone; the callers set it.
  static void append(Glyph& to, const Glyph& from, float x) {
    for (Step step : from.outline) {
      step.control1.x += x, step.control2.x += x, step.to.x += x;
      to.outline.push_back(step);
    }
  }

  FT_Face _face = nullptr;
  std::unordered_map<char32_t, Glyph> _glyphs;
};

}  // namespace

const Glyph& glyph(char32_t character, Weight weight) {
  // The library and its faces last as long as the program.
  static FT_Library library = [] {
    FT_Library opened = nullptr;
    FT_Init_FreeType(&opened);
    return opened;
  }();
  if (weight == Weight::Bold) {
    static Font bold(library, "NotoSansCJK-Bold.ttc");
    return bold.find(character);
  }
  static Font regular(library, "NotoSansCJK-Regular.ttc");
  return regular.find(character);
}

void traceText(Canvas& canvas, std::string_view text, Point start, float size, Weight weight) {
  while (!text.empty()) {
    const Glyph& shape = glyph(nextCharacter(text), weight);
    for (const Step& step : shape.outline) {
      Point to = start + step.to * size;
      switch (step.kind) {
        case Step::Move:
          canvas.moveTo(to);
          break;
        case Step::Line:
          canvas.lineTo(to);
          break;
        case Step::Curve:
          canvas.curveTo(start + step.control1 * size, start + step.control2 * size, to);
          break;
        case Step::Close:
          canvas.close();
          break;
      }
    }
    // At size 20 an advance of 0.5 moves the next character 10 to the right.
    start.x += shape.advance * size;
  }
}

}  // namespace engine
