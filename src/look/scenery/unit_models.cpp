/*
 * Draws the fighting units in either heading. Each model is described once, front toward +x and
 * foot at 0, and Model mirrors and lifts every part on its way to the Iso canvas. Since later
 * shapes cover earlier ones, parts that lie along x go through Model::inTurn, which reverses them
 * for the far heading, while parts side by side along y keep one order, far to near. drawUnit is
 * the way in: it builds the Model and picks the drawing by kind and grade, leaving the lowest
 * grade to the shared props.
 */
#include "look/scenery/unit_models.h"

#include "look/scenery/props.h"

namespace look {
namespace {

constexpr Color rubber = rgb(0x2A3138), gunMetal = rgb(0x4A5866), beamLight = rgb(0x5FE8FF);
constexpr Color rocketWhite = rgb(0xE6EDF2), rocketRed = rgb(0xE23A36);

// A model is described with its front toward +x and its foot at height 0. This turns it round for
// the other heading and lifts it.
struct Model {
  // Held by reference, so a Model must not outlive the canvas. It is made for a single drawing.
  Iso& iso;
  Color color;
  // The factor for x is 1 when the front faces the viewer and -1 when it faces away. Lengths along
  // y are not mirrored.
  float way, z;

  Place at(float x, float y, float up) const { return {x * way, y, z + up}; }
  Point point(float x, float y, float up) const { return Iso::at(at(x, y, up)); }
  // A block is given by its low corner, so turning it round makes the old right end the new x:
  // from 22 with a width of 18 it reaches 40, and mirrored it starts at -40.
  Block block(Block b) const {
    return {way > 0 ? b.x : -b.right(), b.y, z + b.z, b.width, b.depth, b.height};
  }
  // Parts from the rear to the front; the farther ones are drawn first.
  void inTurn(std::vector<std::function<void()>> parts) const {
    // Works on its own copy of the list. The parts run before this returns, so they may capture
    // locals of the caller by reference.
    if (way < 0) std::ranges::reverse(parts);
    for (const auto& part : parts) part();
  }
  void soldier(float x, float y) const { rifleman(iso, at(x, y, 0), way, color); }
  void badge(float x, float y, float up, float radius) const {
    iso.polygon(star(point(x, y, up), radius), rgb(0xF4F0DC, 0.9));
  }
};

// ---- Tanks

// Tracks with skirts and a hull between them. Returns the height of its deck.
float trackedHull(const Model& m, float length, float width, float height) {
  // The hull is centered on 0, so -x is its front end. For a length of 62 and a width of 44, x is
  // -31, side 22 and each track 11 wide.
  const float x = -length / 2, side = width / 2, track = width / 4;
  wedge(m.iso, m.block({x, -side, 0, length, track, height * 0.6f}), -1, rubber);
  wedge(m.iso, m.block({x, side - track, 0, length, track, height * 0.6f}), -1, rubber);
  // The helper knows nothing of Model, so the lift has to be added here. The row is symmetric
  // about 0 and needs no mirroring.
  wheels(m.iso, side + 1, x + 5, -x - 5, int(length / 10), m.z + height * 0.3f, height * 0.29f);
  // Drawn after the tracks to hide their upper part: they reach 0.6 of the height, the skirts
  // begin at 0.5. The hull juts out 2 at both ends and 1 at both sides.
  wedge(m.iso, m.block({x - 2, -side - 1, height * 0.5f, length + 4, width + 2, height * 0.5f}), 3,
        m.color);
  // Seams follow the slope of the skirt, from side + 1 at its foot to side - 2 at deck height. The
  // bound of 4 before the front keeps a seam off the end: a length of 62 gives four, at -18.6,
  // -6.2, 6.2 and 18.6.
  for (float seam = x + length / 5; seam < -x - 4; seam += length / 5)
    m.iso.edge({m.at(seam, side + 1, height * 0.5f), m.at(seam, side - 2, height)},
               darker(m.color, 0.5).fade(0.7));
  for (float grille : {6.f, 10.f, 14.f})
    m.iso.edge({m.at(x + grille, -side / 2, height), m.at(x + grille, side / 2, height)},
               darker(m.color, 0.55), 1.8f);
  // Relative to the foot of the model, without z. Callers pass it to at, point or block, which add
  // the lift themselves.
  return height;
}

// Takes the body in the model's own coordinates and mirrors it here; a block that has been through
// m.block already would be turned twice.
void turret(const Model& m, Block body, float inset) {
  const Block placed = m.block(body);
  m.iso.shadow({placed.x, placed.y, placed.z, placed.width, placed.depth, 6}, 0.3);
  wedge(m.iso, placed, inset, lighter(m.color, 0.08));
}

void shieldTank(const Model& m) {
  // The plate starts at 33, just where the hull ends, so it must come before the hull when the
  // front faces away and after it otherwise.
  const auto plate = [&] {
    wedge(m.iso, m.block({33, -26, 1, 9, 52, 19}), 2.5f, lighter(gunMetal, 0.25));
    // The stripes are on the front face, so the loop ends at once when the tank faces away.
    for (float y = -20; y < 22 && m.way > 0; y += 10)
      m.iso.edge({m.at(41.5f, y, 4), m.at(40.5f, y + 4, 11)}, tone::crane, 3);
  };
  if (m.way < 0) plate();
  const float deck = trackedHull(m, 62, 44, 17);
  if (m.way > 0) plate();
  m.inTurn({[&] {
              turret(m, {-20, -16, deck, 36, 32, 14}, 3);
              m.iso.cylinder(m.at(-8, 4, deck + 14), 5, 3, darker(m.color, 0.1));
              m.badge(-2, 15, deck + 7, 4);
            },
            [&] {
              tube(m.iso, m.at(13, 0, deck + 8), m.at(40, 0, deck + 11), 7, m.color);
              tube(m.iso, m.at(35, 0, deck + 10.5f), m.at(42, 0, deck + 11.2f), 9, gunMetal);
            }});
}

// From rear to front: the box behind the turret, the turret, then the gun, whose root at 19 lies
// inside the turret's 24.
void battleTank(const Model& m) {
  const float deck = trackedHull(m, 78, 42, 14);
  m.inTurn({[&] { m.iso.box(m.block({-31, -11, deck + 2, 9, 22, 7}), darker(m.color, 0.25)); },
            [&] {
              turret(m, {-24, -16, deck, 48, 32, 10}, 5);
              m.iso.cylinder(m.at(-8, 4, deck + 10), 4.5f, 2.5f, darker(m.color, 0.1));
              tube(m.iso, m.at(-8, 4, deck + 14), m.at(6, 4, deck + 15), 1.6f, gunMetal);
              mast(m.iso, m.at(-17, -8, deck + 10), 20, 1, rgb(0xC3D2DF));
              m.badge(0, 14, deck + 5, 3.6f);
            },
            [&] {
              tube(m.iso, m.at(19, 0, deck + 5), m.at(72, 0, deck + 8), 4, m.color);
              // Sleeve and muzzle follow the barrel's own rise of 3 over 53. At 40 that is 5 + 21
              // * 3 / 53, or about 6.2; whoever moves the barrel must work these out again.
              tube(m.iso, m.at(40, 0, deck + 6.2f), m.at(49, 0, deck + 6.7f), 6.5f, m.color);
              tube(m.iso, m.at(66, 0, deck + 7.7f), m.at(73, 0, deck + 8), 6, gunMetal);
            }});
}

void beamTank(const Model& m) {
  const float deck = trackedHull(m, 84, 54, 20);
  // Lies on the slanted skirt, which leans from 28 at height 10 to 25 at height 20; halfway up, at
  // 15, that is 26.5.
  m.iso.edge({m.at(-36, 26.5f, 15), m.at(36, 26.5f, 15)}, beamLight, 1.6f);
  const auto reactor = [&] {
    for (float y : {-12.f, 12.f}) {
      m.iso.cylinder(m.at(-32, y, deck), 6, 17, gunMetal, {{0.35f, 0.7f}, beamLight, 2});
      m.iso.glow(m.point(-32, y, deck + 17), 12, beamLight, 0.6);
    }
  };
  const auto tower = [&] {
    turret(m, {-23, -20, deck, 46, 40, 15}, 5);
    turret(m, {-15, -11, deck + 15, 24, 22, 7}, 3);
    m.iso.dome(m.at(-3, 0, deck + 22), 6, beamLight);
    m.badge(0, 18, deck + 7, 4.5f);
  };
  const auto emitters = [&] {
    for (float y : {-7.f, 7.f}) {
      tube(m.iso, m.at(18, y, deck + 8), m.at(68, y, deck + 11), 6, gunMetal);
      // The bright rings climb 0.06 for each unit of x, as the barrel does (3 over 50), and are
      // thicker than it, so they wrap around it.
      for (float x : {34.f, 44.f, 54.f})
        tube(m.iso, m.at(x, y, deck + 7 + x * 0.06f), m.at(x + 2.5f, y, deck + 7.1f + x * 0.06f), 8,
             beamLight);
      m.iso.glow(m.point(69, y, deck + 11), 13, beamLight, 0.9);
    }
  };
  m.inTurn({reactor, tower, emitters});
}

// Two turrets, the rear one high enough to fire over the other.
void twinTank(const Model& m) {
  const float deck = trackedHull(m, 98, 54, 17);
  // Here x is the middle of the turret, rise its height above the deck and reach the distance from
  // x to the muzzle.
  const auto guns = [&](float x, float rise, float reach) {
    m.iso.cylinder(m.at(x, 0, deck), 15, rise, darker(m.color, 0.25));
    turret(m, {x - 18, -17, deck + rise, 34, 34, 12}, 4);
    m.badge(x - 2, 15, deck + rise + 6, 3.6f);
    for (float y : {-7.f, 7.f}) {
      tube(m.iso, m.at(x + 14, y, deck + rise + 7), m.at(x + reach, y, deck + rise + 11), 4,
           m.color);
      tube(m.iso, m.at(x + reach - 6, y, deck + rise + 10.5f),
           m.at(x + reach + 1, y, deck + rise + 11), 6, gunMetal);
    }
  };
  // The front turret ends 12 above the deck. The rear one starts there, and its barrels leave at
  // 12 + 7 = 19, so they pass over it.
  m.inTurn({[&] { guns(-24, 12, 58); }, [&] { guns(20, 0, 52); }});
}

// The rail tank floats, and fires along two rails.
void railTank(const Model& m) {
  for (float x : {-30.f, 0.f, 30.f}) m.iso.glow(m.point(x, 6, 2), 34, beamLight, 0.5);
  // A negative inset widens the block toward its top: from 30 to 34 at each side, which meets the
  // foot of the hull above it.
  wedge(m.iso, m.block({-46, -30, 6, 92, 60, 9}), -4, darker(m.color, 0.45));
  wedge(m.iso, m.block({-50, -34, 15, 100, 68, 10}), 9, m.color);
  m.iso.edge({m.at(-48, 34, 15), m.at(48, 34, 15)}, beamLight, 2);
  const auto tower = [&] {
    turret(m, {-34, -20, 25, 50, 40, 14}, 8);
    m.iso.dome(m.at(-16, 0, 39), 8, beamLight);
    m.badge(-8, 17, 31, 4.5f);
  };
  const auto rails = [&] {
    for (float y : {-7.f, 7.f}) {
      tube(m.iso, m.at(8, y, 32), m.at(84, y, 38), 5, lighter(gunMetal, 0.3));
      // The rungs are drawn only in the round of the far rail, so they cover that rail and are
      // covered by the near one. They stand at 26, 37, 48, 59 and 70.
      for (float x = 26; x < 80 && y < 0; x += 11)
        m.iso.edge({m.at(x, -6, 31 + x * 0.08f), m.at(x, 7, 31 + x * 0.08f)}, beamLight, 2.4f);
    }
    m.iso.glow(m.point(84, 0, 38), 20, beamLight, 0.9);
  };
  m.inTurn({tower, rails});
}

// ---- Infantry

void sandbags(const Model& m, float x, float from, float to) {
  // Two rows of bags across the front, the upper one shifted by 5, half the distance between bags.
  // From -24 to 28 there are six bags below and five on top.
  for (float up : {3.f, 8.f})
    for (float y = from + up - 3; y < to; y += 10)
      m.iso.ellipse(m.point(x, y, up), 7, 4, up > 3 ? rgb(0xD9C28E) : rgb(0xB9A06C),
                    {rgb(0x4A3C22), 0.9f}, -0.4f);
}

void machineGunners(const Model& m) {
  const auto guns = [&] {
    for (float y : {-14.f, 14.f}) {
      for (float leg : {-6.f, 6.f}) m.iso.edge({m.at(8, y, 15), m.at(4, y + leg, 0)}, rubber, 2);
      m.iso.box(m.block({2, y + 3, 9, 7, 5, 6}), tone::crane);
      tube(m.iso, m.at(-2, y, 17), m.at(14, y, 18), 6, gunMetal);
      tube(m.iso, m.at(14, y, 18), m.at(38, y, 19), 2.6f, gunMetal);
    }
  };
  const auto crews = [&] {
    for (auto [x, y] : {std::pair{-28.f, -2.f}, {-12, -15}, {-12, 15}}) m.soldier(x, y);
  };
  const auto wall = [&] { sandbags(m, 22, -24, 28); };
  // The barrels reach over the wall, from -2 to 38 with the wall at 22, so the guns must follow
  // the wall in both headings. Facing away, inTurn reverses the list, and the wall comes first,
  // then guns, then crews.
  m.way > 0 ? m.inTurn({crews, wall, guns}) : m.inTurn({crews, guns, wall});
}

void flamethrowers(const Model& m) {
  for (auto [x, y] : {std::pair{-24.f, -12.f}, {-22, 16}, {4, -14}, {8, 14}}) {
    const Point foot = m.point(x, y, 0);
    // Measures from the soldier's foot in screen units, so that tank and flame keep their shape;
    // only the direction ahead is mirrored.
    const auto p = [&](float ahead, float up) { return foot + Point{ahead * m.way, -up}; };
    m.soldier(x, y);
    m.iso.line({p(-9, 14), p(-9, 26)}, {palette::abyss, 8, true});
    m.iso.line({p(-9, 14), p(-9, 26)}, {rgb(0xE2533F), 6, true});
    // Only the two soldiers in front fire; those behind would burn them.
    if (x < 0) continue;
    // The flame follows the slant of the ground on the screen. Toward the viewer it starts at 17
    // and sinks by 6, away from him it starts at 27 and climbs by 6.
    const float up = 22 - m.way * 5, fall = m.way * 6;
    m.iso.glow(p(32, up - fall / 2), 18, rgb(0xFF8A2E), 0.6);
    // Both flames share their root, 19 ahead; the inner one is the same shape at 0.65 of the size.
    for (auto [k, fire] : {std::pair{1.f, rgb(0xF2622A)}, {0.65f, rgb(0xFFD35A)}})
      m.iso.polygon(
          smooth({p(19, up), p(19 + 16 * k, up + (6 - fall / 2) * k),
                  p(19 + 30 * k, up + (2 - fall) * k), p(19 + 17 * k, up - (5 + fall / 2) * k)}),
          fire);
  }
}

// The far soldier and the far wheel come before the gun, the near wheel and the near soldiers
// after it. That order is along y and holds for both headings; only the gun itself is sorted by
// inTurn.
void fieldGun(const Model& m) {
  m.soldier(-14, -24);
  // The two ends are just 0.1 apart, so the wheels fall together and look like one. Heading and
  // lift are applied by hand, since the helper takes plain numbers.
  wheels(m.iso, -13, 3 * m.way, 3.1f * m.way, 2, m.z + 10, 10);
  const auto trails = [&] {
    // The trails leave the gun 4 to each side and spread to 12 where they touch the ground behind
    // it.
    for (float y : {-12.f, 12.f})
      tube(m.iso, m.at(0, y / 3, 10), m.at(-36, y, 1), 4, darker(m.color, 0.2));
    tube(m.iso, m.at(-14, 0, 14), m.at(8, 0, 22), 8, gunMetal);
  };
  const auto shield = [&] { wedge(m.iso, m.block({7, -15, 7, 3, 30, 23}), 0.8f, m.color); };
  const auto barrel = [&] {
    tube(m.iso, m.at(10, 0, 23), m.at(52, 0, 42), 5, m.color);
    tube(m.iso, m.at(46, 0, 39.3f), m.at(53, 0, 42.5f), 7.5f, gunMetal);
  };
  m.inTurn({trails, shield, barrel});
  wheels(m.iso, 15, 3 * m.way, 3.1f * m.way, 2, m.z + 10, 10);
  m.soldier(-26, 24);
  m.soldier(26, 26);
}

void mortars(const Model& m) {
  const auto mortar = [&](float x, float y) {
    m.iso.cylinder(m.at(x, y, 0), 7, 2, rubber);
    // The two legs meet at 17, about the middle of the tube, which climbs from 2 to 30 over 14
    // units of x.
    m.iso.edge({m.at(x + 9, y - 6, 0), m.at(x + 7, y, 17), m.at(x + 9, y + 6, 0)}, rubber, 2);
    tube(m.iso, m.at(x, y, 2), m.at(x + 14, y, 30), 6.5f, m.color);
    tube(m.iso, m.at(x + 12, y, 26.5f), m.at(x + 14.5f, y, 31), 8, gunMetal);
  };
  const auto crews = [&] {
    for (auto [x, y] : {std::pair{-30.f, -16.f}, {-34, 4}, {-28, 22}}) m.soldier(x, y);
    for (float up : {0.f, 7.f}) m.iso.box(m.block({-16, 26, up, 12, 9, 6}), tone::crane);
  };
  const auto tubes = [&] {
    for (float y : {-20.f, 0.f, 20.f}) mortar(-4, y);
  };
  const auto wall = [&] { sandbags(m, 28, -30, 34); };
  m.inTurn({crews, tubes, wall});
}

// A walker that carries the guns of a whole platoon.
void walker(const Model& m) {
  // Its parts stand side by side, so they are drawn from the far side to the near one without
  // inTurn. The body comes after both legs to hide their upper ends, which reach 34 while it
  // starts at 32.
  m.soldier(-20, -34);
  const auto leg = [&](float y) {
    wedge(m.iso, m.block({-12, y - 8, 0, 28, 16, 5}), 2, darker(m.color, 0.4));
    tube(m.iso, m.at(2, y, 4), m.at(-7, y, 20), 8, gunMetal);
    tube(m.iso, m.at(-7, y, 20), m.at(1, y, 34), 10, darker(m.color, 0.15));
  };
  const auto arm = [&](float y) {
    wedge(m.iso, m.block({-8, y - 5, 40, 18, 10, 11}), 2, darker(m.color, 0.1));
    for (float up : {43.f, 48.f}) tube(m.iso, m.at(9, y, up), m.at(34, y, up), 3.4f, gunMetal);
  };
  leg(-13);
  arm(-24);
  leg(13);
  wedge(m.iso, m.block({-17, -18, 32, 32, 36, 22}), 4, m.color);
  // The visor is on the front face. When that is turned away, the line shrinks to a hairline
  // instead of showing through the body.
  m.iso.edge({m.at(14, -12, 45), m.at(14, 14, 45)}, beamLight, m.way > 0 ? 4 : 0.1f);
  m.iso.dome(m.at(-3, 0, 54), 8, lighter(m.color, 0.15));
  m.badge(-2, 17, 44, 4.2f);
  arm(24);
  m.soldier(18, 40);
}

// ---- Aircraft

// A wing that is the same on both sides, from the outline of one half.
void wing(const Model& m, std::initializer_list<Point> half, float up, Color color) {
  // Points give x forward and y outward from the middle line. The far half comes first and is
  // lighter. An outline should begin and end at y 0, so that the two halves meet.
  for (const float side : {-1.f, 1.f}) {
    std::vector<Point> outline;
    for (const Point p : half) outline.push_back(m.point(p.x, p.y * side, up));
    m.iso.polygon(outline, side < 0 ? lighter(color, 0.2) : color, {palette::abyss, 1});
  }
}

// The foot runs from x to x + length. The upper edge is shorter and juts out 2 behind the foot,
// which gives the fin its sweep.
void fin(const Model& m, float x, float y, float up, float length, float height) {
  m.iso.polygon({m.point(x + length, y, up), m.point(x + length * 0.3f, y, up + height),
                 m.point(x - 2, y, up + height), m.point(x, y, up)},
                darker(m.color, 0.15), {palette::abyss, 1});
}

// One tilt serves both headings, because an ellipse looks the same after half a turn.
void canopy(const Model& m, float x, float up, float length) {
  m.iso.ellipse(m.point(x, 0, up), length, length * 0.45f, rgb(0x8DDCF0), {palette::abyss, 1},
                0.46f);
}

// Built from the bottom up, so one order suits both headings: lower wing, body, struts, then the
// upper wing at 19, where the struts end.
void biplane(const Model& m) {
  const std::initializer_list<Point> plane{{20, 0}, {20, 38}, {16, 44}, {6, 44}, {3, 38}, {3, 0}};
  wing(m, plane, 0, darker(m.color, 0.12));
  wing(m, {{-30, 0}, {-33, 16}, {-41, 16}, {-41, 0}}, 5, m.color);
  tube(m.iso, m.at(-40, 0, 5), m.at(-8, 0, 5), 6, m.color);
  tube(m.iso, m.at(-12, 0, 5), m.at(28, 0, 5), 11, m.color);
  tube(m.iso, m.at(27, 0, 5), m.at(33, 0, 5), 12, rocketRed);
  fin(m, -41, 0, 6, 13, 14);
  canopy(m, -5, 11, 4.5f);
  for (float y : {-34.f, 12.f, 34.f})
    for (float x : {7.f, 17.f}) m.iso.edge({m.at(x, y, 0), m.at(x, y, 19)}, rubber, 1.4f);
  wing(m, plane, 19, m.color);
  for (float y : {-32.f, 32.f}) m.badge(11.5f, y, 19, 4.5f);
  m.iso.ellipse(m.point(35, 0, 5), 11, 16, rgb(0xEAF5FF, 0.25), {rgb(0xEAF5FF, 0.5), 1}, 0.45f);
}

void fighter(const Model& m) {
  for (float y : {-4.f, 4.f}) m.iso.glow(m.point(-46, y, 3), 14, rgb(0xFF9A3B), 0.9);
  for (float y : {-26.f, 26.f}) tube(m.iso, m.at(-16, y, -2), m.at(8, y, -2), 2.6f, rocketWhite);
  wing(m, {{-26, 0}, {-39, 20}, {-46, 20}, {-42, 0}}, 1, darker(m.color, 0.1));
  wing(m, {{26, 0}, {10, 10}, {-15, 40}, {-25, 40}, {-24, 0}}, 1, m.color);
  // The far fin comes before the body, which covers its foot; the near one comes after the body
  // and starts 2 higher.
  fin(m, -40, -7, 3, 18, 18);
  wing(m, {{56, 0}, {36, 5}, {10, 7}, {-40, 8}, {-43, 0}}, 5, lighter(m.color, 0.18));
  fin(m, -40, 7, 5, 18, 18);
  canopy(m, 27, 8, 9);
  m.badge(-14, 26, 1, 4);
}

void stealthBomber(const Model& m) {
  const std::initializer_list<Point> shape{{42, 0},   {-14, 62}, {-25, 55}, {-10, 34},
                                           {-26, 18}, {-18, 9},  {-28, 0}};
  // The same outline, darker and 2.5 lower, shows below the edge of the upper one and gives the
  // flat wing some thickness.
  wing(m, shape, -2.5f, darker(m.color, 0.5));
  wing(m, shape, 0, m.color);
  for (float y : {-15.f, 15.f}) {
    wedge(m.iso, m.block({-13, y - 5, 0, 24, 10, 4}), 2.5f, darker(m.color, 0.1));
    m.iso.glow(m.point(-17, y, 1), 11, beamLight, 0.8);
  }
  wing(m, {{36, 0}, {18, 8}, {-12, 6}, {-24, 0}}, 5, lighter(m.color, 0.15));
  canopy(m, 21, 7, 5);
  m.iso.edge({m.at(-12, -58, 0), m.at(39, 0, 0), m.at(-12, 58, 0)}, beamLight.fade(0.7), 1.2f);
}

void heavyBomber(const Model& m) {
  wing(m, {{-40, 0}, {-50, 22}, {-58, 22}, {-54, 0}}, 4, darker(m.color, 0.1));
  const auto engines = [&](float side) {
    for (float y : {22.f, 40.f}) {
      // The outer engines sit farther back to follow the sweep of the wing: the nose is at 12.1
      // for y 22 and at 4 for y 40.
      const float nose = 22 - y * 0.45f;
      tube(m.iso, m.at(nose - 18, y * side, -2), m.at(nose, y * side, -2), 8, gunMetal);
      m.iso.ellipse(m.point(nose + 3, y * side, -2), 6, 10, rgb(0xEAF5FF, 0.3),
                    {rgb(0xEAF5FF, 0.6), 1}, 0.45f);
    }
  };
  // The wing has to come between the two calls: it covers the engines of the far side, while those
  // of the near side hang in front of it.
  engines(-1);
  wing(m, {{18, 0}, {-2, 58}, {-14, 60}, {-12, 0}}, 1, m.color);
  engines(1);
  tube(m.iso, m.at(-54, 0, 4), m.at(34, 0, 4), 14, lighter(m.color, 0.1));
  m.iso.dome(m.at(34, 0, 0), 7, rgb(0x8DDCF0));
  fin(m, -56, 0, 9, 20, 26);
  canopy(m, 20, 12, 6);
  for (float y : {-46.f, 46.f}) m.badge(-6, y, 1, 5);
}

// A space plane: its wings point forward, and it has rocket engines.
void spacePlane(const Model& m) {
  for (float y : {-9.f, 9.f}) m.iso.glow(m.point(-54, y, 4), 22, rgb(0xFF8A2E), 0.95);
  wing(m, {{-20, 0}, {10, 56}, {0, 60}, {-34, 26}, {-46, 0}}, 0, m.color);
  m.iso.edge({m.at(8, -57, 1), m.at(-18, -8, 2)}, rgb(0xFF9A3B), 1.6f);
  m.iso.edge({m.at(8, 57, 1), m.at(-18, 8, 2)}, rgb(0xFF9A3B), 1.6f);
  wing(m, {{36, 0}, {24, 18}, {18, 18}, {18, 0}}, 4, darker(m.color, 0.12));
  // Drawn before the body, whose rear lies above the engines and hides part of them.
  for (float y : {-9.f, 9.f}) tube(m.iso, m.at(-50, y, 4), m.at(-14, y, 4), 9, gunMetal);
  wing(m, {{66, 0}, {40, 7}, {-20, 10}, {-48, 5}, {-50, 0}}, 8, lighter(m.color, 0.2));
  fin(m, -46, -8, 8, 22, 22);
  fin(m, -46, 8, 8, 22, 22);
  canopy(m, 34, 11, 9);
  m.badge(-12, 34, 0, 4.5f);
}

// ---- Missiles

void heavyRocket(const Model& m) {
  m.iso.box(m.block({-40, -13, 4, 80, 26, 6}), rubber);
  wheels(m.iso, 13.5f, -33, 33, 5, m.z + 5.5f, 5.5f);
  const auto cab = [&] {
    const Block body = m.block({22, -13, 10, 18, 26, 12});
    wedge(m.iso, body, 2, lighter(m.color, 0.12));
    // The body is already mirrored, so its own ends are used here without going through Model
    // again; only the lift is added.
    m.iso.wallLeft(body.left() - 1, body.x + 5, body.right() - 5, m.z + 15, m.z + 20, rgb(0xBFF0FF),
                   rgb(0x3F8FB4));
  };
  const auto bed = [&] {
    m.iso.box(m.block({-38, -12, 10, 58, 24, 5}), m.color);
    tube(m.iso, m.at(6, 0, 15), m.at(-2, 0, 36), 3.5f, gunMetal);
  };
  m.inTurn({bed, cab});
  // A point on the axis of the rocket, 0 at the tail and 1 at the neck. It climbs from 19 to 63,
  // over cab and bed, so the rocket is drawn after both in either heading.
  const auto along = [&](float part) { return m.at(-36 + 62 * part, 0, 19 + 44 * part); };
  const Point tail = Iso::at(along(0)), neck = Iso::at(along(1)), way = neck - tail;
  // Square to the axis on the screen and 6.5 long, a little more than half the tube's thickness of
  // 12. Working from the projected axis makes fins and nose right in both headings.
  const Point across = Point{-way.y, way.x} * (6.5f / std::hypot(way.x, way.y));
  // Twice as wide as the nose and drawn before the tube, so only the fins at both sides remain in
  // sight.
  m.iso.polygon({tail - across * 2, tail + way * 0.28f, tail + across * 2}, rocketRed,
                {palette::abyss, 1});
  tube(m.iso, along(0), along(1), 12, rocketWhite);
  tube(m.iso, along(0.7f), along(0.78f), 12, rocketRed);
  m.iso.polygon({neck - across, neck + way * 0.3f, neck + across}, rocketRed, {palette::abyss, 1});
}

// A box of tubes, tilted up toward the front.
void pod(const Model& m, float y0, float y1, float deck, int rows) {
  const float thick = 7.f * float(rows);
  const auto corner = [&](float ahead, float y, float up) {
    // Ahead and up go from 0 to 1 along the tubes and across them. The floor climbs 20 over 50,
    // and the upper edge leans back by 0.35 of the thickness to stay nearly square to it. With
    // four rows the thickness is 28, so the upper front corner is at x 12.2, 51 above the deck.
    return m.at(-28 + 50 * ahead - up * thick * 0.35f, y, deck + 3 + 20 * ahead + up * thick);
  };
  const Color shade = darker(m.color, 0.35);
  // The end in sight: the muzzles when it faces the viewer, otherwise the rear of the tubes, which
  // shows dark holes instead of red tips.
  const float end = m.way > 0 ? 1 : 0;
  m.iso.face({corner(0, y1, 0), corner(1, y1, 0), corner(1, y1, 1), corner(0, y1, 1)},
             lighter(m.color, 0.12), darker(m.color, 0.15));
  m.iso.face({corner(0, y0, 1), corner(1, y0, 1), corner(1, y1, 1), corner(0, y1, 1)},
             lighter(m.color, 0.38), lighter(m.color, 0.24));
  m.iso.face({corner(end, y0, 0), corner(end, y1, 0), corner(end, y1, 1), corner(end, y0, 1)},
             shade, darker(shade, 0.3));
  for (float band : {0.2f, 0.8f})
    m.iso.edge({corner(band, y0, 1), corner(band, y1, 1), corner(band, y1, 0)},
               band > 0.5f ? tone::crane : shade, 2);
  // One tube for every 7 units of width and height, so y1 - y0 should be a multiple of 7. From -14
  // to 14 with two rows that makes four columns, eight tubes.
  for (int row = 0; row < rows; ++row)
    for (float y = y0 + 3.5f; y < y1; y += 7)
      m.iso.ellipse(Iso::at(corner(end, y, (float(row) + 0.5f) / float(rows))), 2.6f, 2.9f,
                    m.way > 0 ? rocketRed : rubber, {palette::abyss, 0.8f});
}

void podLauncher(const Model& m) {
  const float deck = trackedHull(m, 64, 38, 14);
  m.iso.cylinder(m.at(0, 0, deck), 9, 12, gunMetal);
  pod(m, -14, 14, deck, 2);
}

void swarmLauncher(const Model& m) {
  const float deck = trackedHull(m, 78, 52, 17);
  m.iso.cylinder(m.at(0, 0, deck), 12, 14, gunMetal);
  // The far pod has to come first, as the near one covers part of it.
  pod(m, -24, -3, deck, 4);
  pod(m, 3, 24, deck, 4);
  m.iso.edge({m.at(-33, 25.5f, 13), m.at(33, 25.5f, 13)}, beamLight, 1.6f);
}

// Three rockets that stand upright, ready to leave.
void siloTruck(const Model& m) {
  m.iso.box(m.block({-46, -15, 5, 92, 30, 7}), rubber);
  wheels(m.iso, 15.5f, -39, 39, 6, m.z + 6, 6);
  const auto cab = [&] {
    const Block body = m.block({30, -15, 12, 17, 30, 14});
    wedge(m.iso, body, 2, lighter(m.color, 0.12));
    m.iso.wallLeft(body.left() - 1, body.x + 4, body.right() - 4, m.z + 18, m.z + 23, rgb(0xBFF0FF),
                   rgb(0x3F8FB4));
  };
  const auto bed = [&] { m.iso.box(m.block({-45, -14, 12, 72, 28, 6}), m.color); };
  // Listed from rear to front with the cab last, as inTurn expects. Here the list is built step by
  // step because the rockets come from a loop.
  std::vector<std::function<void()>> parts{bed};
  for (float x : {-34.f, -11.f, 12.f})
    parts.push_back([&m, x] {
      m.iso.cylinder(m.at(x, 0, 18), 10, 8, gunMetal);
      m.iso.cylinder(m.at(x, 0, 26), 7, 38, rocketWhite, {{0.25f, 0.8f}, rocketRed, 4});
      // The cone stands on the upper end of the rocket: 18 + 8 + 38 = 64. It is drawn in screen
      // units and looks the same in both headings.
      const Point top = m.point(x, 0, 64);
      m.iso.polygon({top + Point{-6.5f, 0}, top + Point{0, -17}, top + Point{6.5f, 0}}, rocketRed,
                    {palette::abyss, 1});
    });
  parts.push_back(cab);
  m.inTurn(std::move(parts));
}

// Eight tubes around a beam that guides what they fire.
void beamLauncher(const Model& m) {
  const float deck = trackedHull(m, 92, 58, 19);
  m.iso.edge({m.at(-40, 28.5f, 14), m.at(40, 28.5f, 14)}, beamLight, 1.8f);
  m.iso.cylinder(m.at(0, 0, deck), 15, 12, gunMetal);
  pod(m, -33, -12, deck, 4);
  const auto beam = [&] {
    m.iso.cylinder(m.at(-6, 0, deck + 8), 8, 34, darker(m.color, 0.2),
                   {{0.4f, 0.7f}, beamLight, 3});
    m.iso.dome(m.at(-6, 0, deck + 42), 8, beamLight);
    m.iso.glow(m.point(-6, 0, deck + 48), 26, beamLight, 0.8);
  };
  // The column stands between the pods, so it follows the far one and precedes the near one. They
  // are side by side, and the order holds for both headings.
  beam();
  pod(m, 12, 33, deck, 4);
}

}  // namespace

void drawUnit(Iso& iso, UnitModel model, Color color, Bow heading, float z) {
  const Model m{iso, color, heading == Bow::Near ? 1.f : -1.f, z};
  // Grades out of range count as the nearest valid one. Grade 1 becomes -1 and stands for the
  // plain model from the props; grade 2 becomes 0, the first entry of the lists below.
  const int better = std::clamp(model.grade, 1, bestGrade) - 2;
  using Drawings = std::array<void (*)(const Model&), bestGrade - 1>;
  // Each list has bestGrade - 1 places. If bestGrade grows, every list needs another drawing, or
  // its last places stay null and would be called.
  switch (model.kind) {
    case UnitKind::Tank:
      return better < 0 ? tank(iso, color, heading, z)
                        : Drawings{shieldTank, battleTank, beamTank, twinTank, railTank}[better](m);
    case UnitKind::Infantry:
      return better < 0
                 ? riflemen(iso, color, heading, z)
                 : Drawings{machineGunners, flamethrowers, fieldGun, mortars, walker}[better](m);
    case UnitKind::Rockets:
      return better < 0 ? rocketTruck(iso, color, heading, z)
                        : Drawings{heavyRocket, podLauncher, swarmLauncher, siloTruck,
                                   beamLauncher}[better](m);
    case UnitKind::Helicopter:
      return better < 0
                 ? helicopter(iso, Iso::at(0, 0, z), 112, color,
                              heading == Bow::Near ? Nose::Right : Nose::Left)
                 : Drawings{biplane, fighter, stealthBomber, heavyBomber, spacePlane}[better](m);
    // Ships look the same at every grade.
    case UnitKind::Warship:
      return destroyer(iso, color, heading);
    case UnitKind::Carrier:
      return carrier(iso, color, heading);
  }
}

}  // namespace look
