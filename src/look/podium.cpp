/*
 * Paints the pictures of a ranking: the podium of the first three, single medals, the plate under
 * other ranks and the bar of the player's own. Each public function names a picture, gives its
 * size and hands over a painter. The podium is built of steps, and each step draws its own cup and
 * medal; medals, cups and ledges take their tones from one table of metals, so a change there
 * shows in all of them. Painting runs from back to front, and later shapes cover earlier ones.
 */
#include "look/podium.h"

#include <cmath>
#include <numbers>

namespace look::ranks {

namespace {

using namespace palette;
using Metal = std::array<Color, 4>;  // from light to dark
constexpr float turn = 2 * std::numbers::pi_v<float>;

// Index 0 is the lightest tone and 3 the darkest; the gradients below rely on that order. Any rank
// but 1 and 2 gets bronze.
Metal metalOf(int rank) {
  const auto hex = [](std::uint32_t rgb) { return Color::hex(rgb); };
  if (rank == 1) return {brass1, hex(0xF2C45B), brass5, hex(0x5E3A0C)};
  if (rank == 2) return {white, hex(0xCAD8E6), hex(0x8194A8), hex(0x39485A)};
  return {hex(0xFFE0C0), hex(0xE0A070), hex(0xA8622F), hex(0x552A10)};
}

// The angle is in radians from the right. As y grows downward, it turns clockwise on the screen.
Point around(Point centre, float radius, float angle) {
  return centre + Point{std::cos(angle), std::sin(angle)} * radius;
}

// Each ray fills the first half of its share of the circle: 18 rays have 20 degrees each, so ray 1
// runs from 20 to 30 and a gap follows up to 40. The light has all but faded at `reach`, which
// hides the outer edges of the triangles.
void paintRays(Canvas& canvas, Point centre, float reach, double strength) {
  const Paint light = radial(centre, reach, {{0, brass1.fade(strength)}, {1, brass1.fade(0)}});
  constexpr int rays = 18;
  for (int ray = 0; ray < rays; ++ray) {
    canvas.polygon({centre, around(centre, reach, ray * turn / rays),
                    around(centre, reach, (ray + 0.5f) * turn / rays)},
                   light);
  }
}

void paintMedal(Canvas& canvas, Point at, float radius, int rank) {
  const Metal metal = metalOf(rank);
  const auto point = [&](float x, float y) { return at + Point{x, y} * radius; };
  // The ribbon is painted first, so that the disc covers its upper ends; `side` mirrors one tail
  // into the other.
  for (const float side : {-1.f, 1.f}) {
    canvas.polygon(
        {point(side * 0.05f, 0.5f), point(side * 0.7f, 0.3f), point(side * 1.05f, 1.3f),
         point(side * 0.66f, 1.18f), point(side * 0.42f, 1.52f)},
        vertical(at.y, at.y + radius * 1.5f, {Color::hex(0xFF7A66), Color::hex(0xB01F25)}),
        {abyss, 2});
  }
  // Even points lie outside and odd ones inside, which makes 12 teeth. The number of points must
  // stay even, or two outer ones would meet where the rim closes.
  std::array<Point, 24> rim;
  for (std::size_t i = 0; i < rim.size(); ++i)
    rim[i] = around(at, radius * (i % 2 ? 0.9f : 1.04f), float(i) * turn / rim.size());
  const float top = at.y - radius, bottom = at.y + radius;
  canvas.polygon(rim, vertical(top, bottom, {metal[0], metal[1], metal[2]}), {abyss, 2});
  // The rim's tones in reverse, dark at the top, so that the face looks sunk.
  canvas.circle(at, radius * 0.7f, vertical(top, bottom, {metal[2], metal[1], metal[0]}),
                {metal[3].fade(0.6), 1.2f});
  // The three numerals, in a square of 10 around the center.
  constexpr std::array numerals{"M-2 -2.6L0.6 -4.2L0.6 4.2",
                                "M-2.6 -2C-2.4 -5 2.8 -5 2.6 -1.6C2.4 0.6 -1 2 -2.6 4L2.9 4",
                                "M-2.5 -2.8C-1 -5 2.6 -4.4 2.3 -2C2.1 -0.6 0.6 -0.3 -0.5 -0.3"
                                "C3.6 -0.4 3.6 4.2 0 4.2C-1.2 4.2 -2.2 3.7 -2.8 2.8"};
  canvas.save();
  canvas.translate(at.x, at.y);
  // The stroke is scaled too: at a radius of 20, its 1.9 becomes 3.8 points.
  canvas.scale(radius / 10, radius / 10);
  canvas.path(numerals[std::size_t(std::clamp(rank, 1, 3) - 1)], {}, {metal[3], 1.9f, true});
  canvas.restore();
}

void paintStep(Canvas& canvas, float middle, float top, int rank) {
  const Metal metal = metalOf(rank);
  const bool isFirst = rank == 1;
  // The foot lies 4 points below the picture, which keeps the outline of the lower edge out of
  // sight.
  const float half = isFirst ? 104 : 96, cup = isFirst ? 132 : 100, foot = podiumSize.height + 4;
  const Paint face = isFirst ? vertical(top, foot, {Color::hex(0xD0343A), Color::hex(0x6A1028)})
                             : vertical(top, foot, {Color::hex(0x2A72BE), Color::hex(0x12305E)});
  canvas.rect({middle - half, top, 2 * half, foot - top}, face, {abyss, 3});
  plate(canvas, {middle - half + 8, top + 18, 2 * half - 16, foot - top - 28}, 8, {},
        {metal[1].fade(0.55), 1.5f});
  const float edge = half + 5;
  canvas.polygon({{middle - edge, top},
                  {middle - edge + 12, top - 13},
                  {middle + edge - 12, top - 13},
                  {middle + edge, top}},
                 metal[0], {abyss, 2.5f, true});
  canvas.rect({middle - edge, top, 2 * edge, 12}, vertical(top, top + 12, {metal[1], metal[2]}),
              {abyss, 2.5f, true});
  // The cup's square ends 4 points above the front edge, on the tread: for the first step the
  // center is at 168 - 66 - 4 = 98.
  const Point centre{middle, top - cup / 2 - 4};
  haze(canvas, centre, cup * 0.8f, isFirst ? Color::hex(0xFF9A3B) : metal[1], isFirst ? 1 : 0.5);
  if (isFirst)
    paintIcon(canvas, "laurels", centre - Point{0, 10}, cup * 1.2f,
              {{brass3, brass4, brass5}, 1.5f, 3});
  paintIcon(canvas, "trophy-cup", centre, cup, {{metal[0], metal[1], metal[2]}, 2.5f, 3});
  // Last, as it overlaps the ledge. Its ribbon has to end where the texts begin: on the third step
  // at 204 + 12 + 1.52 * 20, about 246, which is 330 - 84.
  paintMedal(canvas, {middle, top + (isFirst ? 20 : 12)}, isFirst ? 28 : 20, rank);
}

}  // namespace

PictureRef podium() {
  return engine::painted("ranks/podium", podiumSize, [](Canvas& canvas) {
    const auto [width, height] = podiumSize;
    canvas.rect({0, 0, width, height},
                vertical(0, height, {Color::hex(0x16407E), Color::hex(0x1F62B4), navy9}));
    glow(canvas, {width / 2, 100}, 300, Color::hex(0x4FA8F0), 0.6);
    paintRays(canvas, {width / 2, 100}, 400, 0.36);
    // The smaller the top, the higher the step. The middle one follows its neighbors because the
    // ledges touch: its own begins at 211, the left one ends near 211.7.
    paintStep(canvas, width / 6 + 4, 196, 2);
    paintStep(canvas, width * 5 / 6 - 4, 204, 3);
    paintStep(canvas, width / 2, 168, 1);
    canvas.rect({0, height - 4, width, 4}, brass(height - 4, height));
  });
}

PictureRef medal(int rank, float side) {
  const auto name = "ranks/medal/" + std::to_string(rank);
  return engine::painted(name, {side, side}, [=](Canvas& canvas) {
    // Above the middle, to leave room for the ribbon: with a side of 100 the teeth begin near 3.6
    // and the ribbon ends near 95.7.
    paintMedal(canvas, {side / 2, side * 0.41f}, side * 0.36f, rank);
  });
}

PictureRef numberPlate(bool isOwn) {
  return engine::painted(isOwn ? "ranks/own" : "ranks/number", {56, 42}, [=](Canvas& canvas) {
    plate(canvas, {2, 2, 52, 38}, 9,
          isOwn ? vertical(2, 40, {brass3, brass4, brass5}) : vertical(2, 40, {ink, navy8}),
          isOwn ? Stroke{abyss, 2.5f} : Stroke{steel4.fade(0.7), 1.5f});
  });
}

PictureRef ownRow(Size size) {
  return picture::part("ranks/ownRow", size, [=](Canvas& canvas) {
    const Rect all{0, 0, size.width, size.height};
    const Cut cut{14, 4, 14, 4};
    plate(canvas, all, cut,
          linear({0, 0}, {size.width, 0},
                 {{0, Color::hex(0xB9791C)}, {0.5, Color::hex(0x5E3A0C)}, {1, navy8}}),
          {abyss, 3});
    // The rays reach 260 points, far beyond the row, so they are clipped to its cut corners. The
    // clip ends before the inner line is drawn.
    canvas.save();
    canvas.clip(cutCorners(all, cut));
    paintRays(canvas, {48, size.height / 2}, 260, 0.3);
    canvas.restore();
    plate(canvas, inner(all, 2), {13, 4, 13, 4}, {}, {brass3, 2});
  });
}

}  // namespace look::ranks
