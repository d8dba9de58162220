/*
 * Draws each building of the town by stacking shapes on an Iso canvas: shadow or ground first,
 * then walls, roofs and what stands on them. Later shapes cover earlier ones, so the order of the
 * calls is part of the picture. The builders keep no state of their own; a table at the end pairs
 * each one with a name, and townBuildings hands that table out. Heights are added up by hand from
 * a ground level of 5, so whoever makes a story taller must also raise everything that rests on
 * it.
 */
#include <array>
#include <cmath>

#include "look/scenery/buildings.h"
#include "look/scenery/props.h"

namespace look {

namespace {

// Hangs a pointed cloth from its upper corner. On the left wall it runs along x at a fixed y, on
// the right wall along y at a fixed x. The caller keeps it just off the wall: command passes 45
// for walls that end at -78 + 122 = 44.
void banner(Iso& iso, Place top, bool onLeft, Color color) {
  auto at = [&](float along, float down) {
    return onLeft ? Iso::at(top.x + along, top.y, top.z - down)
                  : Iso::at(top.x, top.y + along, top.z - down);
  };
  std::array cloth{at(0, 0), at(16, 0), at(16, 26), at(8, 32), at(0, 26)};
  // The shading runs in screen space, from the upper edge (corner 0) down to the tip (corner 3),
  // which hangs 32 below the top.
  iso.polygon(cloth, vertical(cloth[0].y, cloth[3].y, {lighter(color, 0.25), darker(color, 0.3)}),
              {palette::brass4, 1.4f});
  iso.polygon(star(at(8, 13), 5), palette::brass3);
}

// A story with lit windows and a brass line along its upper edge.
void storey(Iso& iso, const Block& block, Color color, int columns, int rows,
            Glass glass = Glass::Warm) {
  iso.box(block, color);
  // The windows keep 2 clear below and above, so a story of height 15 has a band of 11 for them; a
  // height of 4 or less would leave none.
  iso.windows({block.x, block.y, block.z + 2, block.width, block.depth, block.height - 4}, columns,
              rows, glass);
  // Three corners suffice, since only the upper edges of the two walls that face the viewer are
  // traced.
  iso.edge({{block.x, block.left(), block.top()},
            {block.right(), block.left(), block.top()},
            {block.right(), block.y, block.top()}},
           palette::brass4, 2.5f);
}

// The only builder here that heeds its size. Small stops after two stories, the larger sizes gain
// a third, and Great also gets a golden slab and a dome.
void command(Iso& iso, Grandeur size) {
  iso.face({{-112, -112, 5}, {112, -112, 5}, {112, 112, 5}, {-112, 112, 5}}, rgb(0x566C80),
           rgb(0x6B8298));
  iso.face({{-26, 70, 5}, {26, 70, 5}, {26, 124, 5}, {-26, 124, 5}}, rgb(0x8FA3B3), rgb(0x9FB2C0));
  iso.face({{70, -26, 5}, {124, -26, 5}, {124, 26, 5}, {70, 26, 5}}, rgb(0x8FA3B3), rgb(0x9FB2C0));
  groundRing(iso, {88, 88, 5}, 25, rgb(0xFFE6A0, 0.8), 2);
  groundStar(iso, {88, 88, 5}, 23, rgb(0xFFE6A0, 0.8));
  // The gap between -48 and 48 keeps the trees off the two paved ways, which reach from -26 to 26.
  for (float at : {-96.0f, -72.0f, -48.0f, 48.0f}) {
    tree(iso, Iso::at(at, 104, 5), 0.62f, 3);
    tree(iso, Iso::at(104, at, 5), 0.62f, 3);
  }
  // The shadow is as high as the stories below the slab: 50 when small, otherwise 50 + 26 = 76.
  iso.shadow({-92, -92, 5, 160, 160, size == Grandeur::Small ? 50.0f : 76.0f}, 0.34);

  storey(iso, {-92, -92, 5, 160, 160, 15}, rgb(0x74899C), 13, 1);
  storey(iso, {-78, -78, 20, 122, 122, 30}, rgb(0x8DA3B6), 9, 2);
  for (float at : {-62.0f, 12.0f}) {
    banner(iso, {at, 45, 49}, true, tone::blueCloth);
    banner(iso, {45, at, 49}, false, tone::blueCloth);
  }
  // From here on top is the height reached so far, and each layer must add its own before the next
  // is placed. A small building goes 50, 55, 75; the others 50, 76, 81, 101.
  float top = 50;
  if (size != Grandeur::Small) {
    storey(iso, {-64, -64, top, 84, 84, 26}, rgb(0xA2B6C7), 7, 2, Glass::Cold);
    top += 26;
  }
  iso.box({-68, -68, top, 92, 92, 5}, size == Grandeur::Great ? rgb(0xDFB04F) : rgb(0x9DB1C2));
  top += 5;
  for (auto [x, y] : {std::pair{-54.0f, 8.0f}, {8.0f, -54.0f}})
    iso.cylinder({x, y, top}, 6, 5, rgb(0x9FB2C2));
  iso.box({-46, -46, top, 46, 46, 20}, rgb(0x7F96AA));
  // Both window bands lie in the planes at 0, where the box from -46 with a width of 46 ends, and
  // stop 2 short of its corners.
  iso.wallLeft(0, -44, -2, top + 7, top + 14, rgb(0xA8EEFF), rgb(0x58C4E0));
  iso.wallRight(0, -44, -2, top + 7, top + 14, rgb(0x57C0DB), rgb(0x2C86A8));
  top += 20;
  if (size == Grandeur::Great) {
    iso.cylinder({-23, -23, top}, 17, 7, rgb(0xB7C8D6), {{0.5f}, palette::brass4, 2});
    iso.dome({-23, -23, top + 7}, 15, rgb(0xDFB04F));
    mast(iso, {-23, -23, top + 20}, 24, 2.4f, rgb(0xE8F0F6));
    // The beacon sits 1 above the mast, which starts at top + 20 and is 24 high.
    beacon(iso, {-23, -23, top + 45}, tone::redLight, 16);
  } else {
    mast(iso, {-24, -24, top}, 26, 2.4f);
    mast(iso, {-10, -36, top}, 16);
    beacon(iso, {-24, -24, top + 26}, tone::redLight, 16);
  }
  flagPole(iso, {96, 32, 5}, 46, tone::blueCloth);
  flagPole(iso, {32, 96, 5}, 46, tone::redCloth);
  for (auto [x, y] : {std::pair{110.0f, 0.0f}, {0.0f, 110.0f}}) streetLamp(iso, x, y);
  iso.glow(Iso::at(0, 0, 60), 130, rgb(0xFFD58A), 0.1);
}

void research(Iso& iso, Grandeur) {
  iso.shadow({-38, -38, 5, 76, 76, 32});
  const Block hall{-38, -38, 5, 76, 76, 18};
  iso.box(hall, rgb(0x8FA6BA));
  iso.windows(hall, 7, 1, Glass::Cold);
  iso.flatRoof(hall, rgb(0xA9BCCB));
  // A flat roof adds 4 to its block: the hall ends at 5 + 18 = 23, so whatever stands on it starts
  // at 27. The drum is 8 high and carries the dome at 35.
  iso.cylinder({0, 0, 27}, 28, 8, rgb(0xB7C8D6), {{0.5f}, rgb(0x53D9F0), 2.4f});
  iso.glow(Iso::at(0, 0, 46), 46, rgb(0x53D9F0), 0.3);
  iso.dome({0, 0, 35}, 25, rgb(0x54B8D8));
  mast(iso, {28, -28, 27}, 32);
  beacon(iso, {28, -28, 59}, tone::redLight, 10);
  iso.cylinder({-28, 30, 27}, 5, 9, rgb(0xC9D8E4));
  iso.cylinder({-16, 31, 27}, 4, 6, rgb(0xC9D8E4));
  tree(iso, Iso::at(-46, 47, 5), 0.5f, 3);
  tree(iso, Iso::at(-32, 48, 5), 0.42f, 3);
}

void academy(Iso& iso, Grandeur) {
  iso.shadow({-42, -34, 5, 84, 64, 34});
  iso.box({-44, -36, 5, 88, 72, 3}, rgb(0xB9C6CF));
  iso.box({-42, -34, 8, 84, 66, 3}, rgb(0xC8D3DA));
  const Block hall{-38, -30, 11, 76, 52, 24};
  iso.box(hall, rgb(0xD2C9B4));
  iso.wallLeft(22, -36, 36, 12, 33, rgb(0x6E5B3A), rgb(0x4A3B24));
  iso.wallLeft(22, -6, 6, 11, 26, rgb(0xFFD98A), rgb(0xD08A35));
  // Eight columns from -38 to about 38, the width of the hall. They stand at y 25, in front of the
  // wall at 22, and so come after the door; from 11 they rise 23 to meet the slab at 34.
  for (int i = 0; i < 8; ++i) {
    float x = -38 + i * 10.3f;
    iso.box({x, 25, 11, 4, 3.5f, 23}, rgb(0xF4ECD8));
  }
  iso.windowsRight(hall, 5, 1);
  iso.box({-41, -33, 34, 82, 64, 4}, rgb(0xE8DDC4));
  iso.gableRoof({-41, -33, 38, 82, 64, 0}, 22, rgb(0x9C3F3A));
  flagPole(iso, {0, 0, 59}, 28, tone::redCloth);
}

void radar(Iso& iso, Grandeur) {
  iso.shadow({-32, -32, 5, 64, 64, 40});
  const Block house{-32, -32, 5, 64, 64, 16};
  iso.box(house, rgb(0x7E93A6));
  iso.windows(house, 5, 1);
  iso.flatRoof(house, rgb(0x9DB1C2));
  roofGear(iso, {-30, 12, 25, 60, 18, 0}, 5);
  iso.cylinder({0, 0, 25}, 17, 7, rgb(0x9FB2C2), {{0.5f}, rgb(0xE0A63E), 2});
  // The dish is laid out in screen units around this point, where a smaller y is higher up.
  Point hub = Iso::at(0, 0, 42);
  iso.line({Iso::at(0, 0, 30), hub}, {rgb(0x5C7082), 7});
  auto dish = [&](float dx, float dy, float rx, float ry, const Paint& fill, const Stroke& rim) {
    iso.ellipse({hub.x + dx, hub.y + dy}, rx, ry, fill, rim, -0.55f);
  };
  // Back, face and inner ring share one tilt and shift up and to the left in turn, which gives the
  // dish its depth.
  dish(-5, -8, 37, 21, rgb(0x4F667B), {palette::abyss, 1});
  dish(-8, -11, 35, 19,
       linear({hub.x - 20, hub.y - 36}, {hub.x + 8, hub.y + 12},
              {{0, rgb(0x7F9BB2)}, {0.55, rgb(0xC9D8E4)}, {1, rgb(0xF6FBFF)}}),
       {rgb(0xEAF5FF), 1.2f});
  dish(-9, -14, 23, 12, {}, {rgb(0x3A5570, 0.35), 1});
  // The struts run from three points of the dish to the horn, and are drawn last because the horn
  // hangs in front of it.
  Point horn{hub.x - 24, hub.y - 42};
  for (Point rim :
       {Point{hub.x - 34, hub.y}, Point{hub.x + 18, hub.y - 26}, Point{hub.x - 8, hub.y - 12}})
    iso.line({rim, horn}, {rgb(0xD9E4EC), 1.4f});
  iso.ellipse(horn, 3.4f, 3.4f, palette::red);
  iso.glow(horn, 15, tone::redLight, 0.8);
}

void hospital(Iso& iso, Grandeur) {
  iso.shadow({-40, -40, 5, 80, 80, 34});
  const Block wing{-42, -42, 5, 84, 44, 20}, tower{-14, -38, 5, 52, 74, 32};
  iso.box(wing, rgb(0xB9C9D6));
  iso.windows(wing, 8, 1);
  iso.flatRoof(wing, rgb(0xD5E0E8));
  iso.box(tower, rgb(0xC9D6E0));
  iso.windows(tower, 5, 2, Glass::Cold);
  iso.flatRoof(tower, rgb(0xE4EDF4));
  float z = tower.top() + 4;
  // Ring and cross share the middle of the tower's roof: -14 + 52 / 2 = 12 and -38 + 74 / 2 = -1.
  // Each bar is 24 by 8.
  groundRing(iso, {12, -1, z}, 17, rgb(0xE2473F), 2.2f);
  iso.face({{8, -13, z}, {16, -13, z}, {16, 11, z}, {8, 11, z}}, rgb(0xE2473F));
  iso.face({{0, -5, z}, {24, -5, z}, {24, 3, z}, {0, 3, z}}, rgb(0xE2473F));
  iso.wallLeft(36, 4, 20, 5, 15, rgb(0xFFF6DC), rgb(0xE8C98A));
  iso.box({0, 36, 15, 24, 8, 2}, rgb(0xE2473F));
  truck(iso, -34, 30, rgb(0xF4FAFF));
}

// An open ring of seats around sand.
void arena(Iso& iso, Grandeur) {
  iso.shadow({-36, -36, 5, 72, 72, 24});
  iso.cylinder({0, 0, 5}, 42, 22, rgb(0xB8A27C), {{0.35f, 0.95f}, rgb(0xF2E3BE), 2});
  // The angles run from 0.12 to 3.04, just short of half a turn, so openings appear only on the
  // near side of the wall. Every third one is dark, beginning with the first.
  for (int i = 0; i < 13; ++i) {
    float turn = 0.12f + i * 0.243f, x = std::cos(turn) * 53.3f, y = std::sin(turn) * 26.7f;
    Point foot = Iso::at(0, 0, 12);
    iso.ellipse({foot.x + x, foot.y + y}, 2.6f, 5, rgb(i % 3 ? 0xFFD58A : 0x6E5B3A));
  }
  Point rim = Iso::at(0, 0, 27);
  constexpr Color rings[] = {rgb(0xD6C39C), rgb(0x9C3F3A), rgb(0xC9B48C), rgb(0x8C5F55)};
  // Each ring is smaller than the last and 2.5 lower on the screen, so the seats sink inward. The
  // sand continues the series at 4 * 2.5 = 10.
  for (int i = 0; i < 4; ++i) {
    float part = 0.94f - i * 0.11f;
    iso.ellipse({rim.x, rim.y + i * 2.5f}, 53.3f * part, 26.7f * part, rings[i],
                {rgb(0x06101C, 0.2), 1});
  }
  iso.ellipse({rim.x, rim.y + 10}, 27, 12,
              vertical(rim.y, rim.y + 22, {rgb(0xC7A66B), rgb(0xEBD6A4)}));
  iso.ellipse({rim.x, rim.y + 10}, 13, 5.6f, {}, {rgb(0xFFFFFF, 0.7), 1.3f});
  // The corner nearest the viewer gets no flag, which would stand before the seats. Only the
  // farthest has x equal to y, and so the red cloth.
  for (auto [x, y] : {std::pair{-27.0f, -27.0f}, {27.0f, -27.0f}, {-27.0f, 27.0f}})
    flagPole(iso, {x, y, 26}, 24, x == y ? tone::redCloth : tone::blueCloth);
}

void corpsHall(Iso& iso, Grandeur) {
  iso.shadow({-40, -40, 5, 80, 76, 44});
  iso.box({-44, -44, 5, 88, 84, 4}, rgb(0xB9C6CF));
  const Block wings{-40, -40, 9, 80, 70, 20}, middle{-18, -30, 9, 36, 64, 34};
  iso.box(wings, rgb(0x8FA3B5));
  iso.windows(wings, 9, 1);
  iso.gableRoof({-42, -42, 29, 84, 74, 0}, 17, rgb(0x3E6FA0));
  // Comes after the wings and their roof because it rises through them: it ends at 43, while their
  // walls end at 29.
  iso.box(middle, rgb(0xC2CFDA));
  iso.windowsRight({-18, -30, 27, 36, 64, 14}, 6, 1, Glass::Cold);
  iso.wallLeft(34, -7, 7, 9, 24, rgb(0xFFE6A0), rgb(0xC9812B));
  iso.flatRoof(middle, rgb(0xDFB04F));
  iso.polygon(star(Iso::at(0, 34, 34), 8), palette::brass3, {palette::brass7, 1});
  iso.cylinder({0, 2, 47}, 11, 8, rgb(0xC2CFDA));
  iso.dome({0, 2, 55}, 11, rgb(0x3E8AC8));
  flagPole(iso, {0, 2, 65}, 24, tone::blueCloth);
  for (float x : {-34.0f, 34.0f}) flagPole(iso, {x, 46, 5}, 30, tone::blueCloth);
}

// All builders share one signature so that they fit this table, even those that ignore the size.
// Only command gives a third value; the rest leave it at its default.
constexpr BuildingKind kinds[] = {
    {"command", command, 124}, {"research", research}, {"academy", academy},      {"radar", radar},
    {"hospital", hospital},    {"arena", arena},       {"corps-hall", corpsHall},
};

}  // namespace

// The span points into a constant with static storage, so it stays valid for the whole run.
std::span<const BuildingKind> townBuildings() { return kinds; }

}  // namespace look
