/*
 * Paints the small pictures that widgets are put together from: badges, bar parts, item frames, a
 * star and a glow. Each function works out its measures from the size asked for and passes a name,
 * a size and a painting function on. Pictures meant to grow sideways also give margins that cover
 * their shaped ends. Layers go from the shadow at the bottom to thin lines on top.
 */
#include "look/pictures.h"

// Pictures that tell something: badges, bars, items.
namespace look::picture {

using namespace palette;

PictureRef badge(float height) {
  // The width leaves a straight strip of 4 between two round ends: a height of 28 gives 32, with
  // 14 at either end inside the margins.
  float width = height + 4, radius = height / 2;
  return part(
      "badge", {width, height},
      [=](Canvas& canvas) {
        canvas.roundRect({-1, 1, width + 2, height + 1}, radius + 1, shadow.fade(0.6));
        canvas.roundRect(
            {0, 0, width, height}, radius,
            vertical(0, height, {Color::hex(0xFF7A66), Color::hex(0xE23A36), Color::hex(0xB01F25)}),
            {Color::hex(0xFFF1E6), 2});
      },
      {radius, 0, radius, 0});
}

PictureRef dot() {
  return part("badge/dot", {16, 16}, [](Canvas& canvas) {
    canvas.circle({8, 9}, 9, shadow.fade(0.6));
    canvas.circle({8, 8}, 8, vertical(0, 16, {Color::hex(0xFF7A66), Color::hex(0xB01F25)}),
                  {Color::hex(0xFFF1E6), 2});
  });
}

// Trough and fill both use this, so their corners match. A third of the height leaves room for two
// cuts on one side: 12 gives 4, and from 15 up it stays 5.
static float barCut(float height) { return std::min(5.f, height / 3); }

PictureRef barTrough(float height) {
  constexpr float width = 24;
  return part("bar/trough", {width, height},
              [=](Canvas& canvas) {
                Rect area{0, 0, width, height};
                plate(canvas, area, barCut(height),
                      vertical(0, height, {Color::hex(0x040A12), Color::hex(0x0C1A2B)}),
                      {abyss, 2});
                plate(canvas, inner(area, 0.5f), barCut(height), {}, {steel5.fade(0.8), 1});
              },
              {8, 0, 8, 0});
}

PictureRef barFill(BarKind kind, float height) {
  constexpr float width = 24, rim = 2.5;
  return engine::painted("bar/" + std::to_string(int(kind)), {width, height},
                         [=](Canvas& canvas) {
                           // The fill keeps 2.5 away from the border, which leaves the edge of the
                           // trough in sight.
                           Rect area = inner({0, 0, width, height}, rim);
                           canvas.clip(cutCorners(area, barCut(height) - 1));
                           auto [light, middle, dark] = barColors(kind);
                           // White figures stand on a high bar, so only its upper edge is light.
                           if (height >= 16) {
                             // The order matters: light needs the old middle, and middle the old
                             // dark. Turned round, the blends would add up and the bar would come
                             // out darker.
                             light = mix(light, middle, 0.7);
                             middle = mix(middle, dark, 0.6);
                             dark = darker(dark, 0.1);
                           }
                           canvas.rect(area, vertical(rim, height - rim, {light, middle, dark}));
                           canvas.rect({rim, rim, area.width, area.height * 0.3f},
                                       white.fade(0.14));
                         },
                         {8, 0, 8, 0});
}

PictureRef itemFrame(int quality, float side) {
  return part("item/" + std::to_string(quality), {side, side}, [=](Canvas& canvas) {
    QualityColors colors = qualityColors(quality);
    // At a side of 90 the cut is 11.7 and the rim about 4; below 67 the rim stays at 3 so that it
    // doesn't vanish.
    float cut = side * 0.13f, rim = std::max(3.f, side * 0.045f);
    Rect area{0, 0, side, side}, ground = inner(area, rim);
    plate(canvas, {-1, 2, side + 2, side + 2}, cut, shadow.fade(0.55));
    plate(canvas, area, cut, vertical(0, side, {colors.light, colors.mid, colors.dark}),
          {abyss, 2.5});
    plate(canvas, ground, cut - 1,
          vertical(0, side, {colors.deep, mix(colors.deep, colors.dark, 0.75), colors.dark}));
    canvas.save();
    // The light reaches 0.62 of the side from its centre, beyond the frame, so it and the glints
    // are clipped to the ground.
    canvas.clip(cutCorners(ground, cut - 1));
    const double light = quality > 1 ? 0.6 : 0.15;  // a white glow would swallow a white icon
    // With look:: this is the light from the shapes, not the picture named glow below.
    look::glow(canvas, {side / 2, side * 0.62f}, side * 0.62f, colors.mid, light);
    canvas.polygon({{0, side * 0.62f}, {side, side * 0.12f}, {side, 0}, {0, 0}}, white.fade(0.06));
    for (float x : {0.1f, 0.2f, 0.3f})
      canvas.line({{side * x, side}, {side * (x + 0.5f), 0}}, {white.fade(0.035), 3});
    canvas.restore();
    // Comes after the clip is lifted and covers the seam between rim and ground.
    plate(canvas, inner(area, rim + 0.5f), cut - 1.5f, {}, {shadow.fade(0.55), 1});
  });
}

PictureRef itemSelection(float side) {
  return part("item/selected", {side, side}, [=](Canvas& canvas) {
    // An outline without a fill, 1 outside the frame with a cut 1 larger, so it fits round an
    // itemFrame of the same side.
    plate(canvas, {-1, -1, side + 2, side + 2}, side * 0.13f + 1, {}, {brass1, 3});
  });
}

PictureRef ribbon() {
  constexpr float width = 24, height = 20;
  return part("ribbon", {width, height},
              [](Canvas& canvas) {
                // The notch at the right is 5 deep and lies within the margin of 10, so it keeps
                // its shape when the ribbon grows.
                canvas.polygon(
                    {{0, 0}, {width, 0}, {width - 5, height / 2}, {width, height}, {0, height}},
                    vertical(0, height, {Color::hex(0xFF8470), Color::hex(0xD93631)}), {abyss, 2});
              },
              {6, 0, 10, 0});
}

PictureRef star(float size, bool lit) {
  std::vector<Color> unlit{Color::hex(0x3A4F66), Color::hex(0x22344A)};
  return icon("round-star", size, {lit ? brassShades : unlit, 1.6f, 0});
}

PictureRef glow() {
  // The haze fades to nothing at 64, just where the picture ends. White leaves the colour to a
  // tint.
  return engine::painted("glow", {128, 128},
                         [](Canvas& canvas) { haze(canvas, {64, 64}, 64, white); });
}

}  // namespace look::picture
