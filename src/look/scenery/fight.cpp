/*
 * Paints the backdrops of a fight and the things that move or flash in front of them. Land and sea
 * share the evening sky, with the horizon a sixth of the way down, and then cover everything below
 * it with their own ground or water. What looks random comes from dice with constant seeds, so a
 * picture comes out the same whenever it is painted. Adding, dropping or reordering a roll
 * therefore changes everything drawn after it.
 */
#include "look/scenery/fight.h"

#include <algorithm>
#include <cmath>

#include "look/scenery/props.h"

namespace look {

namespace {

constexpr float turn = 6.2831853f;

void paintWaves(Canvas& canvas, Size size, float horizon) {
  Dice dice(21);
  for (int i = 0; i < 280; ++i) {
    // Squaring crowds the waves towards the horizon: a `near` of 0.5 lies only a quarter of the
    // way down. Width, swell and thickness grow with `near` too.
    float near = dice(), y = horizon + 4 + near * near * (size.height - horizon),
          x = dice(0, size.width);
    float half = dice(4, 17) * (0.4f + near);
    Color color = dice() > 0.45f ? rgb(0xA8E6EE) : rgb(0x062A48);
    canvas.moveTo({x - half, y});
    canvas.quadTo({x, y - 3 * near - 1}, {x + half, y});
    canvas.finish({}, {color.fade(dice(0.08f, 0.24f)), 1 + near});
  }
}

// Must come before the ground or water: the sun's disc hangs 30 below the horizon, and the
// caller's next rectangle cuts it off there.
void paintEvening(Canvas& canvas, Size size, float horizon, float sun) {
  canvas.rect({0, 0, size.width, horizon},
              vertical(0, horizon, {rgb(0x1A2340), rgb(0x4B3A58), rgb(0xB0624F), rgb(0xF2A65A)}));
  glow(canvas, {sun, horizon - 4}, 260, rgb(0xFFB45A), 0.75);
  canvas.circle({sun, horizon - 4}, 34, rgb(0xFFE9B0));
  // `i * 2 % 5` runs 0, 2, 4, 1, 3, so neighbouring clouds hang at clearly different heights.
  for (int i = 0; i < 5; ++i)  // clouds lit from below
    canvas.ellipse({size.width * (0.1f + 0.2f * i), horizon * (0.3f + 0.13f * (i * 2 % 5))},
                   60 - i * 5.0f, 4, rgb(0xFFC08A, 0.2));
  // Points are given as a share of the width and as a height above the horizon, where 1 means 62.
  auto hills = [&](std::initializer_list<Point> parts, Color top, Color foot) {
    std::vector<Point> points;
    for (Point p : parts) points.push_back({p.x * size.width, horizon - p.y * 62});
    canvas.polygon(points, vertical(horizon - 60, horizon, {top, foot}));
  };
  hills({{0, 0},
         {0, 0.2f},
         {0.09f, 0.6f},
         {0.17f, 0.3f},
         {0.27f, 0.95f},
         {0.36f, 0.34f},
         {0.45f, 0.5f},
         {0.53f, 0}},
        rgb(0x3D3350), rgb(0x5A4258));
  // This range starts at 0.78 and the other ends at 0.53, which leaves the sun at 0.67 free
  // between them.
  hills({{0.78f, 0}, {0.87f, 0.45f}, {0.94f, 0.24f}, {1, 0.6f}, {1, 0}}, rgb(0x4B3A54),
        rgb(0x5A4258));
}

struct Soil {
  Color grass, earth;
  bool hasTrees;
  std::optional<Color> leaves = {};  // green without it
};
// A landscape without a case of its own gets green grass and trees.
Soil soilOf(Landscape landscape) {
  switch (landscape) {
    case Landscape::Desert:
      return {rgb(0xC49A5C), rgb(0x96683C), false};
    case Landscape::Snow:
      return {rgb(0xA9BED2), rgb(0x6F859C), true};
    case Landscape::Fog:
      return {rgb(0x4F665F), rgb(0x5E5E54), true};
    case Landscape::Ash:
      return {rgb(0x5A4E50), rgb(0x8A4A32), false};
    case Landscape::Autumn:
      return {rgb(0xA88848), rgb(0x86643C), true, rgb(0xC8692C)};
    case Landscape::Salt:
      return {rgb(0xD8CEC2), rgb(0xA89684), false};
    case Landscape::Heights:
      return {rgb(0x84866F), rgb(0x8C8478), true};
    case Landscape::Dusk:
      return {rgb(0x6A5C50), rgb(0x7A5C4C), false};
    default:
      return {rgb(0x557A48), rgb(0x8A7448), true};
  }
}

// Patches, tufts and craters, the smaller the farther they are.
void paintSoil(Canvas& canvas, Size size, float horizon, const Soil& soil) {
  Dice dice(33);
  // Picks a random place across the field at the given depth, squared as for the waves. It rolls
  // once, so callers roll their own sizes first.
  const auto spot = [&](float near) {
    return Point{dice(0, size.width), horizon + 8 + near * near * (size.height - horizon)};
  };
  for (int i = 0; i < 90; ++i) {
    const float near = dice(0.15f, 1), half = dice(40, 120) * (0.3f + near);
    const Color tone = i % 3 == 0   ? soil.earth
                       : i % 3 == 1 ? lighter(soil.grass, 0.2)
                                    : darker(soil.grass, 0.3);
    // Far patches are flatter as well as smaller, as ground seen at a low angle would be.
    canvas.ellipse(spot(near), half, half * 0.22f * near, tone.fade(0.2));
  }
  for (int i = 0; i < 16; ++i) {
    const float near = dice(0.3f, 1), half = dice(12, 24) * (0.3f + near);
    const Point at = spot(near);
    // A crater is a rim, a dark hole and a lighter floor. The floor sits slightly lower, so the
    // dark shows mostly along the far edge.
    canvas.ellipse(at, half * 1.3f, half * 0.55f, soil.earth.fade(0.5));
    canvas.ellipse(at, half, half * 0.4f, darker(soil.earth, 0.55).fade(0.7));
    canvas.ellipse(at + Point{0, half * 0.12f}, half * 0.75f, half * 0.25f,
                   darker(soil.earth, 0.25).fade(0.8));
  }
  for (int i = 0; i < 320; ++i) {
    const float near = dice(0.1f, 1), high = 2 + 6 * near;
    const Point at = spot(near);
    const Color tone = i % 2 ? lighter(soil.grass, 0.35) : darker(soil.grass, 0.45);
    // Where trees grow, four of five marks are tufts of two blades, 256 in all; the rest, and all
    // marks on bare soil, are flat specks.
    if (soil.hasTrees && i % 5 != 0)
      canvas.line({at + Point{-high / 2, -high}, at, at + Point{high / 3, -high}},
                  {tone.fade(0.4), 0.6f + near});
    else
      canvas.ellipse(at, high * 0.6f, high * 0.3f, tone.fade(0.4));
  }
}

}  // namespace

engine::PictureRef fightLand(Size size, Landscape landscape) {
  const auto name = "fight/land/" + std::to_string(int(landscape));
  return engine::painted(name, size, [=](Canvas& canvas) {
    const float horizon = size.height / 6;
    const Soil soil = soilOf(landscape);
    paintEvening(canvas, size, horizon, size.width * 0.67f);
    canvas.rect(
        {0, horizon, size.width, size.height - horizon},
        vertical(horizon, size.height,
                 {mix(soil.grass, rgb(0xC9805A), 0.55), soil.grass, darker(soil.grass, 0.15),
                  darker(soil.grass, 0.35), darker(soil.grass, 0.55)}));
    paintSoil(canvas, size, horizon, soil);
    // On soil without trees the picture is finished here.
    if (!soil.hasTrees) return;
    // A line of trees in the distance, and single ones at the edges of the field.
    Iso iso(&canvas);
    Dice dice(5);
    // Each tree stands 0.35 lower than the one before, so later ones cover earlier ones and the
    // row gains some depth.
    for (std::uint32_t i = 0; i < 46; ++i) {
      const float x = dice(0, size.width);
      tree(iso, {x, horizon + 3 + float(i) * 0.35f}, dice(0.4f, 0.6f), i, soil.leaves);
    }
    for (std::uint32_t i = 0; i < 10; ++i) {
      // Even trees are mirrored to the right edge. An x from -6 to 16 lets some be cut off by the
      // border, and the middle stays free for the fight.
      const float x = dice(-6, 16), y = size.height * (0.45f + 0.012f * float(i));
      tree(iso, {i % 2 ? x : size.width - x, y}, dice(1, 1.4f), i, soil.leaves);
    }
  });
}

engine::PictureRef fightSea(Size size) {
  return engine::painted("fight/sea", size, [size](Canvas& canvas) {
    float horizon = size.height / 6, sun = size.width * 0.67f;
    paintEvening(canvas, size, horizon, sun);
    canvas.rect(
        {0, horizon, size.width, size.height - horizon},
        vertical(horizon, size.height,
                 {rgb(0x7A5A66), rgb(0x2F6485), rgb(0x1A6088), rgb(0x124A70), rgb(0x0C3152)}));
    paintWaves(canvas, size, horizon);
    Dice dice(9);
    // The stripes fade by 0.0088 each, from 0.36 to about 0.017 at the fortieth. A longer row
    // needs a slower fade, or its opacity drops below zero.
    for (int i = 0; i < 40; ++i) {  // the sun on the water
      float half = dice(8, 40);
      canvas.rect({sun - half, horizon + 2 + i * 9.0f, half * 2, 2},
                  rgb(0xFFD38A, 0.36 - i * 0.0088));
    }
  });
}

Art fightTile(Side side) {
  return art(side == Side::Own ? "fight/tile/own" : "fight/tile/hostile", [side](Iso& iso) {
    Color color = side == Side::Own ? rgb(0x4FA8F0) : palette::red;
    constexpr float half = 56, arm = 20;
    iso.polygon(
        {Iso::at(-half, -half), Iso::at(half, -half), Iso::at(half, half), Iso::at(-half, half)},
        color.fade(0.14), {color.fade(0.55), 1.5f});
    // The signs pick a corner, and each bracket runs 20 along both of its sides: for (1, 1) from
    // (36, 56) over (56, 56) to (56, 36).
    for (auto [x, y] : {std::pair{-1, -1}, {1, -1}, {1, 1}, {-1, 1}})
      iso.edge({{x * (half - arm), y * half}, {x * half, y * half}, {x * half, y * (half - arm)}},
               lighter(color, 0.4), 3);
  });
}

engine::PictureRef tracer(Side side) {
  return engine::painted(
      side == Side::Own ? "fight/tracer/own" : "fight/tracer/hostile", {32, 80},
      [side](Canvas& canvas) {
        Color color = side == Side::Own ? rgb(0xFFB02E) : rgb(0xFF5A4A);
        Point tip{16, 14};
        // A kite that is clear at the tail, widest at `tip.y` and pointed above it. The widest
        // one, 7, ends at 14 - 11.9, about 2 below the upper edge.
        auto streak = [&](float half, Color light) {
          canvas.polygon(
              {{16, 80}, {16 - half, tip.y}, {16, tip.y - half * 1.7f}, {16 + half, tip.y}},
              vertical(80, tip.y, {light.fade(0), light}));
        };
        haze(canvas, tip, 16, color, 0.7);
        // From wide and faint to narrow and nearly white, so the core must come last.
        streak(7, color.fade(0.35));
        streak(4, color);
        streak(1.8f, rgb(0xFFFBE0));
      });
}

engine::PictureRef missile() {
  return engine::painted("fight/missile", {32, 84}, [](Canvas& canvas) {
    haze(canvas, {16, 56}, 16, rgb(0xFF9A3B), 0.9);
    // Painted from back to front: flame, fins, body, nose. Each part overlaps the one before by a
    // little and hides the joint.
    canvas.polygon({{11, 44}, {16, 82}, {21, 44}},
                   vertical(44, 80, {rgb(0xFFF3B8), rgb(0xFF9A3B), rgb(0xE2542B, 0)}));
    const Stroke rim{palette::abyss, 1.2f};
    canvas.polygon({{12, 32}, {5, 46}, {12, 44}}, rgb(0xC3D0DB), rim);
    canvas.polygon({{20, 32}, {27, 46}, {20, 44}}, rgb(0x7E93A6), rim);
    canvas.polygon(
        {{12, 14}, {20, 14}, {20, 45}, {12, 45}},
        linear({12, 0}, {20, 0}, {{0, rgb(0xFFFFFF)}, {0.5, rgb(0xDCE6EC)}, {1, rgb(0x8497A8)}}),
        rim);
    canvas.polygon(smooth({{12, 15}, {13, 7}, {16, 2}, {19, 7}, {20, 15}}),
                   linear({12, 0}, {20, 0}, {{0, rgb(0xFF7A66)}, {1, rgb(0xB3262A)}}), rim);
    canvas.rect({12, 28, 8, 3}, rgb(0xE23A36));
  });
}

engine::PictureRef muzzleFlash() {
  return engine::painted("fight/flash", {80, 80}, [](Canvas& canvas) {
    haze(canvas, {40, 52}, 28, rgb(0xFF9A3B), 0.85);
    auto flame = [&](float k, Color color) {
      // Flips y to point up and scales around the muzzle at (40, 54), so both flames share a foot.
      // The outer one ends at y 14, the inner one at about 29.
      auto p = [&](float x, float y) { return Point{40 + x * k, 54 - y * k}; };
      canvas.polygon({p(-5, -4), p(-9, 12), p(-4, 8), p(0, 40), p(4, 8), p(9, 12), p(5, -4)},
                     color);
    };
    flame(1, rgb(0xFF9A3B));
    flame(0.62f, rgb(0xFFF3B8));
  });
}

engine::PictureRef explosion(int frame) {
  return engine::painted(
      "fight/explosion/" + std::to_string(frame), {160, 160}, [frame](Canvas& canvas) {
        // Frame 0 is time 0.1 and frame 9 is time 1. Growth is fast at first and then slows: the
        // radius is already 21.7 in frame 0 and ends at 46.
        float time = (frame + 1.0f) / explosionFrames, grown = 1 - (1 - time) * (1 - time);
        float radius = 16 + 30 * grown;
        Point middle{80, 84};
        struct Layer {
          // Both are shares of the blast's radius: how far the puffs lie from the middle, and how
          // large they are.
          float reach, size;
          int puffs;
          Color color;
          float ends;  // the time by which it has burned out
        };
        // From the outside in, since later layers cover earlier ones. The hot core burns out
        // first, and the smoke, with an end beyond 1, is still there in the last frame.
        const Layer layers[] = {
            {1.02f, 0.42f, 13, rgb(0x23212B), 1.5f},  {0.84f, 0.4f, 12, rgb(0x7A1F1C), 1.05f},
            {0.74f, 0.38f, 12, rgb(0xD8431F), 0.95f}, {0.56f, 0.36f, 11, rgb(0xFF8A2E), 0.85f},
            {0.36f, 0.34f, 9, rgb(0xFFC547), 0.75f},  {0.16f, 0.3f, 6, rgb(0xFFF3B8), 0.62f}};
        // The limit keeps the strength above zero; the glow further down is guarded in the same
        // way.
        if (time < 0.8f) haze(canvas, middle, 72, rgb(0xFF7A2E), 0.7 * (0.85 - time));
        // Every frame starts from the same seed, so each puff and spark keeps its direction from
        // frame to frame instead of jumping about.
        Dice dice(17);
        for (const Layer& layer : layers) {
          // Full until about 44% of the layer's life, then falling to 0. In the last frame the
          // smoke still has 0.5 / 1.5 * 1.8 = 0.6.
          float left = std::clamp((layer.ends - time) / layer.ends * 1.8f, 0.0f, 1.0f);
          canvas.circle(middle, radius * layer.reach * 0.75f, layer.color.fade(left));
          for (int i = 0; i < layer.puffs; ++i) {
            float angle = i * turn / layer.puffs + dice(0, 0.5f),
                  away = radius * layer.reach * dice(0.55f, 1.05f);
            float size = radius * layer.size * dice(0.7f, 1.3f) * (0.35f + 0.65f * left);
            // Only the smoke layer reaches beyond 1, so only it drifts up, by about 21 in the last
            // frame.
            float rise = layer.reach > 1 ? radius * 0.2f + time * 12 : 0;
            // Tested after the rolls, not before: a burned-out puff must still use up its numbers,
            // or the later layers and sparks would shift between frames.
            if (left > 0)
              canvas.circle(
                  middle + Point{std::cos(angle) * away, std::sin(angle) * away * 0.86f - rise},
                  size, layer.color.fade(std::min(1.0f, left * 1.3f)));
          }
        }
        if (time < 0.6f) glow(canvas, middle, radius, rgb(0xFFE9A0), 0.9 - time);
        for (int i = 0; i < 24; ++i) {
          float angle = dice(0, turn), away = radius * dice(0.9f, 1.3f) * (0.5f + time),
                length = radius * dice(0.12f, 0.4f) * (1.1f - time);
          Point way{std::cos(angle), std::sin(angle) * 0.9f};
          // Two of three are bright streaks, the third a dark fragment. Both fade to nothing by
          // time 1.
          if (i % 3)
            canvas.line({middle + way * away, middle + way * (away + length)},
                        {(i % 2 ? rgb(0xFFE08A) : rgb(0xFF9A4A)).fade(1 - time * time), 2.5f});
          else
            canvas.circle(middle + way * away, 1.5f + dice(0, 2), rgb(0x14161E, 1 - time * time));
        }
      });
}

}  // namespace look
