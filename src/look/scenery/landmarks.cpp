/*
 * Draws nine landmarks from simple solids, lines and flat outlines, and finds them by name. Each
 * landmark is one function that paints into an Iso, and the table after them pairs it with its
 * name and with whether it floats. A caller looks an entry up with landmark(), checks it for
 * nullptr and passes it to landmarkArt(), which hands the function to art() under a name of its
 * own. Later calls paint over earlier ones, so the order of the lines within a function matters.
 */
#include "look/scenery/landmarks.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "look/scenery/props.h"
#include "look/scenery/vehicles.h"

namespace look {
namespace {

constexpr Color sand = rgb(0xD9BE8C), rust = rgb(0x8C5A3C);

void lighthouse(Iso& iso) {
  iso.ellipse({0, 0}, 44, 21, rgb(0x7C838F));
  iso.shadow({-14, -14, 0, 28, 28, 60});
  iso.box({10, -18, 0, 26, 22, 14}, rgb(0xE8E2D4));
  iso.gableRoof({10, -18, 14, 26, 22, 0}, 10, tone::brick);
  // Each part starts where the one below it ends: the tower reaches 74, the gallery 74 + 4 = 78
  // and the lamp room 78 + 12 = 90, where the dome sits. A change to one height has to move every
  // part above it.
  iso.cylinder({0, 0, 0}, 13, 74, rgb(0xF2EEE6), {{0.25f, 0.55f, 0.85f}, tone::redCloth, 11});
  iso.cylinder({0, 0, 74}, 15, 4, rgb(0x3A4C5E));
  // The glow comes before the lamp room, so that it lies behind the room instead of washing over
  // it.
  iso.glow(Iso::at(0, 0, 86), 40, tone::warmLight, 0.8);
  iso.cylinder({0, 0, 78}, 8, 12, rgb(0xFFE9A6));
  iso.dome({0, 0, 90}, 9, tone::redCloth);
}

// The bow and the stern of a freighter that broke on the rocks.
void wreck(Iso& iso) {
  iso.ellipse({-8, 4}, 74, 26, rgb(0xD9F3EF, 0.35));
  // This half ends at x = -64 + 46 = -18 and the other begins at 8, which leaves a gap of 26
  // between them. Both start below 0, so they seem to lie in the water.
  hull(iso, {{-64, -12, -2, 46, 26, 20}, 0, rust, rgb(0x6E5B4C)});
  iso.box({-58, -6, 18, 20, 16, 16}, rgb(0xB9A58E));
  iso.windows({-58, -6, 18, 20, 16, 16}, 2, 1, Glass::Cold);
  mast(iso, {-48, 2, 34}, 26, 2, rust);
  hull(iso, {{8, -8, -6, 34, 24, 18}, 26, rust, rgb(0x6E5B4C)});
  iso.edge({{20, 4, 12}, {34, 4, 38}}, rust, 3);
  iso.edge({{34, 4, 38}, {44, 4, 14}}, rgb(0x3A2A20), 1);
}

void ruins(Iso& iso) {
  iso.ellipse({0, 4}, 66, 30, rgb(0x8F7D5C, 0.5));
  iso.box({-38, -38, 0, 76, 76, 6}, darker(sand, 0.15));
  const auto column = [&](float x, float y, float height) {
    iso.cylinder({x, y, 6}, 6, height, sand, {{0.94f}, lighter(sand, 0.3), 4});
  };
  column(-28, -28, 44);
  column(0, -28, 44);
  // The beam rests on the first two columns: they stand on the floor at 6 and are 44 high, so
  // their tops are at 50. It spans x from -36 to 8 and so covers both columns, which reach from
  // -34 to 6.
  iso.box({-36, -35, 50, 44, 14, 7}, lighter(sand, 0.15));
  column(28, -28, 26);
  column(-28, 0, 34);
  column(28, 4, 12);
  column(-28, 28, 16);
  iso.box({-4, 6, 6, 26, 10, 8}, darker(sand, 0.1));
  column(26, 28, 40);
}

void volcano(Iso& iso) {
  constexpr Color rock = rgb(0x5A4A4A), lava = rgb(0xFF7A2E);
  iso.ellipse({8, 2}, 120, 32, rgb(0x140C0C, 0.4));
  // These are points of the flat picture, where y grows downward, not places on the ground. The
  // rim lies near y = -105, and the crater, the glow and the lava streams are placed to match it.
  const std::vector<Point> cone = {{-112, 0}, {-76, -34}, {-48, -74}, {-28, -104}, {26, -106},
                                   {50, -70}, {82, -30},  {116, 0},   {60, 18},    {-50, 18}};
  iso.polygon(cone, linear({-100, 0}, {110, 0},
                           {{0, lighter(rock, 0.3)}, {0.45, rock}, {1, darker(rock, 0.5)}}));
  iso.glow({0, -106}, 60, lava, 0.7);
  iso.ellipse({-1, -105}, 27, 9, darker(rock, 0.6));
  iso.ellipse({-1, -103}, 20, 6, lava);
  iso.line({{-6, -100}, {-12, -74}, {-2, -52}, {-16, -26}, {-10, -4}}, {lava, 6, true});
  iso.line({{8, -100}, {18, -70}, {30, -48}}, {lava, 4, true});
  // A mark only notes a place and a color; the moving puffs are added by standing() in motion.cpp.
  iso.mark(Mark::Kind::Smoke, {-50, -50, 62}, rgb(0x6A6068));
}

void derrick(Iso& iso) {
  iso.box({-24, -24, 0, 48, 48, 4}, rgb(0x8A7A62));
  iso.shadow({-18, -18, 4, 36, 36, 50}, 0.25);
  constexpr float foot = 18, head = 5, height = 86;
  const auto leg = [&](float x, float y) {
    iso.edge({{x * foot, y * foot, 4}, {x * head, y * head, height}}, tone::steel, 3);
  };
  // This leg comes before the rings and the other three after them, so the rings pass in front of
  // this one and behind the others.
  leg(-1, -1);
  for (float part = 0.12f; part < 0.95f; part += 0.2f) {
    // The same straight line from foot to head that the legs follow, so the corners of a ring lie
    // on the legs. At part 0.52, half is 18 - 13 * 0.52 = 11.24 and z is 4 + 82 * 0.52 = 46.64.
    const float half = foot + (head - foot) * part, z = 4 + (height - 4) * part;
    iso.edge(
        {{-half, -half, z}, {half, -half, z}, {half, half, z}, {-half, half, z}, {-half, -half, z}},
        lighter(tone::steel, 0.2), 1.6f);
  }
  leg(1, -1);
  leg(-1, 1);
  leg(1, 1);
  iso.box({-7, -7, height, 14, 14, 5}, tone::crane);
  iso.cylinder({34, -4, 0}, 14, 20, rgb(0xC7CED6), {{0.5f}, tone::redCloth, 3});
  beacon(iso, {0, 0, height + 8}, tone::redLight);
}

void chimneys(Iso& iso) {
  iso.shadow({-44, -30, 0, 88, 60, 30});
  const Block hall{-44, -26, 0, 88, 46, 26};
  iso.box(hall, tone::brick);
  iso.windows(hall, 6, 1);
  iso.gableRoof(hall, 14, rgb(0x5E6672));
  chimney(iso, {-30, -22, 20}, 8, 66);
  chimney(iso, {2, -22, 20}, 8, 78);
  chimney(iso, {32, -22, 20}, 7, 56);
}

void windmills(Iso& iso) {
  const auto mill = [&](float x, float y, float height, float turn) {
    iso.ellipse(Iso::at(x, y), 9, 4, rgb(0x06101C, 0.3));
    mast(iso, {x, y, 0}, height, 4, rgb(0xEEF3F7));
    const Point hub = Iso::at(x, y, height);
    for (int blade = 0; blade < 3; ++blade) {
      // The blades stand a third of a turn apart. An angle of 0 points straight up, because y
      // grows downward: at 0.3 the tip lies about 10 to the right of the hub and 32 above it.
      const float angle = turn + float(blade) * 2.0944f;
      iso.line({hub, hub + Point{std::sin(angle), -std::cos(angle)} * 34},
               {rgb(0xFFFFFF), 3.4f, true});
    }
    iso.ellipse(hub, 4, 4, rgb(0xC7D3DD));
  };
  mill(-40, -10, 74, 0.3f);
  mill(6, -26, 82, 1.1f);
  mill(34, 22, 68, 0.8f);
}

void iceberg(Iso& iso) {
  iso.ellipse({0, 4}, 72, 22, rgb(0xD9F3EF, 0.5));
  iso.polygon({{-62, 4}, {-44, -30}, {-26, -42}, {-8, -78}, {10, -52}, {4, -10}, {-10, 12}},
              vertical(-78, 12, {rgb(0xFFFFFF), rgb(0xCFE9F4)}));
  // The shaded face shares four corners with the bright one and overlaps it a little, so no gap
  // can show along the ridge. Move a shared corner in both lists.
  iso.polygon({{-8, -78}, {10, -52}, {30, -46}, {58, 2}, {24, 14}, {-10, 12}, {4, -10}},
              vertical(-78, 14, {rgb(0xBFE0EF), rgb(0x7FB8D4)}));
}

void rocket(Iso& iso) {
  pad(iso, 40, 0);
  iso.shadow({-10, -10, 5, 20, 20, 60});
  const Block tower{-26, -20, 5, 14, 14, 92};
  iso.box(tower, tone::steel);
  // Five arms, at heights 20 to 84, reach from the side of the tower at x = -12 to the rocket. The
  // body is painted after them and hides their ends.
  for (float z = 20; z < 90; z += 16) iso.edge({{-12, -13, z}, {0, -4, z}}, tone::crane, 2.4f);
  iso.cylinder({4, 4, 10}, 11, 74, rgb(0xEEF1F5), {{0.2f, 0.8f}, tone::redCloth, 6});
  // The body starts at 10 and is 74 high, so the nose begins at 84. The offsets added to this
  // point are in the flat picture.
  const Point nose = Iso::at(4, 4, 84);
  iso.polygon({nose + Point{-10, 0}, nose + Point{0, -26}, nose + Point{10, 0}, nose + Point{0, 5}},
              tone::redCloth);
  beacon(iso, {-19, -13, 100}, tone::redLight);
}

// Names have to be unique, since the search stops at the first match and the name also becomes
// part of the picture's name. An entry without a third value does not float.
constexpr Landmark all[] = {
    {"lighthouse", lighthouse}, {"wreck", wreck, true},     {"ruins", ruins},
    {"volcano", volcano},       {"derrick", derrick},       {"chimneys", chimneys},
    {"windmills", windmills},   {"iceberg", iceberg, true}, {"rocket", rocket}};

}  // namespace

const Landmark* landmark(std::string_view name) {
  // The name has to match exactly, including case. The result points into a constant table that
  // lives as long as the program, so callers may keep it and must not delete it.
  const auto* found = std::ranges::find(all, name, &Landmark::name);
  return found == std::end(all) ? nullptr : found;
}

Art landmarkArt(const Landmark& landmark) {
  return art("landmark/" + std::string(landmark.name), landmark.draw);
}

}  // namespace look
