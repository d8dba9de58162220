/*
 * Draws a ship's hull, a jet, a helicopter and a patrol boat out of flat polygons, lines and
 * ellipses. Nothing here sorts shapes by depth, so the order of the calls decides what covers
 * what. hull takes its water line and its deck from outline, and patrolBoat builds upon it; jet
 * and helicopter scale fixed tables of points to the length asked for.
 */
#include "look/scenery/vehicles.h"

#include <algorithm>
#include <cmath>

#include "look/scenery/props.h"

namespace look {

namespace {

// A ship's outline at some height, from the stern along the left side to the bow and back.
std::vector<Point> outline(const Hull& ship, float z, float margin, float bowRise = 0) {
  // Far swaps the ends: a body from -54 to 54 with a bow of 20 has its shoulder at 34 and its tip
  // at 54 when near, at -34 and -54 when far. The margin moves the sides in full, the stern by
  // half and the tip by 1.4 times; a negative one draws the shape in.
  const Block& b = ship.body;
  bool near = ship.heading == Bow::Near;
  float stern = near ? b.x - margin * 0.5f : b.right() + margin * 0.5f;
  float shoulder = near ? b.right() - ship.bow : b.x + ship.bow;
  float cheek = near ? b.right() - ship.bow * 0.35f : b.x + ship.bow * 0.35f;
  float tip = near ? b.right() + margin * 1.4f : b.x - margin * 1.4f;
  float middle = b.y + b.depth / 2, half = b.depth / 2 + margin;
  // hull relies on this order: 0 and 6 are the corners of the stern, 3 is the tip.
  return {Iso::at(stern, middle + half, z),
          Iso::at(shoulder, middle + half, z),
          Iso::at(cheek, middle + half * 0.62f, z + bowRise * 0.5f),
          Iso::at(tip, middle, z + bowRise),
          Iso::at(cheek, middle - half * 0.62f, z + bowRise * 0.5f),
          Iso::at(shoulder, middle - half, z),
          Iso::at(stern, middle - half, z)};
}

}  // namespace

void hull(Iso& iso, const Hull& ship) {
  const Block& b = ship.body;
  for (auto [margin, strength] : {std::pair{10.0f, 0.12}, {5.0f, 0.25}, {2.0f, 0.5}})
    iso.polygon(outline(ship, b.z, margin), rgb(0xDDFBFF, strength));

  // With the water line drawn in by 1, the walls lean outward toward the deck.
  std::vector<Point> water = outline(ship, b.z, -1), deck = outline(ship, b.top(), 0, 3);
  constexpr Color keel = rgb(0x8E2F33);
  float keelHeight = 2.5f;
  // Only walls that don't turn to the back are seen between water and deck.
  for (std::size_t i = 0; i < deck.size(); ++i) {
    std::size_t from = i, to = (i + 1) % deck.size();
    // A far bow mirrors the outline and so reverses its sense of turning on the screen. Swapping
    // the ends restores it, so walls that face the viewer run to the right for both headings and
    // the test below holds.
    if (ship.heading == Bow::Far) std::swap(from, to);
    Point along = deck[to] - deck[from];
    if (along.x <= 0) continue;
    // Screen y grows downward. A level wall along x falls by 1 in 2, which gives 0.5 and a color
    // lighter by 0.15; one along y gives -0.5 and is darker by 0.3.
    double slope = std::clamp(along.y / along.x, -1.0f, 1.0f);  // up toward the right is shade
    Color top = slope > 0 ? lighter(ship.side, slope * 0.3) : darker(ship.side, -slope * 0.6);
    float high = std::min(deck[from].y, deck[to].y), low = std::max(water[from].y, water[to].y);
    iso.polygon({water[from], water[to], deck[to], deck[from]},
                vertical(high, low, {top, darker(top, 0.35)}));
    Point up{0, -keelHeight};
    iso.polygon({water[from], water[to], water[to] + up, water[from] + up},
                slope > 0 ? keel : darker(keel, 0.3));
  }
  auto [high, low] = std::minmax({deck[0].y, deck[3].y, deck[6].y});
  iso.polygon(deck, vertical(high, low, {lighter(ship.deck, 0.16), ship.deck}),
              {rgb(0xEAF5FF, 0.45), 1});
}

void jet(Iso& iso, Place middle, float length, float turn, Color color) {
  // The body's table runs from -9 to 11, hence the 20. Heights aren't scaled, so the shadow stays
  // 2 below the wings at any length.
  float c = std::cos(turn), s = std::sin(turn), k = length / 20;
  auto shape = [&](std::initializer_list<Point> points, const Paint& fill, float z = 0) {
    std::vector<Point> flat;
    for (Point p : points)
      flat.push_back(Iso::at(middle.x + (p.x * c - p.y * s) * k, middle.y + (p.x * s + p.y * c) * k,
                             middle.z + z));
    iso.polygon(flat, fill);
  };
  std::initializer_list<Point> wings = {{4, 0},      {-4, 8.5f},     {-6.5f, 8.5f},
                                        {-5, 1.5f},  {-10, 4},       {-10, -4},
                                        {-5, -1.5f}, {-6.5f, -8.5f}, {-4, -8.5f}};
  shape(wings, rgb(0x030810, 0.35));
  shape(wings, color, 2);
  shape({{4, 0}, {-4, 8.5f}, {-6.5f, 8.5f}, {-5, 0}}, darker(color, 0.25), 2);
  shape({{11, 0}, {5, 1.6f}, {-9, 1.4f}, {-9, -1.4f}, {5, -1.6f}}, lighter(color, 0.45), 3);
  shape({{7, 0}, {4, 1}, {1, 0}, {4, -1}}, rgb(0x2C86A8), 3.5f);
}

void helicopter(Iso& iso, Point at, float length, Color color, Nose nose) {
  // Only x is mirrored, so the gradients, which run along y, serve both directions.
  float k = length / 100, way = nose == Nose::Left ? k : -k;
  auto p = [&](float x, float y) { return Point{at.x + x * way, at.y + y * k}; };
  auto body = [&](std::span<const Point> points, double light) {
    Color tone = light > 0 ? lighter(color, light) : darker(color, -light);
    iso.polygon(
        points,
        vertical(at.y - 18 * k, at.y + 17 * k, {lighter(tone, 0.4), tone, darker(tone, 0.45)}),
        {palette::abyss, 1.6f * k});
  };
  auto tube = [&](std::initializer_list<Point> points, float width) {
    // The wider dark line goes first and is left showing as a rim on both sides.
    iso.line(points, {palette::abyss, (width + 2) * k, true});
    iso.line(points, {rgb(0x9FB2C2), width * k, true});
  };
  // Far skid, tail, near skid, cabin.
  tube({p(-24, 19), p(16, 23)}, 1.6f);
  tube({p(-12, 12), p(-13, 20)}, 1.4f);
  tube({p(8, 12), p(8, 22)}, 1.4f);
  body(std::array{p(8, -9), p(56, -14), p(57, -9), p(12, 5)}, -0.05);
  body(std::array{p(50, -14), p(58, -30), p(64, -30), p(60, -8), p(54, -8)}, 0.1);
  iso.ellipse(p(60, -19), 9 * k, 10 * k, rgb(0xEAF5FF, 0.3), {rgb(0xEAF5FF, 0.5), 1 * k});
  body(smooth({p(-34, 2), p(-28, -9), p(-10, -16), p(10, -14), p(20, -6), p(18, 7), p(4, 14),
               p(-20, 13)}),
       0);
  body(smooth({p(-8, -14), p(0, -21), p(14, -20), p(20, -12), p(8, -11)}), -0.15);
  iso.polygon(smooth({p(-32, 1), p(-26, -8), p(-13, -13), p(-10, -2), p(-20, 4)}),
              vertical(at.y - 13 * k, at.y + 4 * k, {rgb(0xD8F6FF), rgb(0x57B4D8), rgb(0x1D5A86)}),
              {palette::abyss, 1.2f * k});
  iso.polygon({p(-6, -11), p(4, -11), p(4, 1), p(-7, 1)},
              vertical(at.y - 11 * k, at.y + k, {rgb(0xA9E6F5), rgb(0x2C6C92)}),
              {palette::abyss, 1 * k});
  iso.polygon(star(p(12, 0), 4.5f * k), rgb(0xFFF4CF, 0.9));
  // The near skid follows the cabin so that its struts cross in front; the far one was painted
  // before the cabin, which covers its upper ends.
  tube({p(-30, 23), p(14, 28)}, 2);
  tube({p(-16, 13), p(-18, 24)}, 1.6f);
  tube({p(6, 13), p(5, 27)}, 1.6f);
  tube({p(4, -20), p(4, -28)}, 2.4f);
  tube({p(-52, -31), p(60, -26)}, 1.4f);
  tube({p(-22, -23), p(30, -34)}, 1.2f);
  iso.ellipse(p(4, -28.5f), 62 * k, 9 * k, rgb(0xEAF5FF, 0.16), {rgb(0xEAF5FF, 0.3), k});
}

void patrolBoat(Iso& iso, Place stern, Color color) {
  // `stern` is the corner with the lowest x and y, not the middle of the stern. The cabin stands
  // on the deck, 8 above the water, and ends 27 along, before the bow starts to narrow at 30.
  hull(iso, {{stern.x, stern.y, stern.z, 48, 18, 8}, 18, color, lighter(color, 0.3)});
  const Block cabin{stern.x + 9, stern.y + 4, stern.z + 8, 18, 10, 8};
  iso.box(cabin, lighter(color, 0.45));
  iso.windows(cabin, 4, 1, Glass::Cold);
  mast(iso, {cabin.x + 5, cabin.y + 5, cabin.top()}, 12);
}

}  // namespace look
