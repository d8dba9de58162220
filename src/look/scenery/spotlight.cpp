/*
 * Paints backdrops that set off a figure or thing, layered from a gradient through rays and glow
 * to rings or a frame. The first two pictures take their colors from a quality and put it into
 * their name, so that each quality gets a picture of its own. The painters capture their arguments
 * by value and don't depend on the caller's variables when they run.
 */
#include "look/scenery/spotlight.h"

#include <cmath>
#include <numbers>

#include "look/pictures.h"
#include "look/scenery/iso.h"

namespace look {
namespace {

constexpr float turn = 2 * std::numbers::pi_v<float>;

Point onCircle(Point centre, float angle, float radius) {
  return centre + Point{std::cos(angle), std::sin(angle)} * radius;
}

// Twenty triangles fan out from the centre, about 0.314 apart and 0.16 wide, so rays and gaps are
// nearly equal. The added 0.1 keeps the first ray from starting exactly level.
void rays(Canvas& canvas, Point centre, float reach, Color color) {
  constexpr int count = 20;
  for (int i = 0; i < count; ++i) {
    const float angle = turn * float(i) / count + 0.1f;
    canvas.polygon({centre, onCircle(centre, angle, reach), onCircle(centre, angle + 0.16f, reach)},
                   color);
  }
}

void dial(Canvas& canvas, Point centre, float radius, Color color) {
  constexpr int marks = 72;
  canvas.circle(centre, radius, {}, {color.fade(0.3), 1.5f});
  canvas.circle(centre, radius * 0.77f, {}, {color.fade(0.3), 1.5f});
  for (int i = 0; i < marks; ++i) {
    // Marks are 5 degrees apart, and every sixth is long, which gives a long one each 30 degrees.
    const float angle = turn * float(i) / marks, length = i % 6 == 0 ? 14 : 6;
    canvas.line({onCircle(centre, angle, radius), onCircle(centre, angle, radius - length)},
                {color.fade(0.4), 1.5f});
  }
}

void sparks(Canvas& canvas, Size size, Color color) {
  // The fixed seed puts the sparks in the same spots for each quality; just their color changes.
  Dice dice(8);
  for (int i = 0; i < 26; ++i) {
    const float x = dice(0, size.width), y = dice(0, size.height * 0.85f);
    glow(canvas, {x, y}, dice(3, 9), color, 0.8);
  }
}

}  // namespace

engine::PictureRef spotlight(int quality, Size size) {
  const auto name = "spotlight/" + std::to_string(quality);
  return engine::painted(name, size, [=](Canvas& canvas) {
    const QualityColors colors = qualityColors(quality);
    const Point centre{size.width / 2, size.height * 0.52f};
    const float radius = std::min(size.width, size.height) * 0.45f;
    canvas.rect({0, 0, size.width, size.height},
                vertical(0, size.height,
                         {mix(colors.dark, palette::ink, 0.3), mix(colors.deep, palette::ink, 0.3),
                          palette::navy8, palette::ink}));
    // Width plus height is longer than the way from the centre to any corner, so the rays' ends
    // stay out of sight.
    rays(canvas, centre, size.width + size.height, colors.mid.fade(0.085));
    glow(canvas, centre, radius * 1.7f, colors.mid, 0.6);
    dial(canvas, centre, radius, colors.light);
    sparks(canvas, size, colors.light);
  });
}

engine::PictureRef showcase(int quality, Size size) {
  return engine::painted("showcase/" + std::to_string(quality), size, [=](Canvas& canvas) {
    constexpr float cut = 14;
    const QualityColors colors = qualityColors(quality);
    const Rect area = inner({0, 0, size.width, size.height}, 2);
    const Point centre{size.width / 2, size.height * 0.55f};
    plate(canvas, area, cut, vertical(0, size.height, {colors.dark, colors.deep}),
          {palette::abyss, 4});
    // The clip keeps rays and glow inside the cut corners. It has to be undone before the brass
    // frame is drawn, or it would apply to that too.
    canvas.save();
    canvas.clip(cutCorners(area, cut));
    rays(canvas, centre, size.width + size.height, colors.light.fade(0.08));
    glow(canvas, centre, size.width * 0.6f, colors.mid, 0.45);
    canvas.restore();
    plate(canvas, inner(area, 1), cut - 1, {}, {palette::brass4, 2});
  });
}

engine::PictureRef showcaseTag() {
  constexpr float width = 60, height = 32, slant = 12;
  const auto paint = [](Canvas& canvas) {
    using namespace palette;
    canvas.polygon({{0, 0}, {width, 0}, {width - slant, height}, {slant, height}},
                   vertical(0, height, {brass3, brass4, brass5}), {abyss, 2.5f});
  };
  // The side margins of 16 take in the slanted ends, which are 12 wide, with 4 to spare.
  return picture::part("showcase-tag", {width, height}, paint, {slant + 4, 0, slant + 4, 0});
}

engine::PictureRef footlight(Size size) {
  return engine::painted("footlight", size, [=](Canvas& canvas) {
    // The upper 70 percent stays untouched. The gradient starts fully transparent there, so no
    // edge shows.
    const float dark = size.height * 0.7f;
    canvas.rect(
        {0, dark, size.width, size.height - dark},
        vertical(dark, size.height, {palette::ink.fade(0), palette::ink.fade(0.86), palette::ink}));
  });
}

}  // namespace look
