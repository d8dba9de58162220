/*
 * Paints the grounds behind banners and stages: a gradient, a glow, one motif chosen by its name,
 * and sparks over it. backdrop() does the whole and calls motif() for the middle layer; both get a
 * Motif from motifOf(), which holds the canvas, the measures, four tones and a running seed. A
 * draw from that seed moves it on, so the order and number of draws decide how a picture looks,
 * and the same Backdrop and size give the same picture. Nothing is clipped here, though many
 * shapes reach past the size, so callers set a clip where that matters.
 */
#include "look/festive/shapes.h"

namespace look::festive {
namespace {

// Paints one motif around the focus (x, y). Lengths are multiples of `unit`.
struct Motif {
  Canvas& canvas;
  const float width, height, x, y, unit;
  const Color light, mid, dark, deep;
  std::int64_t seed;

  // A number from 0 to 1, which depends only on the seed.
  float chance() {
    // A multiplicative generator modulo 2^31 - 1. A seed of 0 would stay 0 for good, hence the 13
    // that motifOf() adds. Backdrop seed 1 becomes 7932, the first step makes it 133313124, and
    // the result is about 0.062. Rounding to float can give exactly 1.
    seed = seed * 16807 % 2147483647;
    return float(double(seed) / 2147483647);
  }
  float between(float low, float high) { return low + chance() * (high - low); }

  void sunburst() {
    rays(canvas, {x, y}, std::max(width, height) * 0.9f, 18, light, 0.3);
    canvas.circle({x, y}, 78 * unit, {}, {light.fade(0.4), 1.5f});
    // A tick at every 6 degrees; each fifth starts further in, at 82 instead of 88, and so is
    // longer.
    for (int i = 0; i < 60; ++i) {
      const float angle = float(i) * fullTurn / 60;
      canvas.line({polar({x, y}, 92 * unit, angle), polar({x, y}, (i % 5 ? 88 : 82) * unit, angle)},
                  {light.fade(0.45), 1.5f});
    }
  }

  void sea() {
    const float horizon = y + 6 * unit, sun = x + 44 * unit;
    canvas.rect({0, 0, width, horizon},
                vertical(0, horizon, {mid.fade(0), mid.fade(0.55), light.fade(0.85)}));
    glow(canvas, {sun, horizon}, 150 * unit, mid, 0.7);
    // The sun reaches 26 units below the horizon. The water is painted later and covers that part,
    // so it seems to set.
    canvas.circle({sun, horizon - 10 * unit}, 36 * unit, lighter(light, 0.4));
    // The draws stand in a braced list, which is evaluated from left to right. As plain arguments
    // of a call they would have no fixed order, and the clouds could differ between compilers.
    for (int i = 0; i < 7; ++i) {
      canvas.roundRect({between(-40, width), horizon - between(24, 84) * unit,
                        between(60, 150) * unit, 5 * unit},
                       2.5f * unit, light.fade(0.22));
    }
    for (float island = 0; island < width; island += between(70, 190) * unit) {
      canvas.polygon({{island - 50 * unit, horizon},
                      {island - 12 * unit, horizon - between(8, 22) * unit},
                      {island + 24 * unit, horizon - 12 * unit},
                      {island + 60 * unit, horizon}},
                     mix(dark, mid, 0.25));
    }
    canvas.rect({0, horizon, width, height - horizon},
                vertical(horizon, height, {mix(mid, dark, 0.4), dark, deep}));
    // `near` is 0 at the horizon and 1 at the lower edge. Squaring it crowds the glints towards
    // the horizon: 0.5 lies a quarter of the way down. The first 26 form the sun's path, which
    // widens from 50 to 140 units; the 24 taken off make up for bars that grow to the right.
    // Either case takes one draw for `left`, so moving the limit of 26 leaves the later numbers as
    // they are.
    for (int i = 0; i < 70; ++i) {
      const float near = chance();
      const bool glitters = i < 26;
      const float left = glitters ? sun + (between(-0.5f, 0.5f) * (50 + 90 * near) - 24) * unit
                                  : between(0, width);
      canvas.rect({left, horizon + 2 + near * near * (height - horizon),
                   between(10, 44) * unit * (0.5f + near), 1 + near * 1.4f},
                  light.fade(glitters ? 0.6 - near * 0.35 : 0.16));
    }
  }

