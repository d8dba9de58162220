/*
 * Paints all text of a layout into one picture. textPicture() builds a name from the texts, their
 * places and their style, adds a margin on each side and hands painted() a function that keeps
 * what it needs itself. That function turns runs into baseline points and inks, and paintText()
 * draws all edges first, then the letters with their rules.
 */
#include "engine/canvas.h"
#include "engine/text_layout.h"

namespace engine {
namespace {

// Where the text of a run begins, and how it is colored.
struct Inked {
  // Points into the layout, which the painting function keeps alive through its shared pointer.
  const TextLayout::Run* run;
  Point start;
  Paint paint;
  bool underline;
};

void paintText(Canvas& canvas, const std::vector<Inked>& runs, const TextStyle& style) {
  auto trace = [&](const Inked& each, float lower) {
    traceText(canvas, each.run->text, each.start + Point{0, lower}, each.run->size,
              each.run->weight);
  };
  // All edges first: none may lie over a neighbor's letters.
  for (const Inked& each : runs) {
    if (style.edge == TextStyle::Edge::Shadow) {
      trace(each, style.edgeWidth);
      canvas.finish(style.edgeColor);
    } else if (style.edge == TextStyle::Edge::Outline) {
      trace(each, 0);
      // Half of the stroke falls inside the letters, which are painted over it later, so an edge
      // of 1.5 needs a stroke of 3.
      canvas.finish({}, {.paint = style.edgeColor, .width = 2 * style.edgeWidth, .round = true});
    }
  }
  for (const Inked& each : runs) {
    trace(each, 0);
    // In a small window the strokes of regular letters are thinner than a pixel, and turn gray.
    const bool isFaint =
        each.run->weight == Weight::Regular && each.run->size * canvas.density() < 14;
    // Size 12 at density 1 is under 14 and gets a stroke of 0.35 pixels; at density 2 it is 24 and
    // gets none.
    canvas.finish(each.paint,
                  isFaint ? Stroke{each.paint, float(0.35 / canvas.density()), true} : Stroke{});
    float size = each.run->size, thick = std::max(1.f, size / 16);
    auto rule = [&](float y) {
      canvas.rect({each.start.x, canvas.sharp({0, each.start.y + y}).y, each.run->width, thick},
                  each.paint);
    };
    if (each.underline) rule(size * 0.12f);
    if (style.strike) rule(size * -0.32f);
  }
}

// Two texts that look the same have the same name and share their pixels.
class Name {
 public:
  template <class T>
  Name& add(const T& value) {
    // Padding bytes could differ between equal values and give them different names.
    static_assert(std::has_unique_object_representations_v<T> || std::is_same_v<T, float>);
    _text.append(reinterpret_cast<const char*>(&value), sizeof value);
    return *this;
  }
  Name& add(const std::string& text) {
    // The length goes first, so that "ab", "c" and "a", "bc" stay apart.
    add(text.size());
    _text += text;
    return *this;
  }
  std::string take() { return std::move(_text); }

 private:
  std::string _text = "text ";
};

std::string nameOf(const TextLayout& layout, std::span<const RichPiece> pieces,
                   const TextStyle& style) {
  Name name;
  name.add(style.edge).add(style.strike);
  if (style.edge != TextStyle::Edge::None) name.add(style.edgeColor).add(style.edgeWidth);
  for (Color shade : style.shades) name.add(shade);
  for (const auto& line : layout.lines)
    for (const auto& run : line.runs) {
      const RichPiece& piece = pieces[run.piece];
      // Measured from the left edge, so a wider box that only moves the text shares the picture.
      name.add(run.text).add(run.x - layout.left).add(line.baseline).add(run.size).add(run.weight);
      // Whether the piece has its own color matters apart from the color itself: shades skip such
      // a piece.
      name.add(piece.color.value_or(style.color)).add(piece.color.has_value());
      name.add(piece.underline || style.underline);
    }
  return name.take();
}

}  // namespace

float textMargin(const TextStyle& style) {
  float edge = style.edge == TextStyle::Edge::None ? 0 : style.edgeWidth;
  // Size 18 with an edge of 1.5 gives ceil(3.3) + 1, so 5.
  return std::ceil(edge + style.size * 0.1f) + 1;
}

PictureRef textPicture(std::shared_ptr<const TextLayout> layout, std::span<const RichPiece> pieces,
                       const TextStyle& style) {
  std::string name = nameOf(*layout, pieces, style);
  float margin = textMargin(style);
  Size size{layout->textWidth + 2 * margin, layout->size.height + 2 * margin};
  // The pieces are copied, since a span does not keep them alive.
  auto paint = [layout = std::move(layout), margin, style,
                pieces = std::vector(pieces.begin(), pieces.end())](Canvas& canvas) {
    std::vector<Inked> runs;
    for (const auto& line : layout->lines)
      for (const auto& run : line.runs) {
        if (run.text.empty()) continue;
        const RichPiece& piece = pieces[run.piece];
        Point start{run.x - layout->left + margin, canvas.sharp({0, line.baseline + margin}).y};
        Paint ink = piece.color.value_or(style.color);
        // For size 20 on a baseline at 30 the shades run from 14 to 32.
        if (!style.shades.empty() && !piece.color)
          ink = vertical(start.y - 0.8f * run.size, start.y + 0.1f * run.size, style.shades);
        runs.push_back({&run, start, std::move(ink), piece.underline || style.underline});
      }
    paintText(canvas, runs, style);
  };
  return painted(std::move(name), size, std::move(paint));
}

}  // namespace engine
