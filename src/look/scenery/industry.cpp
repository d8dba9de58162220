/*
 * Draws industrial scenery such as a refinery, mines and workshops, one function per kind, and
 * hands the functions out by name through a table. They place blocks, cylinders and shared props
 * like pipes and heaps on an Iso; none of them reads its Grandeur argument. Iso paints later
 * shapes over earlier ones, so the order of calls is the depth order: far bodies before near ones,
 * doors and windows after their wall. Bodies on the ground start at z 5, so one of height 18 ends
 * at 23 and its roof must start there.
 */
#include <algorithm>
#include <cmath>

#include "look/scenery/buildings.h"
#include "look/scenery/props.h"

namespace look {

namespace {

// The outline runs up the left side, down the right side and back along the front of the foot; in
// another order the polygon would cross itself. The mouth comes last because it covers the body's
// straight upper edge.
void coolingTower(Iso& iso, float x, float y) {
  constexpr int steps = 16;
  constexpr float height = 64;
  Point foot = Iso::at(x, y, 5);
  // Half the width at a part of the height: 30 at the foot, narrowest with about 17.7 near 0.65,
  // then 20 at the top. The front arc repeats the 30 and the mouth the 20, so they must follow if
  // this curve changes.
  auto radius = [](float part) {
    return 16 + 14 * (1 - part) * (1 - part) * (1 - part) + 4 * part * part * part;
  };
  std::vector<Point> body;
  for (int i = 0; i <= steps; ++i) {
    float part = float(i) / steps;
    body.push_back({foot.x - radius(part), foot.y - part * height});
  }
  for (int i = steps; i >= 0; --i) {
    float part = float(i) / steps;
    body.push_back({foot.x + radius(part), foot.y - part * height});
  }
  for (int i = 1; i < steps; ++i) {
    float turn = i * 3.14159f / steps;
    body.push_back({foot.x + std::cos(turn) * 30, foot.y + std::sin(turn) * 14});
  }
  iso.ellipse({foot.x + 8, foot.y + 3}, 34, 15, rgb(0x06101C, 0.25));
  iso.polygon(
      body,
      linear(
          {foot.x - 30, 0}, {foot.x + 30, 0},
          {{0, rgb(0xC9D6E0)}, {0.35, rgb(0xF6FAFC)}, {0.65, rgb(0xA8BAC9)}, {1, rgb(0x4F657A)}}));
  Point top{foot.x, foot.y - height};
  iso.ellipse(top, 20, 9, vertical(top.y - 9, top.y + 9, {rgb(0x2E4254), rgb(0x5F778C)}),
              {rgb(0xF2F8FC), 1.6f});
  iso.mark(Mark::Kind::Smoke, {x, y, 5 + height}, rgb(0xEAF5FF));
}

void powerPlant(Iso& iso, Grandeur) {
  coolingTower(iso, -24, -24);
  coolingTower(iso, 24, -26);
  const Block hall{-36, 14, 5, 66, 28, 17};
  iso.shadow(hall, 0.3);
  iso.box(hall, rgb(0x7E93A6));
  iso.windows(hall, 6, 1, Glass::Cold);
  iso.flatRoof(hall, rgb(0x9DB1C2));
  // The hall ends at 22 and flatRoof adds a slab of 4, which puts the gear at 26.
  roofGear(iso, {-34, 16, 26, 60, 24, 0}, 31);
  for (float y : {20.0f, 34.0f}) {
    mast(iso, {42, y, 5}, 28, 2);
    iso.edge({{37, y, 29}, {47, y, 29}}, rgb(0xB9C9D8), 1.6f);
  }
  for (float side : {38.0f, 46.0f}) iso.edge({{side, 20, 29}, {side, 34, 29}}, rgb(0x26384A), 1);
}

void refinery(Iso& iso, Grandeur) {
  iso.shadow({-44, -44, 5, 84, 84, 30}, 0.3);
  struct Tank {
    float x, y, radius, height;
  };
  for (auto [x, y, r, h] : {Tank{-26, -26, 19, 34}, {20, -26, 19, 34}, {-26, 18, 16, 26}}) {
    iso.cylinder({x, y, 5}, r, h, rgb(0xC9D4DB), {{0.25f, 0.62f}, rgb(0xE08A3B), 3});
    Point top = Iso::at(x, y, 5 + h);
    iso.ellipse(top, r * 0.5f, r * 0.25f, {}, {rgb(0x5C7082, 0.5), 1});
    iso.edge({{x + r * 0.4f, y + r * 0.9f, 5}, {x + r * 0.4f, y + r * 0.9f, 5 + h}},
             rgb(0x5C7082, 0.7), 1.6f);
  }
  pipe(iso, {{-26, 36, 9}, {14, 36, 9}, {14, 0, 9}}, rgb(0xD98C3B));
  // The stretch along x 20 runs through the ground plan of the house, which spans y 12 to 40. The
  // house is drawn afterwards and hides it there, so the pipe seems to go in.
  pipe(iso, {{-26, 42, 9}, {20, 42, 9}, {20, 0, 9}}, rgb(0xC9D4DB), 3);
  const Block house{14, 12, 5, 28, 28, 18};
  iso.box(house, tone::steel);
  iso.windows(house, 3, 1);
  iso.flatRoof(house, rgb(0x9DB1C2));
  iso.cylinder({44, -44, 5}, 4, 62, rgb(0x8EA2B3), {{0.4f, 0.7f}, tone::redCloth, 3});
  Point flame = Iso::at(44, -44, 68);
  iso.polygon(smooth({{flame.x - 5, flame.y},
                      {flame.x - 4, flame.y - 9},
                      {flame.x + 1, flame.y - 22},
                      {flame.x + 5, flame.y - 9},
                      {flame.x + 5, flame.y}}),
              vertical(flame.y - 20, flame.y + 2, {rgb(0xFFF1B0), rgb(0xFF9A3B), rgb(0xE2542B)}));
  iso.glow({flame.x, flame.y - 6}, 36, rgb(0xFF9A3B), 0.8);
  iso.mark(Mark::Kind::Lamp, {44, -44, 74}, rgb(0xFF9A3B));
}

void warehouse(Iso& iso, Grandeur) {
  iso.shadow({-46, -44, 5, 90, 84, 26});
  for (float y : {-46.0f, 2.0f}) {
    const Block hall{-46, y, 5, 88, 38, 13};
    iso.box(hall, rgb(0x8A9DAE));
    iso.windows(hall, 8, 1);
    iso.barrelRoof(hall, 16, y < 0 ? rgb(0x4E8F84) : rgb(0x4E7F9A));
    // The right wall gets lround(8 * 38 / 88) = 3 window columns. The door, 11 to 27 along the
    // wall, covers the middle one and clears the other two. Its top at 19 passes the wall's 18, so
    // it must follow the roof, whose end face starts there.
    iso.wallRight(42, y + 11, y + 27, 5, 19, rgb(0xFFD58A), rgb(0xB97429));
  }
  stack(iso, -40, 42, 5, rgb(0xC9A26B));
  stack(iso, -22, 42, 5, rgb(0xC9A26B));
}

void depot(Iso& iso, Grandeur) {
  constexpr Color colors[] = {rgb(0xC2503F), rgb(0x2F7FCB), rgb(0xD99A3B), rgb(0x3E9B6B),
                              rgb(0x7E93A6)};
  iso.shadow({-44, -40, 5, 88, 80, 24}, 0.25);
  // Rows go towards the viewer and layers upwards, so later containers may cover earlier ones.
  // Stacks are 1 to 3 high: row 0 gives 2, 1 and 3. The colour index changes by 2 between columns,
  // 3 between rows and 1 between layers, none a multiple of 5, so direct neighbours differ in
  // colour.
  for (int row = 0; row < 4; ++row)
    for (int column = 0; column < 3; ++column)
      for (int layer = 0; layer < 1 + (row + 2 * column + 1) % 3; ++layer)
        container(iso, {-46 + column * 31.0f, -46 + row * 21.0f, 5 + layer * 11.0f, 28, 14, 11},
                  colors[(column * 2 + row * 3 + layer) % 5]);
  truck(iso, -10, 40, rgb(0xD99A3B));
}

// A winding tower over the shaft, ore in heaps and on a belt.
void mine(Iso& iso, Color ore, Color house) {
  iso.face({{-46, -2, 5}, {46, -2, 5}, {46, 46, 5}, {-46, 46, 5}}, rgb(0x9C8663), rgb(0x8A7454));
  const Block hall{-46, -46, 5, 52, 36, 18};
  iso.shadow(hall, 0.3);
  iso.box(hall, house);
  iso.windows(hall, 5, 1);
  // A block of height 0 serves as the roof's base: it lies on the wall top at 23 and reaches two
  // units past the hall on each side, which makes the eaves.
  iso.gableRoof({-48, -48, 23, 56, 40, 0}, 13, darker(house, 0.25));
  float x = 26, y = -26, top = 62;
  iso.box({x - 13, y - 13, 5, 26, 26, 6}, rgb(0x5C7082));
  for (auto [dx, dy] : {std::pair{-11, -11}, {11, -11}, {-11, 11}, {11, 11}})
    iso.edge({{x + dx, y + dy, 11}, {x + dx * 0.3f, y + dy * 0.3f, top}},
             rgb(dx > 0 ? 0x8A6526 : 0xD99A3B), 2.8f);
  for (float z : {24.0f, 38.0f}) {
    // Follows the lean of the legs: 51 is their rise from 11 to 62, and 7.7 the way in from 11 to
    // 3.3. At z 24 this gives about 9. Changing top or the factor 0.3 means changing these
    // numbers.
    float r = 11 - (z - 11) / 51 * 7.7f;
    iso.edge({{x - r, y + r, z}, {x + r, y + r, z}, {x + r, y - r, z}}, rgb(0xC98A35), 2);
  }
  Point wheel = Iso::at(x, y, top + 4);
  iso.ellipse(wheel, 9, 10, rgb(0x26384A, 0.55), {rgb(0xE4EDF4), 2.2f});
  for (int i = 0; i < 3; ++i) {
    float turn = i * 1.047f + 0.3f, c = std::cos(turn) * 8, s = std::sin(turn) * 9;
    iso.line({{wheel.x - c, wheel.y - s}, {wheel.x + c, wheel.y + s}}, {rgb(0xE4EDF4, 0.8), 1});
  }
  iso.line({{wheel.x - 8, wheel.y - 4}, Iso::at(-4, -24, 34)}, {rgb(0x26384A), 1.2f});
  heap(iso, -28, 20, 14, ore, 5);
  iso.edge({{10, 10, 5}, {10, 10, 20}}, rgb(0x5C7082), 2.4f);
  iso.edge({{24, -12, 18}, {4, 18, 25}}, rgb(0x26384A), 7);
  for (int i = 0; i < 7; ++i) {
    // The lumps start 5 percent along the belt and advance by 15 percent of its run, a little
    // under two units above it. If the belt moves, these numbers must move too.
    Point p = Iso::at(23 - i * 3.0f, -10.5f + i * 4.5f, 20 + i * 1.1f);
    iso.ellipse(p, 2.8f, 2.2f, i % 2 ? ore : lighter(ore, 0.3));
  }
  heap(iso, 4, 27, 18, ore, 8);
  truck(iso, -28, 38, rgb(0xE0A63E));
  heap(iso, 34, 26, 10, ore, 3);
}

void ironMine(Iso& iso, Grandeur) { mine(iso, rgb(0xA9BCCB), rgb(0x7E93A6)); }
void copperMine(Iso& iso, Grandeur) { mine(iso, rgb(0xE08A5A), rgb(0x9A7B66)); }

// Crystals grow out of a rock with a tunnel below them.
void gemMine(Iso& iso, Grandeur) {
  iso.face({{-46, -46, 5}, {46, -46, 5}, {46, 46, 5}, {-46, 46, 5}}, rgb(0x8D97A3), rgb(0x7C8793));
  // Points are offsets on the sheet from the place 0, 0, 5, with y downwards, not scene places.
  // The gradient spans the same heights for all rocks, so separate pieces shade alike at equal
  // height.
  auto rock = [&](std::initializer_list<Point> points, Color color) {
    std::vector<Point> outline;
    Point foot = Iso::at(0, 0, 5);
    for (Point p : points) outline.push_back(foot + p);
    iso.polygon(outline, vertical(foot.y - 52, foot.y + 22,
                                  {lighter(color, 0.3), color, darker(color, 0.35)}));
  };
  // Here x and y are sheet offsets too, and lean moves the tip sideways. Two halves share the tip
  // and a ridge at 0.2 w. The width follows the height: 46 gives a crystal about 15.6 wide.
  auto crystal = [&](float x, float y, float height, float lean) {
    Point foot = Iso::at(0, 0, 5) + Point{x, y}, tip = foot + Point{lean, -height};
    float w = height * 0.17f;
    constexpr Color gem = rgb(0x55CBEA);
    iso.polygon({{foot.x - w, foot.y},
                 {tip.x - w, tip.y + w * 1.6f},
                 tip,
                 {tip.x + w * 0.2f, tip.y + w * 2},
                 {foot.x + w * 0.2f, foot.y + 2}},
                vertical(tip.y, foot.y, {rgb(0xE9FBFF), gem}));
    iso.polygon({{foot.x + w * 0.2f, foot.y + 2},
                 {tip.x + w * 0.2f, tip.y + w * 2},
                 tip,
                 {tip.x + w, tip.y + w * 1.6f},
                 {foot.x + w, foot.y}},
                vertical(tip.y, foot.y, {gem, rgb(0x1F6F9E)}));
  };
  iso.shadow({-34, -34, 5, 62, 60, 30});
  rock({{-52, 4},
        {-40, -22},
        {-18, -38},
        {6, -46},
        {24, -34},
        {44, -20},
        {54, 2},
        {20, 20},
        {-10, 20}},
       rgb(0x7C8597));
  crystal(-16, -28, 30, -6);
  crystal(14, -32, 34, 6);
  crystal(-1, -26, 46, 0);
  // The two front rocks meet along the edge from 2, -16 to 6, 18 and reuse corners of the back
  // rock. A corner moved in one outline has to move in the others, or the pieces no longer fit.
  rock({{-52, 4}, {-36, -14}, {-16, -26}, {2, -16}, {6, 18}, {-10, 20}}, rgb(0x96A0B2));
  rock({{2, -16}, {20, -24}, {42, -12}, {54, 2}, {20, 20}, {6, 18}}, rgb(0x677086));
  crystal(34, -10, 19, 5);
  crystal(-38, -4, 17, -4);
  Point mouth = Iso::at(0, 0, 5) + Point{-21, 5};
  iso.polygon({{mouth.x - 12, mouth.y + 4},
               {mouth.x - 11, mouth.y - 12},
               {mouth.x, mouth.y - 16},
               {mouth.x + 10, mouth.y - 6},
               {mouth.x + 11, mouth.y + 14}},
              vertical(mouth.y - 14, mouth.y + 14, {rgb(0x101826), rgb(0x6E4A22)}),
              {rgb(0xA0743E), 3});
  for (float side : {-3.0f, 3.0f})
    iso.edge({{-10 + side, 16, 5}, {-10 + side, 46, 5}}, rgb(0xC3D2DF), 1.4f);
  iso.box({-15, 32, 7, 10, 10, 6}, rgb(0x5C7082));
  heap(iso, -10, 36, 6, rgb(0x55CBEA), 6);
  heap(iso, 26, 30, 12, rgb(0x55CBEA), 2);
  iso.glow(Iso::at(0, 0, 44), 44, rgb(0x55CBEA), 0.35);
}

void siliconMine(Iso& iso, Grandeur) {
  constexpr Color green = rgb(0x58C46E);
  iso.face({{-46, 6, 5}, {46, 6, 5}, {46, 46, 5}, {-46, 46, 5}}, rgb(0xD8CFB4), rgb(0xC4B896));
  iso.shadow({-44, -44, 5, 84, 40, 40});
  const Block plant{-6, -44, 5, 48, 42, 26};
  for (float y : {-32.0f, -8.0f})
    iso.cylinder({-30, y, 5}, 12, 42, rgb(0xDCE6EC), {{0.2f, 0.85f}, green, 3});
  iso.box(plant, rgb(0xB9C9D2));
  iso.windows(plant, 5, 2, Glass::Cold);
  iso.flatRoof(plant, rgb(0xDCE6EC));
  for (int i = 0; i < 3; ++i)
    iso.face({{0, -40 + i * 12.0f, 36},
              {36, -40 + i * 12.0f, 36},
              {36, -32 + i * 12.0f, 39},
              {0, -32 + i * 12.0f, 39}},
             rgb(0x2F6FA8), rgb(0x173E66));
  // Starts on the near tank's lid at 5 + 42 = 47 and comes down on the roof slab at 5 + 26 + 4 =
  // 35, so both bodies are drawn before it.
  pipe(iso, {{-30, -8, 47}, {-30, -8, 52}, {-2, -20, 52}, {-2, -20, 35}}, green, 3);
  heap(iso, -22, 28, 16, rgb(0x86D67A), 4);
  heap(iso, 12, 24, 12, rgb(0x86D67A), 9);
  truck(iso, 8, 38, rgb(0x58C46E));
}

void oilWell(Iso& iso, Grandeur) {
  constexpr Color orange = rgb(0xE8913E);
  iso.face({{-46, -46, 5}, {46, -46, 5}, {46, 46, 5}, {-46, 46, 5}}, rgb(0x8A7C62), rgb(0x77694F));
  // Derrick
  float x = -26, y = -26;
  for (auto [dx, dy] : {std::pair{-13, -13}, {13, -13}, {-13, 13}, {13, 13}})
    iso.edge({{x + dx, y + dy, 5}, {x + dx * 0.2f, y + dy * 0.2f, 74}},
             dx > 0 ? rgb(0x8795A3) : rgb(0xDCE6EC), 2.4f);
  for (float z = 16; z < 70; z += 12) {
    // The legs' distance from the axis at z: 69 is their rise and 10.4 the way in from 13 to 2.6,
    // so z 16 gives about 11.3. A storey of 12 narrows it by 1.8, hence above. The last storey
    // starts at 64, and its slanted bars end at 76, the beacon's height.
    float r = 13 - (z - 5) / 69 * 10.4f, above = r - 1.8f;
    iso.edge({{x - r, y + r, z}, {x + r, y + r, z}, {x + r, y - r, z}}, rgb(0xB3C2CF), 1.6f);
    iso.edge({{x - r, y + r, z}, {x + above, y + above, z + 12}, {x + r, y - r, z}},
             rgb(0xB3C2CF, 0.7));
  }
  beacon(iso, {x, y, 76}, tone::redLight);
  iso.cylinder({26, -28, 5}, 14, 22, rgb(0xC9D4DB), {{0.25f, 0.75f}, orange, 2.6f});
  pipe(iso, {{-26, -10, 8}, {14, -10, 8}, {26, -14, 8}}, orange, 3);
  // Pump
  iso.shadow({-22, 14, 5, 50, 14, 24}, 0.3);
  iso.box({-26, 12, 5, 56, 18, 4}, rgb(0x5C7082));
  iso.box({-22, 14, 9, 14, 14, 10}, tone::blueCloth);
  for (float side : {13.0f, 29.0f})
    for (float foot : {-5.0f, 9.0f})
      iso.edge({{foot, side, 9}, {2, 21, 40}}, side < 20 ? darker(orange, 0.4) : orange, 3);
  iso.edge({{-20, 21, 35}, {26, 21, 47}}, darker(orange, 0.4), 7);
  iso.edge({{-20, 21, 37}, {26, 21, 49}}, lighter(orange, 0.25), 3.6f);
  iso.box({-26, 17, 22, 9, 8, 11}, rgb(0x3A4C5E));
  iso.face({{24, 21, 54}, {30, 21, 51}, {32, 21, 38}, {25, 21, 38}}, rgb(0xE2533F));
  iso.edge({{30, 21, 39}, {30, 21, 9}}, rgb(0xE4EDF4), 1.4f);
  for (int i = 0; i < 4; ++i)
    iso.cylinder({-34 + i * 9.0f, 42, 5}, 3.4f, 9, i % 2 ? rgb(0xC2503F) : rgb(0x3A6F9E),
                 {{0.5f}, rgb(0xDCE6EC), 1});
}

void partsWorks(Iso& iso, Grandeur) {
  iso.shadow({-44, -44, 5, 84, 60, 34});
  const Block hall{-44, -44, 5, 84, 34, 30}, annex{-44, -10, 5, 54, 40, 17};
  iso.box(hall, rgb(0x8C7B8F));
  iso.windows(hall, 8, 2);
  iso.flatRoof(hall, rgb(0xA99BB0));
  roofGear(iso, {-20, -42, 39, 56, 28, 0}, 44);
  chimney(iso, {-34, -34, 39}, 5.5f, 30, rgb(0x7E93A6));
  iso.box(annex, rgb(0x9A8A9C));
  iso.wallLeft(30, -36, -18, 5, 17, rgb(0xFFD58A), rgb(0xC9812B));
  // This block is the part of the annex from x -12 to its right wall at 10, so the left panes stay
  // clear of the door, which ends at -18. The right wall is still the whole one and gets lround(2
  // * 40 / 22) = 4 columns.
  iso.windows({-12, -10, 5, 22, 40, 17}, 2, 1, Glass::Cold);
  iso.gableRoof({-46, -12, 22, 58, 44, 0}, 12, rgb(0x5F7FA0));
  // A cog as the sign of the house
  Point sign = Iso::at(30, 14, 6);
  std::vector<Point> cog;
  // Of four points in a row two lie at 19 and two at 14, so 32 points make eight teeth. The
  // factors 1.1 and 0.55 flatten the wheel by half, like a circle on the ground.
  for (int i = 0; i < 32; ++i) {
    float turn = i * 0.19635f, r = i % 4 < 2 ? 19.0f : 14.0f;
    cog.push_back({sign.x + std::cos(turn) * r * 1.1f, sign.y + std::sin(turn) * r * 0.55f});
  }
  iso.polygon(cog, rgb(0xE0A63E), {rgb(0x7C5619), 1});
  iso.ellipse(sign, 7, 3.5f, rgb(0x64788C), {rgb(0x7C5619), 1});
  stack(iso, -40, 38, 5, rgb(0x5F7FA0));
  stack(iso, -22, 38, 5, rgb(0xC2503F));
  stack(iso, 20, 34, 5, rgb(0x5F7FA0));
}

void workshop(Iso& iso, Grandeur) {
  iso.shadow({-40, -40, 5, 74, 64, 26});
  const Block hall{-42, -42, 5, 80, 56, 18};
  iso.box(hall, rgb(0xB08A5E));
  for (float x : {-34.0f, -8.0f, 16.0f}) {
    iso.wallLeft(14, x, x + 16, 5, 18, rgb(0xFFE0A0), rgb(0xC9812B));
    iso.edge({{x, 14, 18.5f}, {x + 16, 14, 18.5f}}, rgb(0x4A3110), 2);
  }
  // No columns on the left wall, where the doors are; the right wall still gets one, the least
  // that windows passes on. The wall is 56 long and 56 % 5 is 1, so this pane is dark.
  iso.windows(hall, 0, 1);
  // Two roofs over one hall, from -44 to -14 and from -15 to 15. They overlap by one unit, so no
  // gap shows between them, and the near one covers the far one's eave.
  for (float y : {-44.0f, -15.0f})
    iso.gableRoof({-45, y, 23, 86, 30, 0}, 13, y < -20 ? rgb(0x4E7F9A) : rgb(0x5C8D9E));
  chimney(iso, {-30, -30, 30}, 4.5f, 22);
  for (int i = 0; i < 3; ++i)
    stack(iso, -44 + i * 17.0f, 26, 5, i == 1 ? rgb(0x2F7FCB) : rgb(0xC9A26B));
  stack(iso, -44, 26, 15, rgb(0xC2503F));
  iso.box({18, 26, 5, 22, 12, 9}, rgb(0x5C7082));
  iso.glow(Iso::at(28, 34, 16), 18, rgb(0xFFB95A), 0.7);
  for (int i = 0; i < 5; ++i)
    iso.edge({{-20 + i * 3.0f, 44, 5 + (i % 2) * 2.0f}, {14 + i * 3.0f, 44, 5 + (i % 2) * 2.0f}},
             rgb(i % 2 ? 0xC3D2DF : 0x93A7B8), 2.2f);
}

constexpr BuildingKind kinds[] = {
    {"power-plant", powerPlant}, {"refinery", refinery},
    {"warehouse", warehouse},    {"depot", depot},
    {"iron-mine", ironMine},     {"copper-mine", copperMine},
    {"gem-mine", gemMine},       {"silicon-mine", siliconMine},
    {"oil-well", oilWell},       {"parts-works", partsWorks},
    {"workshop", workshop},
};

}  // namespace

// The table has static storage, so the span stays valid for the whole run.
std::span<const BuildingKind> industryBuildings() { return kinds; }

}  // namespace look
