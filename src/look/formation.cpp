/*
 * Paints the cards, tags and signs of a formation. Cards are built from the outside in: a shadow,
 * a plate with cut corners, then a smaller plate or a line inside it. The two kinds that show a
 * quality share `framed`, which paints the rim and then calls back for the content. Most pictures
 * go through `part`, which leaves room around them for shadows and outlines; the zone and the
 * power share go straight to the engine and fill their size to the edge.
 */
#include "look/formation.h"

namespace look::formation {

using namespace palette;
using picture::part;

namespace {

constexpr float cut = 12, rim = 4;

std::string nameOf(const std::string& what, int quality) {
  return "formation/" + what + "/" + std::to_string(quality);
}

// A raised rim in the colors of a quality around a ground, on which `within` paints.
void framed(Canvas& canvas, Size size, int quality, const Paint& ground,
            const std::function<void()>& within) {
  const QualityColors colors = qualityColors(quality);
  const Rect area{0, 0, size.width, size.height};
  // The order matters: the shadow lies 3 lower and shows only below the rim, and the ground then
  // covers all of the rim's plate but its outer 4.
  plate(canvas, {0, 3, size.width, size.height}, cut, shadow.fade(0.5));
  plate(canvas, area, cut, vertical(0, size.height, {colors.light, colors.mid, colors.dark}),
        {abyss, 2.5});
  // The inner cut is smaller because the plate is. With 9 the rim is about 3.5 thick across a
  // corner, close to the 4 along the sides; with 12 it would be more than 5.
  plate(canvas, inner(area, rim), cut - 3, ground);
  // The clip keeps `within` off the rim, so callers may paint across the whole card. It is called
  // before this returns, so it may refer to the caller's locals.
  canvas.save();
  canvas.clip(cutCorners(inner(area, rim), cut - 3));
  within();
  canvas.restore();
}

}  // namespace

PictureRef unitCard(int quality, Size size, float strip) {
  return part(
      nameOf("unit", quality) + "/" + std::to_string(int(strip)), size, [=](Canvas& canvas) {
        const QualityColors colors = qualityColors(quality);
        // `floor` is the upper edge of the strip, and the light and the shadow above are placed
        // from it. A height of 140 with a strip of 40 gives a floor at 100, the glow at 60 and the
        // shadow at 92.
        const float width = size.width, height = size.height, floor = height - strip;
        const Paint ground =
            vertical(0, height, {mix(colors.dark, navy7, 0.45), mix(colors.deep, navy9, 0.5), ink});
        framed(canvas, size, quality, ground, [&] {
          glow(canvas, {width / 2, floor * 0.6f}, 84, colors.mid, 0.5);
          canvas.polygon({{width / 2, 0}, {width, 0}, {width, height}, {width * 0.18f, height}},
                         white.fade(0.035));
          canvas.ellipse({width / 2, floor - 8}, width / 3, 12, shadow.fade(0.45));
          // Over the full width and down to the lower edge; the clip of `framed` cuts it to the
          // ground. It comes after the shadow, whose lower part reaches past the floor.
          canvas.rect({0, floor, width, strip}, dimmer);
          canvas.rect({0, floor, width, 1}, colors.mid.fade(0.8));
        });
      });
}

PictureRef emptyPlace(Size size) {
  return part("formation/empty", size, [=](Canvas& canvas) {
    const Rect area{0, 0, size.width, size.height};
    plate(canvas, area, cut, abyss.fade(0.6));
    // Set in by 1.5, the line of 2 stays within the plate.
    plate(canvas, inner(area, 1.5f), cut - 1, {}, {steel4.fade(0.7), 2});
  });
}

PictureRef placeTag() {
  return part("formation/tag", {34, 22}, [](Canvas& canvas) {
    // The cut upper left corner leans the same way as that of a card, and the right side slants in
    // by 10.
    canvas.polygon({{0, 7}, {7, 0}, {34, 0}, {24, 22}, {0, 22}},
                   vertical(0, 22, {brass3, brass4, brass5}));
  });
}

PictureRef addSign(float diameter) {
  const Size size{diameter, diameter};
  return part("formation/add", size, [=](Canvas& canvas) {
    // Everything but the outlines scales: a diameter of 40 gives a cross 18.4 wide with bars 4
    // thick.
    const float middle = diameter / 2, arm = diameter * 0.23f, thick = diameter * 0.1f;
    canvas.circle({middle, middle}, middle, vertical(0, diameter, {navy6, navy7}), {abyss, 2.5});
    canvas.circle({middle, middle}, middle - 2, {}, {green, 2});
    canvas.line({{middle - arm, middle}, {middle + arm, middle}}, {green, thick});
    canvas.line({{middle, middle - arm}, {middle, middle + arm}}, {green, thick});
  });
}

PictureRef carrierStrip(int quality, Size size) {
  return part(nameOf("carrier", quality), size, [=](Canvas& canvas) {
    const Paint sea = vertical(0, size.height,
                               {Color::hex(0x1D5A86), Color::hex(0x134066), Color::hex(0x0B2440)});
    framed(canvas, size, quality, sea, [&] {
      for (int wave = 0; wave < 9; ++wave) {
        // Three rows by turns, measured from the lower edge. Waves in the same row are 57 apart
        // and 22 long, so they never touch. The last one ends 180 from the left, however wide the
        // strip is.
        const float x = 6 + float(wave) * 19, y = size.height - 26 + float(wave % 3) * 8;
        canvas.line({{x, y}, {x + 22, y}}, {cyan.fade(0.25), 2});
      }
    });
  });
}

PictureRef enemyCard(Size size) {
  return part("formation/enemy", size, [=](Canvas& canvas) {
    const Rect area{0, 0, size.width, size.height};
    plate(canvas, {0, 3, size.width, size.height}, 9, shadow.fade(0.5));
    plate(canvas, area, 9,
          vertical(0, size.height,
                   {Color::hex(0x7A2A30), Color::hex(0x4A1A24), Color::hex(0x2C121C)}),
          {abyss, 2.5});
    plate(canvas, inner(area, 1.5f), 8, {}, {lighter(red, 0.4).fade(0.5), 1.5});
  });
}

PictureRef zone(Color light) {
  constexpr Size size{160, 64};
  // The three parts packed into one number, so that different colors get different names: 47, 134
  // and 216 become 0x2F86D8. The opacity is not in it.
  const int shade = light.r << 16 | light.g << 8 | light.b;
  return engine::painted(nameOf("zone", shade), size, [=](Canvas& canvas) {
    canvas.rect({0, 0, size.width, size.height},
                vertical(0, size.height,
                         {darker(light, 0.68), darker(light, 0.8).fade(0.9), ink.fade(0.4)}));
    glow(canvas, {size.width / 2, size.height / 3}, size.width * 0.6f, light, 0.22);
  });
}

PictureRef powerShare(BarKind kind) {
  constexpr Size size{8, 26};
  return engine::painted(nameOf("share", int(kind)), size,
                         [=](Canvas& canvas) {
                           canvas.rect({0, 0, size.width, size.height}, shadow.fade(0.6));
                           // The bar leaves 3 of the dark ground above and below. Its colors run
                           // over the bar's own height, not that of the picture.
                           canvas.rect({0, 3, size.width, size.height - 6},
                                       vertical(3, size.height - 3, barColors(kind)));
                         },
                         {2, 0, 2, 0});
}

PictureRef powerMark() {
  return part("formation/mark", {28, 30}, [](Canvas& canvas) {
    // Leans by 10 over its height, and is 4 taller than a power share, so it sticks out above and
    // below when centred on one.
    canvas.polygon({{10, 0}, {28, 0}, {18, 30}, {0, 30}}, brass3, {abyss, 2});
  });
}

}  // namespace look::formation
