/*
 * Paints the frames, bars and lines that screens are put together from. `part` is the base of
 * those that paint past their edges: it widens the picture by `bleed` and moves the origin, so
 * that painters count from the corner of the size they asked for. Pictures that end at their own
 * edge call the engine directly. Many are painted small, with a border that keeps its size and a
 * short middle that can be stretched; corners, slants and other shapes that must not be distorted
 * have to lie within that border.
 */
#include "look/pictures.h"

namespace look::picture {

using namespace palette;

// Takes the size and border without the bleed and adds it to both. The painter may use coordinates
// below zero or beyond the size, as far as the bleed goes.
PictureRef part(std::string name, Size size, engine::Picture::Painter painter, Border stays) {
  Size whole{size.width + bleed.left + bleed.right, size.height + bleed.top + bleed.bottom};
  // The border is counted from the edge of the whole picture, so it has to grow with it. With a
  // bleed of 6, a border of 16 would become 22. Where both sides are 0 they stay 0, as that
  // direction has no border at all.
  if (stays.left + stays.right > 0) stays.left += bleed.left, stays.right += bleed.right;
  if (stays.top + stays.bottom > 0) stays.top += bleed.top, stays.bottom += bleed.bottom;
  return engine::painted(
      std::move(name), whole,
      [painter = std::move(painter)](Canvas& canvas) {
        // The shift is undone afterwards, so the canvas is left as it came. The painter was moved
        // into this closure, which keeps it alive after `part` returns.
        canvas.save();
        canvas.translate(bleed.left, bleed.top);
        painter(canvas);
        canvas.restore();
      },
      stays);
}

PictureRef panel(PanelKind kind) {
  bool bracketed = kind == PanelKind::Brackets;
  // The border must be at least as wide as the cut, or stretching would bend the corners. What is
  // left for the middle is 16 by 64: a plain panel is 48 by 96, one with brackets 96 by 144.
  float cut = bracketed ? 16 : 12, border = bracketed ? 40 : 16;
  Size size{2 * border + 16, 2 * border + 64};
  return part(bracketed ? "panel/brackets" : "panel", size,
              [=](Canvas& canvas) {
                Rect area{0, 0, size.width, size.height}, line = inner(area, 1.5f);
                plate(canvas, {-2, 4, size.width + 4, size.height + 2}, cut, shadow.fade(0.45));
                // The colors change between the upper and the lower border, within the part that
                // stretches, so they spread over a panel of any height while the corners keep
                // theirs.
                plate(canvas, area, cut,
                      vertical(border, size.height - border, {navy7, navy8, navy9}), {abyss, 4});
                // Half a unit less cut for a line set in by 1.5 keeps it about parallel to the
                // edge at the corners.
                plate(canvas, line, cut - 0.5f, {}, {steel5, 1.5});
                canvas.line({{cut + 2, 3.5}, {size.width - cut - 2, 3.5}}, {shine.fade(0.35), 1});
                if (bracketed) brackets(canvas, line, cut, 20);
              },
              {border, border, border, border});
}

PictureRef inset() {
  Size size{32, 32};
  return part("inset", size,
              [=](Canvas& canvas) {
                Rect area{0, 0, size.width, size.height};
                plate(canvas, area, 6, Color::hex(0x050D18, 0.62));
                plate(canvas, inner(area, 0.5f), 6, {}, {steel5.fade(0.55), 1});
                // A dark line under the upper edge makes the ground look sunk. It starts at 8,
                // past the cut of 6.
                canvas.line({{8, 1.5}, {size.width - 8, 1.5}}, {Color::hex(0, 0.5), 1});
              },
              {12, 12, 12, 12});
}

PictureRef pill(float height) {
  // The cut follows the height, and the border follows the cut. A height of 40 gives a cut of 12,
  // a width of 40 and borders of 16, which leaves 8 to stretch. The height has no border, so it is
  // meant to be used as asked for.
  float cut = height * 0.3f;
  Size size{2 * cut + 16, height};
  return part("pill", size,
              [=](Canvas& canvas) {
                Rect area{0, 0, size.width, size.height};
                plate(canvas, area, cut, Color::hex(0x061120, 0.78));
                plate(canvas, inner(area, 0.5f), cut, {}, {steel4.fade(0.6), 1});
              },
              {cut + 4, 0, cut + 4, 0});
}

// The slanted band of light keeps its distance from the right edge.
PictureRef row(float height, RowKind kind) {
  // The right border has to hold the whole slanted band, whose lower end reaches half the height
  // further left. With a height of 60 the border is 162 and the picture 186 wide: the border
  // starts at 24 and the band at 26. Whoever changes the slant must change `right` too, or the
  // band is stretched.
  bool fresh = kind == RowKind::New;
  constexpr float left = 16, band = 130;
  float right = band + height / 2 + 2;
  Size size{left + 8 + right, height};
  return part(
      fresh ? "row/new" : "row", size,
      [=](Canvas& canvas) {
        float width = size.width, start = width - band;
        Rect area{0, 0, width, height};
        // The cuts go clockwise from the upper left, so the large ones are at the upper left and
        // lower right.
        plate(canvas, {0, 3, width, height}, {12, 4, 12, 4}, shadow.fade(0.45));
        plate(canvas, area, {12, 4, 12, 4},
              fresh ? vertical(0, height,
                               {Color::hex(0x2B5680), Color::hex(0x1C3A5C), Color::hex(0x172F4B)})
                    : vertical(0, height, {navy6, navy7, navy8}),
              {abyss, 2.5});
        plate(canvas, inner(area, 1.5f), {11, 4, 11, 4}, {},
              {fresh ? brass4 : steel4.fade(0.55), 1.5});
        canvas.line({{14, 3}, {width - 6, 3}}, {shine.fade(0.22), 1});
        // Follows the right edge 2 further in, round the small upper cut and the large lower one,
        // so that the light does not spill over the outline.
        canvas.polygon({{start, 2},
                        {width - 6, 2},
                        {width - 2, 6},
                        {width - 2, height - 13},
                        {width - 13, height - 2},
                        {start - height / 2, height - 2}},
                       steel3.fade(0.05));
      },
      {left, 0, right, 0});
}

PictureRef band() {
  constexpr float height = 90;
  return engine::painted("band", {16, height},
                         [](Canvas& canvas) {
                           // The colors start at 4, below the brass. That is 3 high and lies
                           // within the upper border, so it keeps its thickness when the band is
                           // stretched.
                           canvas.rect({0, 0, 16, height}, vertical(4, height, {navy7, navy9}));
                           canvas.rect({0, 0, 16, 3}, brass(0, 3));
                         },
                         {4, 4, 4, 4});
}

PictureRef screenShade() {
  return engine::painted("screen", {8, 256}, [](Canvas& canvas) {
    canvas.rect({0, 0, 8, 256}, vertical(0, 256,
                                         {Color::hex(0x173352), Color::hex(0x0F2238),
                                          Color::hex(0x0A1626), Color::hex(0x08111E)}));
  });
}

PictureRef chartRings() {
  return engine::painted("chart/rings", {362, 362}, [](Canvas& canvas) {
    // Four rings at equal steps. The side of 362 is twice 180 and 1 to spare on both sides, so the
    // outermost line is not cut off.
    for (float radius : {45, 90, 135, 180}) canvas.circle({181, 181}, radius, {}, {steel3, 0.5});
  });
}

PictureRef titleBar(float width) {
  constexpr float height = measure::titleBar;
  return part("title/bar", {width, height}, [=](Canvas& canvas) {
    canvas.rect({0, 0, width, height}, vertical(0, height, {navy6, navy8, ink}));
    hatch(canvas, {0, 0, width, height}, 0.04);
    canvas.rect({0, 0, width, 1.5}, shine.fade(0.4));
    canvas.rect({0, height - 4, width, 4}, brass(height - 4, height));
    // Below the height, in the bleed: the shadow falls on what lies under the bar and does not
    // count in its size.
    canvas.rect({0, height, width, 3}, shadow.fade(0.55));
  });
}

PictureRef titlePlate() {
  // The narrowest plate: two slants and 24 between them. The borders of 28 hold the slants and 4
  // more, so a wider plate keeps the angle of its sides.
  constexpr float height = measure::titleBar, slant = 24, width = 2 * slant + 24;
  return part(
      "title/plate", {width, height},
      [](Canvas& canvas) {
        canvas.polygon(
            {{-3, 0}, {width + 3, 0}, {width - slant + 4, height + 5}, {slant - 4, height + 5}},
            shadow.fade(0.5));
        // It hangs 3 below the height, over the brass edge of a title bar of the same height.
        canvas.polygon({{0, 0}, {width, 0}, {width - slant, height + 3}, {slant, height + 3}},
                       vertical(0, height, {navy8, navy7, navy6}));
        // Outside the screen the sides end upright.
        for (auto [color, thick, low] : {std::tuple{brass5, 5.f, 2.f}, {brass3, 1.5f, 1.f}})
          canvas.line({{0, -3},
                       {0, 0},
                       {slant, height + low},
                       {width - slant, height + low},
                       {width, 0},
                       {width, -3}},
                      {color, thick});
      },
      {slant + 4, 0, slant + 4, 0});
}

PictureRef windowTitle(float width, float height) {
  return part("title/window", {width, height}, [=](Canvas& canvas) {
    Rect area{0, 0, width, height};
    Cut top{16, 16, 0, 0};
    plate(canvas, area, top, vertical(0, height, {steel5, navy7, navy8}), {abyss, 4});
    canvas.save();
    // The hatching fills a plain rectangle and would show outside the cut upper corners without
    // this.
    canvas.clip(cutCorners(area, top));
    hatch(canvas, area, 0.04);
    canvas.restore();
    // Its lower side falls on the height itself, where the brass, painted last, covers it. So the
    // line seems to run down into the brass.
    plate(canvas, {2, 2, width - 4, height - 2}, {15, 15, 0, 0}, {}, {steel4.fade(0.7), 1.5});
    canvas.rect({2, height - 3, width - 4, 4}, brass(height - 3, height + 1));
  });
}

PictureRef chevrons() {
  return engine::painted("title/chevrons", {28, 16}, [](Canvas& canvas) {
    for (int i = 0; i < 3; ++i) {
      // Steps of 9 with arrows 10 wide: the third ends at 28, the width of the picture. They fade
      // from 0.9 over 0.6 to 0.3.
      float x = float(i) * 9;
      canvas.polygon({{x, 0}, {x + 6, 8}, {x, 16}, {x + 4, 16}, {x + 10, 8}, {x + 4, 0}},
                     brass4.fade(0.9 - i * 0.3));
    }
  });
}

PictureRef sectionMark() {
  return engine::painted("section/mark", {18, 26}, [](Canvas& canvas) {
    // Both strokes lean by 6 over the height, so they are parallel; the second is thinner and
    // paler.
    canvas.polygon({{0, 0}, {5, 0}, {11, 26}, {6, 26}}, brass4);
    canvas.polygon({{9, 0}, {12, 0}, {18, 26}, {15, 26}}, brass4.fade(0.5));
  });
}

PictureRef sectionLine() {
  return engine::painted("section/line", {256, 2}, [](Canvas& canvas) {
    canvas.rect({0, 0, 256, 1.5},
                linear({0, 0}, {256, 0}, {{0, brass4.fade(0.7)}, {1, brass4.fade(0)}}));
  });
}

PictureRef brassLine() {
  return engine::painted("brass", {8, 4},
                         [](Canvas& canvas) { canvas.rect({0, 0, 8, 4}, brass(0, 4)); });
}

PictureRef toast() {
  constexpr float side = 48;
  return part("toast", {side, side},
              [](Canvas& canvas) {
                // Darker than rows and panels, so that it stands out from whatever it floats over.
                const Rect area{0, 0, side, side};
                // The cut of 10 fits into the border of 16, which leaves a middle of 16 to stretch
                // both ways.
                plate(canvas, {0, 3, side, side}, 10, shadow.fade(0.5));
                plate(canvas, area, 10, vertical(0, side, {navy9, ink, abyss}), {abyss, 3});
                plate(canvas, inner(area, 1.5f), 9, {}, {brass4, 1.8f});
              },
              {16, 16, 16, 16});
}

PictureRef honourPlate() {
  constexpr float width = 120, height = 50, slant = 20;
  return part("honour-plate", {width, height},
              [](Canvas& canvas) {
                // The same outline, set in by `by`. The factors 1.3 and 0.5 keep the sides
                // parallel: they run in by 0.4 for each unit of height, so at 3 the corners lie at
                // 3.9 above and 21.5 below, which is 17.6 over 44, again 0.4.
                const auto shape = [&](float by, const Paint& fill, const engine::Stroke& edge) {
                  canvas.polygon({{by * 1.3f, by},
                                  {width - by * 1.3f, by},
                                  {width - slant - by * 0.5f, height - by},
                                  {slant + by * 0.5f, height - by}},
                                 fill, edge);
                };
                shape(0,
                      vertical(0, height,
                               {Color::hex(0xFFE08A), Color::hex(0xC98B2A), Color::hex(0x7C4F12)}),
                      {abyss, 3});
                shape(3, vertical(3, height - 3, {Color::hex(0x1E3F63), Color::hex(0x0C1D33)}),
                      {abyss.fade(0.5), 1});
              },
              {30, 0, 30, 0});
}

}  // namespace look::picture
