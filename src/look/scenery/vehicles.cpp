#include "look/scenery/vehicles.h"

#include <cmath>

#include "look/scenery/props.h"

namespace look {

namespace {

// A ship's outline at some height, from the stern along the left side to the bow and back.
std::vector<Point> outline(const Hull& ship, float z, float margin, float bowRise = 0) {
  const Block& b = ship.body;
  bool near = ship.heading == Bow::Near;
  float stern = near ? b.x - margin * 0.5f : b.right() + margin * 0.5f;
  float shoulder = near ? b.right() - ship.bow : b.x + ship.bow;
  float cheek = near ? b.right() - ship.bow * 0.35f : b.x + ship.bow * 0.35f;
  float tip = near ? b.right() + margin * 1.4f : b.x - margin * 1.4f;
  float middle = b.y + b.depth / 2, half = b.depth / 2 + margin;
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

  std::vector<Point> water = outline(ship, b.z, -1), deck = outline(ship, b.top(), 0, 3);
  constexpr Color keel = rgb(0x8E2F33);
  float keelHeight = 2.5f;
  // The strips between water and deck that face the viewer.
  auto strip = [&](int from, int to, double light) {
    Point down{0, keelHeight};
    Color top = light > 0 ? lighter(ship.side, light) : darker(ship.side, -light);
    float high = std::min(deck[from].y, deck[to].y), low = std::max(water[from].y, water[to].y);
    iso.polygon({water[from], water[to], deck[to], deck[from]},
                vertical(high, low, {top, darker(top, 0.35)}));
    iso.polygon({water[from], water[to], water[to] - down, water[from] - down},
                light > 0 ? keel : darker(keel, 0.25));
  };
  strip(0, 1, 0.16);
  if (ship.heading == Bow::Near) {
    strip(1, 2, 0.04);
    strip(2, 3, -0.1);
  } else {
    strip(1, 2, 0.22);
    strip(2, 3, 0.28);
    strip(6, 0, -0.3);
  }
  auto [high, low] = std::minmax({deck[0].y, deck[3].y, deck[6].y});
  iso.polygon(deck, vertical(high, low, {lighter(ship.deck, 0.16), ship.deck}),
              {rgb(0xEAF5FF, 0.45), 1});
}

void jet(Iso& iso, Place middle, float length, float turn, Color color) {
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

void helicopter(Iso& iso, Point at, float length, Color color) {
  float k = length / 100;
  auto p = [&](float x, float y) { return Point{at.x + x * k, at.y + y * k}; };
  auto body = [&](std::span<const Point> points, double light) {
    Color tone = light > 0 ? lighter(color, light) : darker(color, -light);
    iso.polygon(
        points,
        vertical(at.y - 18 * k, at.y + 17 * k, {lighter(tone, 0.4), tone, darker(tone, 0.45)}),
        {palette::abyss, 1.6f * k});
  };
  auto tube = [&](std::initializer_list<Point> points, float width) {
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
  tube({p(-30, 23), p(14, 28)}, 2);
  tube({p(-16, 13), p(-18, 24)}, 1.6f);
  tube({p(6, 13), p(5, 27)}, 1.6f);
  tube({p(4, -20), p(4, -28)}, 2.4f);
  tube({p(-52, -31), p(60, -26)}, 1.4f);
  tube({p(-22, -23), p(30, -34)}, 1.2f);
}

void rotorBlur(Iso& iso, Point hub, float radius) {
  iso.ellipse(hub, radius, radius * 0.15f, rgb(0xEAF5FF, 0.2), {rgb(0xEAF5FF, 0.4), 1});
  iso.ellipse(hub, radius * 0.6f, radius * 0.08f, rgb(0xEAF5FF, 0.14));
}

void patrolBoat(Iso& iso, Place stern, Color color) {
  hull(iso, {{stern.x, stern.y, stern.z, 48, 18, 8}, 18, color, lighter(color, 0.3)});
  const Block cabin{stern.x + 9, stern.y + 4, stern.z + 8, 18, 10, 8};
  iso.box(cabin, lighter(color, 0.45));
  iso.windows(cabin, 4, 1, Glass::Cold);
  mast(iso, {cabin.x + 5, cabin.y + 5, cabin.top()}, 12);
}

void destroyer(Iso& iso, Color color) {
  Color house = lighter(color, 0.3);
  hull(iso, {{-76, -17, 0, 152, 34, 14}, 52, color, lighter(color, 0.2)});
  auto gun = [&](float x, float facing) {
    iso.cylinder({x, 0, 14}, 7, 6, lighter(color, 0.12));
    for (float y : {-2.0f, 2.0f})
      iso.edge({{x + facing * 5, y, 18}, {x + facing * 24, y, 20}}, darker(color, 0.5), 2.4f);
  };
  gun(-58, -1);
  const Block deckHouse{-40, -11, 14, 62, 22, 11}, bridge{-10, -9, 25, 26, 18, 12};
  iso.shadow(deckHouse, 0.25);
  iso.box(deckHouse, house);
  iso.windows(deckHouse, 9, 1, Glass::Cold);
  iso.cylinder({-26, 0, 25}, 6, 12, darker(color, 0.1), {{0.8f}, palette::red, 2.5f});
  iso.box(bridge, lighter(house, 0.15));
  iso.wallLeft(9, -9, 15, 30, 34, rgb(0xD8F6FF), rgb(0x4FA8D0));
  iso.wallRight(16, -8, 8, 30, 34, rgb(0x8DDCF0), rgb(0x2C86A8));
  mast(iso, {0, 0, 37}, 30, 2.2f, rgb(0xD8E3EC));
  iso.edge({{-7, 0, 56}, {7, 0, 56}}, rgb(0xD8E3EC), 2);
  iso.edge({{-4, 0, 50}, {4, 0, 50}}, rgb(0xD8E3EC), 1.5f);
  beacon(iso, {0, 0, 67}, tone::redLight);
  gun(36, 1);
}

void carrier(Iso& iso, Color color) {
  Color deck = rgb(0x55697D);
  hull(iso, {{-125, -28, 0, 250, 56, 20}, 46, color, deck});
  float z = 20;
  // The runway slants over the deck; island and lifts stand on its far side.
  iso.face({{-123, 2, z}, {88, -12, z}, {96, 8, z}, {-123, 24, z}}, rgb(0x45586B));
  iso.edge({{-120, 2, z}, {88, -12, z}}, rgb(0xF2F8FC, 0.7), 1.3f);
  iso.edge({{-120, 24, z}, {96, 8, z}}, rgb(0xF2F8FC, 0.7), 1.3f);
  iso.edge({{-116, 13, z}, {104, -2, z}}, palette::brass3.fade(0.9), 1.6f, {9, 7});
  for (float x : {-80.0f, 30.0f})
    iso.face({{x, -25, z}, {x + 24, -25, z}, {x + 24, -13, z}, {x, -13, z}}, rgb(0x6F879B));
  const Block island{-30, -25, z, 46, 13, 17}, bridge{-20, -24, z + 17, 24, 11, 10};
  iso.shadow(island, 0.3);
  iso.box(island, rgb(0x8EA4B7));
  iso.windows(island, 7, 1, Glass::Cold);
  iso.box(bridge, rgb(0xA8BCCB));
  iso.windows(bridge, 5, 1, Glass::Cold);
  mast(iso, {-8, -19, z + 27}, 24, 2);
  iso.edge({{-14, -19, z + 44}, {-2, -19, z + 44}}, rgb(0xB9C9D8), 1.6f);
  beacon(iso, {-8, -19, z + 51}, tone::redLight, 10);
  for (float x : {-100.0f, -84.0f, -68.0f}) jet(iso, {x, -16, z}, 15, 0.5f, rgb(0xA9BCCB));
  for (float x : {28.0f, 46.0f}) jet(iso, {x, 18, z}, 15, -0.4f, rgb(0xA9BCCB));
  jet(iso, {62, -3, z}, 16, -0.07f, rgb(0xC3D2DF));
  for (float x = -110; x < 90; x += 25) iso.ellipse(Iso::at(x, 27.5f, z), 1, 0.8f, rgb(0xFFE9A0));
}

}  // namespace look
