/*
 * Paints a wheel of sectors as separate pictures with one geometry, so that they can be laid over
 * each other. The face, the bulbs, the gold sector and the pointer have the same square size and
 * the same middle, so turning one about its own middle turns it about that of the wheel. The
 * helpers at the top give outlines, paints and names; the functions below hand them to painters
 * that hold copies of their arguments.
 */
#include "look/festive/wheel.h"

namespace look::festive {
namespace {

using namespace palette;

constexpr Point middle{wheelSide / 2, wheelSide / 2};
constexpr Size whole{wheelSide, wheelSide};
constexpr Color shade = palette::shadow.fade(0.5);

// The middle first, then 25 points along the arc, as both ends count. Straight lines join them:
// with 8 sectors they are less than 2 degrees apart, which looks round.
std::vector<Point> sector(float from, float to) {
  constexpr int steps = 24;
  std::vector<Point> points{middle};
  for (int i = 0; i <= steps; ++i)
    points.push_back(polar(middle, wheelRadius, from + (to - from) * float(i) / steps));
  return points;
}

// The stops are shares of the radius: about 49, 146 and 244. The first is less than hubRadius, so
// a hub on the middle hides the flat color inside it.
Paint outward(Color inner, Color half, Color outer) {
  return radial(middle, wheelRadius, {{0.2, inner}, {0.6, half}, {1, outer}});
}

// The best one is decided before odd and even, so it may have either number. The other two paints
// alternate, and round the whole circle they do so only with an even count.
Paint sectorPaint(int number, bool isBest) {
  const Colors crimson = colorsOf("crimson"), ocean = colorsOf("ocean"), royal = colorsOf("royal");
  if (isBest) return outward(royal.deep, royal.dark, royal.mid);
  if (number % 2 == 0) return outward(navy9, ocean.dark, Color::hex(0x2F86D8));
  return outward(crimson.deep, crimson.dark, Color::hex(0xE23A3E));
}

std::string named(std::string_view what, int first = 0, int second = 0) {
  return "festive/wheel/" + std::string(what) + "/" + std::to_string(first) + "/" +
         std::to_string(second);
}

}  // namespace

PictureRef wheel(int sectors, int best) {
  return painted(named("face", sectors, best), whole, [=](Canvas& canvas) {
    const Colors colors = colorsOf("crimson");
    const auto ring = [&](float radius, std::initializer_list<Color> shades, const Stroke& edge) {
      canvas.circle(middle, radius, vertical(middle.y - radius, middle.y + radius, shades), edge);
    };
    canvas.circle(middle + Point{0, 7}, wheelRadius + 36, shade);
    ring(wheelRadius + 34, {brass1, brass4, brass5, brass7}, {abyss, 4});
    ring(wheelRadius + 28, {colors.mid, colors.dark}, {navy9, 1.5f});
    ring(wheelRadius + 5, {brass7, brass4, brass3}, {abyss, 2});
    const float step = fullTurn / float(sectors);
    // A sector is centred on its angle, not begun there. With 8 of them, sector 1 spans 22.5 to
    // 67.5 degrees and sector 8 is centred on a full turn, at the right.
    for (int number = 1; number <= sectors; ++number) {
      const float angle = step * float(number);
      canvas.polygon(sector(angle - step / 2, angle + step / 2),
                     sectorPaint(number, number == best));
    }
    canvas.circle(middle, wheelRadius - 5, {}, {abyss.fade(0.28), 10});
    // Half a step off the centres lie the borders. They come after the sectors, which would cover
    // them, and the dark line under the brass one shows 1.5 on both sides.
    for (int number = 0; number < sectors; ++number) {
      const Point edge = polar(middle, wheelRadius, step * (float(number) + 0.5f));
      canvas.line({middle, edge}, {navy9, 6});
      canvas.line({middle, edge}, {brass3, 3});
    }
  });
}

PictureRef wheelBulbs(bool odd) {
  return painted(named("bulbs", odd), whole, [=](Canvas& canvas) {
    // The count must be even, or two neighbours would be alike where the circle closes. A bulb
    // that is lit in one of the two pictures is dark in the other.
    constexpr int count = 24;
    for (int i = 0; i < count; ++i) {
      const float angle = (float(i) + 0.5f) * fullTurn / count;
      bulb(canvas, polar(middle, wheelRadius + 17, angle), (i % 2 == 1) == odd);
    }
  });
}

PictureRef pointedSector(int sectors) {
  return painted(named("pointed", sectors), whole, [=](Canvas& canvas) {
    // Half a sector to either side of angle 0. Turned by n steps of the wheel, it covers sector n,
    // if both were made with the same count.
    const float half = fullTurn / float(sectors) / 2;
    const Paint gold = outward(Color::hex(0xC9701A), Color::hex(0xFFB534), Color::hex(0xFFF0B0));
    canvas.polygon(sector(-half, half), gold, {Color::hex(0xFFFDF0), 4, true});
  });
}

PictureRef wheelPointer() {
  return painted(named("pointer"), whole, [=](Canvas& canvas) {
    // From 40 to 124 off the middle: the foot lies within the hub's radius of 76 and the tip well
    // beyond it.
    constexpr float foot = hubRadius - 36, tip = hubRadius + 48;
    const Point left = middle + Point{foot, -27}, right = middle + Point{foot, 27},
                end = middle + Point{tip, 0}, root = middle + Point{foot, 0};
    canvas.polygon({left, end, right}, {}, {abyss, 6, true});
    canvas.polygon({left, end, root}, Color::hex(0xFFFDF0));
    canvas.polygon({right, end, root}, brass4);
  });
}

PictureRef wheelHub() {
  constexpr Size size{2 * hubRadius + 8, 2 * hubRadius + 14};
  return painted(named("hub"), size, [=](Canvas& canvas) {
    const Point centre{size.width / 2, hubRadius + 4};
    const float top = 4, bottom = 2 * hubRadius + 4;
    const ButtonColors red = buttonColors(ButtonKind::Red);
    canvas.circle(centre + Point{0, 5}, hubRadius + 2, shade);
    canvas.circle(centre, hubRadius, vertical(top, bottom, {brass1, brass4, brass7}),
                  {abyss, 3.5f});
    // Both circles begin at 15, but the lip ends at 145 and the face at 139, so the lip shows as a
    // thick lower edge.
    canvas.circle(centre, 65, red.lip, {navy9, 2});
    canvas.circle(centre - Point{0, 3}, 62, vertical(top + 12, bottom - 16, red.face));
    canvas.ellipse(centre - Point{0, 32}, 46, 28, white.fade(0.14));
  });
}

PictureRef wheelStand(float width) {
  const Size size{width, 190};
  return painted(named("stand"), size, [=](Canvas& canvas) {
    const float x = width / 2, floor = 94, radius = width / 2 - 22;
    dais(canvas, {x, floor}, radius, colorsOf("crimson"));
    // The neck is 100 wide at the top and 208 at the dais. Its lower edge bulges to floor + 28,
    // halfway to the control point.
    canvas.moveTo({x - 50, 0});
    canvas.quadTo({x - 50, 74}, {x - 104, floor + 6});
    canvas.quadTo({x, floor + 50}, {x + 104, floor + 6});
    canvas.quadTo({x + 50, 74}, {x + 50, 0});
    canvas.close();
    canvas.finish(linear({x - 104, 0}, {x + 104, 0},
                         {{0, brass7}, {0.35, brass3}, {0.65, brass4}, {1, brass7}}),
                  {abyss, 3});
    ingots(canvas, {x - radius * 0.68f, floor + 22}, 36, 6);
    ingots(canvas, {x + radius * 0.68f, floor + 22}, 36, 5);
  });
}

PictureRef goldBars(int count, float widthOfOne) {
  const int layers = ingotLayers(count);
  // Measures are for a bar 40 wide and scale with it. Three layers of that width need 154 by 83,
  // with the foot at 75, 77.
  const float unit = widthOfOne / 40;
  const Size size{(float(layers) * 40 + 34) * unit, (float(layers) * 19 + 26) * unit};
  return painted(named("gold", count), size, [=](Canvas& canvas) {
    const Point foot{size.width / 2 - 2 * unit, size.height - 6 * unit};
    haze(canvas, foot - Point{0, 20 * unit}, size.width * 0.5f, Color::hex(0xFFC93F), 0.25);
    ingots(canvas, foot, widthOfOne, count);
  });
}

}  // namespace look::festive