  void peaks() {
    canvas.circle({x, y - 8 * unit}, 66 * unit,
                  vertical(y - 74 * unit, y + 58 * unit, {light.fade(0.85), mid.fade(0.1)}));
    // From far to near. Nearer ranges are darker and lower, with sizes of 96, 70 and 44 units, so
    // the far peaks stay visible above them.
    for (int range = 0; range < 3; ++range) {
      const Color rock = mix(mix(mid, dark, 0.45), deep, range * 0.42);
      const float size = float(96 - range * 26) * unit;
      // A mountain is 2.2 sizes wide and the next follows after 1.3 at most, so the feet overlap
      // without gaps. Starting left of the edge and ending beyond the right one fills both
      // corners.
      for (float at = -between(0, 50) * unit; at < width + size; at += between(0.7f, 1.3f) * size) {
        const float top = height - size * between(0.75f, 1.3f);
        const Point foot{at - size * 1.1f, height};
        canvas.polygon({foot, {at, top}, {at + size * 1.1f, height}}, rock);
        // The lit left flank, which fades out towards the foot and is weaker on nearer ranges.
        canvas.polygon({{at, top}, {at + size * 0.16f, (top + height) / 2}, {at, height}, foot},
                       vertical(top, height, {light.fade(0.6 - range * 0.22), light.fade(0)}));
      }
    }
  }

  void city() {
    for (float angle : {-2.2f, -1.75f, -1.15f}) {
      // The lamps stand apart in the direction in which they lean, at -72, -18 and 54 units from
      // the focus, so the beams fan out.
      const Point lamp{x + (angle + 1.6f) * 120 * unit, height};
      canvas.polygon({lamp, polar(lamp, height * 1.6f, angle - 0.07f),
                      polar(lamp, height * 1.6f, angle + 0.07f)},
                     vertical(0, height, {light.fade(0.04), light.fade(0.4)}));
    }
    // The far row is painted first and is mostly taller, 54 to 112 units against 22 to 64, so it
    // shows above the near one.
    for (bool isNear : {false, true}) {
      for (float left = -8; left < width;) {
        const float wide = between(18, 38) * unit;
        const float top = height - (isNear ? between(22, 64) : between(54, 112)) * unit;
        canvas.rect({left, top, wide, height - top},
                    isNear ? mix(deep, dark, 0.25) : mix(dark, mid, 0.12));
        windows({left, top, wide, height - top}, light.fade(isNear ? 0.75 : 0.25));
        left += wide + 2 * unit;
      }
    }
  }

  void windows(Rect house, Color lit) {
    // A house 30 units wide has three columns, at 4, 11 and 18. A number is drawn for dark windows
    // too, and a little under half of them are lit.
    for (float floor = house.y + 6 * unit; floor < height; floor += 9 * unit)
      for (float at = 4 * unit; at < house.width - 5 * unit; at += 7 * unit)
        if (chance() > 0.55f) canvas.rect({house.x + at, floor, 3 * unit, 4 * unit}, lit);
  }

  void radar() {
    const Point centre{x, y};
    for (float at = 0; at < std::max(width, height); at += 32) {
      canvas.rect({at, 0, 1, height}, light.fade(0.1));
      canvas.rect({0, at, width, 1}, light.fade(0.1));
    }
    for (int i = 1; i < 7; ++i)
      canvas.circle(centre, float(i) * 42 * unit, {}, {light.fade(0.42 - i * 0.05), 1.5f});
    // The wedges share one edge and grow by 0.06 each, so 14 layers lie next to the bright line
    // and a single one at the far end. That makes the fading trail of the sweep.
    for (int i = 1; i <= 14; ++i) {
      canvas.polygon(
          {centre, polar(centre, width, -2.5f), polar(centre, width, -2.5f - 0.06f * float(i))},
          mid.fade(0.04));
    }
    canvas.line({centre, polar(centre, width, -2.5f)}, {light.fade(0.7), 2});
  }

  void fireworks() {
    const Color colors[] = {light, Color::hex(0xFFD86A), Color::hex(0x8FE8FF)};
    for (int burst = 0; burst < 7; ++burst) {
      // A burst keeps to its own seventh of the width, and odd ones hang a third of the height
      // lower, so neighbours stay apart.
      const Point centre{(float(burst) + between(0.3f, 0.7f)) * width / 7,
                         (float(burst % 2) * 0.34f + between(0.2f, 0.4f)) * height};
      const float size = between(22, 48) * unit;
      glow(canvas, centre, size * 1.3f, mid, 0.5);
      for (int i = 0; i < 18; ++i) {
        const float angle = float(i) * fullTurn / 18, reach = size * (i % 2 ? 1 : 0.72f);
        canvas.polygon({polar(centre, size * 0.15f, angle), polar(centre, reach, angle - 0.04f),
                        polar(centre, reach, angle + 0.04f)},
                       colors[burst % 3].fade(0.6));
        canvas.circle(polar(centre, reach + 4 * unit, angle), 1.3f * unit, colors[burst % 3]);
      }
    }
    pennants();
  }

