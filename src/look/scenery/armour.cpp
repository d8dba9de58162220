/*
 * Paints soldiers, a tank and a rocket truck out of simple solids in a slanted view. Nothing sorts
 * the parts by depth, so the order of the calls decides what covers what; larger x and y are
 * nearer to the viewer. Vehicles lie along x, and a heading becomes a sign that mirrors their
 * front and rear. Where the mirrored parts would overlap wrongly, their order is swapped as well.
 */
#include <algorithm>

#include "look/scenery/props.h"
#include "look/scenery/vehicles.h"

namespace look {

// Spreads the hubs evenly with one at each end: 6 wheels from -25 to 25 stand 10 apart. There must
// be at least two, as the gaps between them are the divisor.
void wheels(Iso& iso, float y, float from, float to, int count, float z, float radius) {
  for (int i = 0; i < count; ++i) {
    Point hub = Iso::at(from + (to - from) * i / (count - 1), y, z);
    iso.ellipse(hub, radius * 0.86f, radius, rgb(0x141B24), {rgb(0x05090F), 0.8f}, -0.35f);
    iso.ellipse(hub, radius * 0.45f, radius * 0.55f, rgb(0x7E8F9E), {}, -0.35f);
  }
}

void tube(Iso& iso, Place from, Place to, float width, Color color) {
  Point a = Iso::at(from), b = Iso::at(to);
  iso.line({a, b}, {palette::abyss, width + 1.6f});
  iso.line({a, b}, {darker(color, 0.2), width});
  // The highlight is shifted upward on the screen, whatever way the tube points. At a width of 10
  // it is 4 wide and 2.2 above the middle, so it stays within the body.
  Point up{0, width * 0.22f};
  iso.line({a - up, b - up}, {lighter(color, 0.4), width * 0.4f});
}

void rifleman(Iso& iso, Place foot, float ahead, Color color) {
  const Point at = Iso::at(foot);
  // Measures in points on the screen from the foot, with x toward the side the man faces; an
  // `ahead` of -1 mirrors him.
  const auto p = [&](float x, float up) { return at + Point{x * ahead, -up}; };
  const Stroke rim{palette::abyss, 1};
  const auto limb = [&](std::initializer_list<Point> way, float width, Color tone) {
    iso.line(way, {palette::abyss, width + 1.8f, true});
    iso.line(way, {tone, width, true});
  };
  iso.ellipse(at, 9, 3.5f, rgb(0x030810, 0.35));
  limb({p(-5, 0), p(-2, 13)}, 4, darker(color, 0.4));
  limb({p(5, 0), p(4, 7), p(1, 13)}, 4, darker(color, 0.25));
  iso.polygon({p(-10, 15), p(-4, 14), p(-4, 25), p(-9, 24)}, darker(color, 0.35), rim);
  iso.polygon({p(-5, 12), p(4, 12), p(6, 26), p(-5, 26)},
              vertical(at.y - 26, at.y - 12, {lighter(color, 0.25), darker(color, 0.15)}), rim);
  iso.ellipse(p(1.5f, 29), 3.8f, 3.8f, rgb(0xE2B48C), rim);
  iso.polygon(smooth({p(-5, 29), p(-3, 34.5f), p(3, 35), p(7, 30.5f)}), lighter(color, 0.15), rim);
  // The rifle follows the slant of the view: its muzzle is 5 points lower than a level one when he
  // comes nearer and 5 higher when he walks away. The arm is painted after it, so that the hand
  // lies on top.
  const float fall = ahead * 5;
  limb({p(1, 22), p(20, 22 - fall)}, 1.8f, rgb(0x2A323C));
  limb({p(0, 23), p(4, 18), p(10, 21 - fall / 2)}, 2.8f, lighter(color, 0.1));
}

// The places are listed by rising x, roughly from far to near. A further man has to be put in at
// his place in that order, or he covers someone in front of him.
void riflemen(Iso& iso, Color color, Bow heading, float z) {
  for (auto [x, y] : {std::pair{-26.f, -12.f}, {-24, 14}, {2, -14}, {4, 13}, {29, -2}})
    rifleman(iso, {x, y, z}, heading == Bow::Near ? 1 : -1, color);
}

// Paints only the three faces that can be seen: the one at `left()`, the one at `right()` and the
// top. A negative inset makes the top larger than the base.
void wedge(Iso& iso, const Block& b, float inset, Color color) {
  float x0 = b.x + inset, x1 = b.right() - inset, y0 = b.y + inset, y1 = b.left() - inset,
        z = b.top();
  Color dark = darker(color, 0.34), light = lighter(color, 0.24);
  iso.face({{b.x, b.left(), b.z}, {b.right(), b.left(), b.z}, {x1, y1, z}, {x0, y1, z}},
           lighter(color, 0.14), darker(color, 0.16));
  iso.face({{b.right(), b.y, b.z}, {b.right(), b.left(), b.z}, {x1, y1, z}, {x1, y0, z}}, dark,
           darker(dark, 0.25));
  iso.face({{x0, y0, z}, {x1, y0, z}, {x1, y1, z}, {x0, y1, z}}, lighter(light, 0.1), light);
  Color rim = lighter(color, 0.55);
  iso.edge({{x0, y1, z}, {x1, y1, z}, {x1, y0, z}}, rim.fade(0.7));
  iso.edge({{x1, y1, z}, {b.right(), b.left(), b.z}}, rim.fade(0.4));
}

void tank(Iso& iso, Color color, Bow heading, float z) {
  float way = heading == Bow::Near ? 1 : -1;
  Color track = rgb(0x2A3138);
  // The far track comes first, then the hull in the same pass, then the near track over it. Only
  // the near track gets wheels, as the far one is hidden. A track is two wedges: the lower widens
  // by 1.5 on each side, from 60 to 63 long, and meets the upper one exactly.
  for (float y : {-20.0f, 11.0f}) {
    wedge(iso, {-30, y, z, 60, 9, 5}, -1.5f, track);
    wedge(iso, {-31.5f, y - 1.5f, z + 5, 63, 12, 5}, 2.5f, track);
    if (y > 0) wheels(iso, 21, -25, 25, 6, z + 5, 4);
    iso.box({-30, y - 1, z + 10, 60, 11, 1.6f}, darker(color, 0.15));  // fenders
    if (y < 0) wedge(iso, {-29, -12, z + 4, 58, 24, 10}, 3, color);
  }
  for (float x : {-20.0f, -14.0f, -8.0f})  // grille of the engine
    iso.edge({{x * way, -8, z + 14}, {x * way, 8, z + 14}}, darker(color, 0.55), 2);
  // A block starts at its smaller x, so the mirror image of -15 to 17 starts at -17, not at 15.
  const Block turret{way > 0 ? -15.0f : -17.0f, -12, z + 14, 32, 24, 10};
  Place root{way * 10, 0, z + 19}, mouth{way * 54, 0, z + 22};
  auto barrel = [&] {
    tube(iso, root, mouth, 4, color);
    // The thicker muzzle has to lie on the line of the barrel: at 48 that has risen to 19 + 3 * 38
    // / 44, about 21.6.
    tube(iso, {way * 48, 0, z + 21.6f}, mouth, 6, darker(color, 0.2));
  };
  // A barrel that points away lies behind the turret and is painted before it; one that points
  // nearer is painted over it further down.
  if (way < 0) barrel();
  iso.shadow({turret.x, turret.y, turret.z, turret.width, turret.depth, 6}, 0.3);
  wedge(iso, turret, 4.5f, lighter(color, 0.08));
  iso.cylinder({-5 * way, 3, z + 24}, 4.2f, 2.4f, darker(color, 0.1));
  iso.cylinder({-5 * way, -5, z + 24}, 3, 1.6f, darker(color, 0.2));
  if (way > 0) barrel();
  mast(iso, {-12 * way, -6, z + 22}, 18, 1, rgb(0xC3D2DF));
  // Half of the turret's 32 points along x, so the star is in the middle of the side for both
  // headings.
  iso.polygon(star(Iso::at(turret.x + 16, 10.5f, z + 18.5f), 3.6f), rgb(0xF4F0DC, 0.9));
}

void rocketTruck(Iso& iso, Color color, Bow heading, float z) {
  float way = heading == Bow::Near ? 1 : -1;
  // Mirrors a block that is given for the near heading: the cab from 14 to 32 goes to -32 to -14.
  // Chassis and wheels are symmetric and do without it.
  auto place = [&](Block b) {
    if (way < 0) b.x = -b.right();
    return b;
  };
  iso.box({-32, -12, z + 4, 64, 24, 5}, rgb(0x2A3138));
  wheels(iso, 12.5f, -25, 25, 4, z + 5, 5);
  auto cab = [&] {
    const Block body = place({14, -12, z + 9, 18, 24, 13});
    wedge(iso, body, 1.5f, lighter(color, 0.12));
    // The walls of the cab lean in by 1.5 over their height, so the windows are set back by 0.8 to
    // lie close to them.
    iso.wallLeft(body.left() - 0.8f, body.x + 5, body.right() - 5, z + 15, z + 20, rgb(0xBFF0FF),
                 rgb(0x3F8FB4));
    iso.wallRight(body.right() - 0.8f, -8, 8, z + 15, z + 20, rgb(0x8DDCF0), rgb(0x2C6C92));
  };
  auto launcher = [&] {
    iso.box(place({-30, -11, z + 9, 42, 22, 5}), color);
    iso.cylinder({-8 * way, 0, z + 14}, 8, 4, darker(color, 0.2));
    for (float y : {-9.0f, 0.0f, 9.0f}) {
      Place rear{-26 * way, y, z + 16}, front{16 * way, y, z + 40};
      tube(iso, rear, front, 7, rgb(0xE6EDF2));
      // The red end begins on the axis of the tube: at 9 its height is 16 + 24 * 35 / 42 = 36.
      tube(iso, {9 * way, y, z + 36}, front, 7, rgb(0xE23A36));
      // The tip is worked out on the screen from the tube's own direction, so it points along the
      // tube in both headings, and its size follows the tube's length.
      Point a = Iso::at(front), along = (a - Iso::at(rear)) * 0.22f,
            across{-along.y * 0.42f, along.x * 0.42f};
      iso.polygon({a - across, a + along, a + across}, rgb(0xE8524A), {palette::abyss, 0.8f});
    }
  };
  // The part at the nearer end comes last: the cab when the truck comes nearer, the launcher when
  // it drives away.
  if (way > 0) {
    launcher();
    cab();
  } else {
    cab();
    launcher();
  }
}

}  // namespace look