  void pennants() {
    const Color colors[] = {mid, palette::brass3, light};
    // Positions on the rope count in pennants. A width of 520 at unit 1 gives 20 of them, with the
    // rope lowest at 5 and 15, in two swags. A width under 13 units rounds to 0; the loop then
    // doesn't run, and rope() doesn't divide by it.
    const float count = std::round(width / (26 * unit));
    const auto rope = [&](float at) {
      return Point{at * width / count, 2 + std::abs(std::sin(at / count * fullTurn)) * 14 * unit};
    };
    for (int i = 0; i < int(count); ++i) {
      const Point left = rope(float(i) + 0.1f), right = rope(float(i) + 0.9f);
      canvas.polygon({left, right, (left + right) * 0.5f + Point{0, 17 * unit}}, colors[i % 3]);
      canvas.line({rope(float(i)), rope(float(i + 1))}, {deep, 1.5f});
    }
  }

  void speed() {
    // The chevron at the focus is the strongest, at 0.42, and the one at -6 is down to 0.06. One
    // more to the left would have no strength at all.
    for (int i = -6; i < 3; ++i) {
      const float tip = x + float(i) * 62 * unit, tail = tip - height * 0.4f, wide = 34 * unit;
      canvas.polygon({{tail, 0},
                      {tail + wide, 0},
                      {tip + wide, height / 2},
                      {tail + wide, height},
                      {tail, height},
                      {tip, height / 2}},
                     mid.fade(0.42 - std::abs(i) * 0.06));
    }
    for (int i = 0; i < 22; ++i) {
      const float end = between(0, width), length = between(40, 150) * unit;
      // The gradient spans exactly the length of the streak, clear at its tail and bright at its
      // right end, which gives the direction.
      canvas.rect({end - length, between(0, height), length, between(1, 3)},
                  linear({end - length, 0}, {end, 0}, {{0, light.fade(0)}, {1, light.fade(0.55)}}));
    }
  }

  void comb() {
    const float size = 22 * unit;
    for (int column = 0; float(column) * size * 1.5f < width + size; ++column) {
      for (int line = 0; float(line) * size * 1.732f < height + size * 2; ++line) {
        const Point centre{float(column) * size * 1.5f,
                           (float(line) - float(column % 2) / 2) * size * 1.732f};
        const float near =
            std::max(0.1f, 1 - std::hypot(centre.x - x, centre.y - y) / (300 * unit));
        std::array<Point, 6> corners;
        for (std::size_t i = 0; i < corners.size(); ++i)
          corners[i] = polar(centre, size - 2, float(i) * fullTurn / 6);
        // The product of two draws is mostly small, so a few cells stand out among dim ones.
        // `near` weakens them away from the focus, down to a tenth from 270 units on.
        canvas.polygon(corners, mid.fade(chance() * chance() * 0.6 * near),
                       {light.fade(0.36 * near), 1.2f});
      }
    }
  }
};

// The words that a Backdrop may name. A new painter needs a row here to be reached.
constexpr std::pair<std::string_view, void (Motif::*)()> motifs[] = {
    {"rays", &Motif::sunburst}, {"sea", &Motif::sea},     {"peaks", &Motif::peaks},
    {"city", &Motif::city},     {"radar", &Motif::radar}, {"fireworks", &Motif::fireworks},
    {"speed", &Motif::speed},   {"comb", &Motif::comb}};

Motif motifOf(Canvas& canvas, Size size, const Backdrop& backdrop) {
  const auto& [light, mid, dark, deep] = backdrop.colors;
  // The values follow the order of the members in Motif. The floor of 0.1 for the unit matters:
  // several loops advance by multiples of it and would not end at 0, and comb() and pennants()
  // divide by it.
  return {canvas,
          size.width,
          size.height,
          backdrop.focus.x,
          backdrop.focus.y,
          std::max(backdrop.unit, 0.1f),
          light,
          mid,
          dark,
          deep,
          7919 * std::abs(std::int64_t(backdrop.seed)) + 13};
}

}  // namespace

// A name that isn't in the table paints nothing, so backdrop() then shows its ground, glows and
// sparks alone.
void motif(Canvas& canvas, Size size, const Backdrop& backdrop) {
  Motif motif = motifOf(canvas, size, backdrop);
  for (const auto& [known, paint] : motifs)
    if (known == backdrop.motif) (motif.*paint)();
}

void backdrop(Canvas& canvas, Size size, const Backdrop& backdrop) {
  const auto& [colors, name, focus, unit, seed] = backdrop;
  const auto& [light, mid, dark, deep] = colors;
  canvas.rect({0, 0, size.width, size.height},
              vertical(0, size.height, {deep, mix(deep, dark, 0.8), dark}));
  glow(canvas, focus, 230 * unit, mid, 0.75);
  motif(canvas, size, backdrop);
  glow(canvas, focus, 90 * unit, light, 0.3);
  // Serves just as a source of numbers. It starts again from the seed, so the sparks stay in place
  // however many draws the motif has taken.
  Motif sparks = motifOf(canvas, size, backdrop);
  for (int i = 0; i < 14; ++i) {
    const Point at{focus.x + sparks.between(-165, 165) * unit, sparks.between(0, size.height)};
    glow(canvas, at, sparks.between(2, 6) * unit, light, 0.9);
  }
}

}  // namespace look::festive
