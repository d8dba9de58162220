/*
 * Paints what a person wears on the head, or the hair when there is nothing on it. `paintHeadgear`
 * picks one painter by the person's headgear, and each painter lays its parts from back to front.
 * Shapes are placed around x 0 with y downward in units of which a head spans less than one, so
 * the canvas must already be scaled and moved to the head. Cap, uniform and hair colours come from
 * the person; leather, brass and glass are fixed.
 */
#include "look/scenery/person.h"
#include "look/scenery/props.h"

namespace look {

using palette::abyss;

namespace {

void paintAnchor(Canvas& canvas, Point at, float size) {
  // Anchor units: the whole figure spans roughly -1 to 1 and is scaled by `size` around `at`.
  auto p = [&](float x, float y) { return Point{at.x + x * size, at.y + y * size}; };
  // Drawn twice, first dark and wide, then in brass and narrower, which leaves a dark rim of 0.07
  // units on either side of each line.
  for (auto [color, width] : {std::pair{rgb(0x3B2205), 0.3f}, {palette::brass3, 0.16f}}) {
    Stroke stroke{color, width * size, true};
    canvas.circle(p(0, -0.75f), 0.2f * size, {}, stroke);
    canvas.line({p(0, -0.55f), p(0, 0.8f)}, stroke);
    canvas.line({p(-0.35f, -0.3f), p(0.35f, -0.3f)}, stroke);
    // The arms: an arc through the bottom, from 0.3 to 2.84 radians. The second is pi less 0.3, so
    // both ends stop at the same height.
    canvas.arc(p(0, 0.05f), 0.75f * size, 0.3f, 2.84f, stroke);
  }
}

// The order matters: the crown runs down behind the band, the band behind the peak, and the cord
// hides the seam between those two. The badge comes last, over crown and band.
void paintPeakedCap(Canvas& canvas, const Person& who) {
  canvas.polygon(smooth({{-0.33f, 0.4f},
                         {-0.455f, 0.19f},
                         {-0.33f, 0.08f},
                         {-0.12f, 0.02f},
                         {0.12f, 0.02f},
                         {0.33f, 0.08f},
                         {0.455f, 0.19f},
                         {0.33f, 0.4f},
                         {0, 0.43f}}),
                 vertical(0, 0.38f, {lighter(who.cap, 0.4), who.cap, darker(who.cap, 0.3)}),
                 {abyss, 0.02f});
  // A faint shadow on the right half gives the crown its volume.
  canvas.polygon(smooth({{0.1f, 0.03f},
                         {0.33f, 0.09f},
                         {0.44f, 0.19f},
                         {0.32f, 0.35f},
                         {0.2f, 0.3f},
                         {0.26f, 0.16f}}),
                 rgb(0x0A1E36, 0.1));
  // The band follows the uniform, not the cap, so the two can differ in colour.
  Color band = darker(who.uniform, 0.3);
  canvas.polygon(smooth({{-0.335f, 0.33f},
                         {-0.15f, 0.285f},
                         {0.15f, 0.285f},
                         {0.335f, 0.33f},
                         {0.325f, 0.46f},
                         {0.15f, 0.43f},
                         {-0.15f, 0.43f},
                         {-0.325f, 0.46f}}),
                 vertical(0.28f, 0.45f, {lighter(band, 0.12), darker(band, 0.2)}), {abyss, 0.014f});
  canvas.polygon(smooth({{-0.33f, 0.44f},
                         {-0.16f, 0.405f},
                         {0.16f, 0.405f},
                         {0.33f, 0.44f},
                         {0.25f, 0.53f},
                         {0, 0.57f},
                         {-0.25f, 0.53f}}),
                 vertical(0.4f, 0.56f, {rgb(0x3D5878), rgb(0x0C1828), rgb(0x050B14)}),
                 {abyss, 0.014f});
  // A thin gleam that makes the peak look polished.
  canvas.line({{-0.2f, 0.47f}, {0, 0.452f}, {0.12f, 0.458f}}, {rgb(0xCFE6F8, 0.4), 0.014f, true});
  canvas.line({{-0.32f, 0.43f}, {-0.15f, 0.397f}, {0.15f, 0.397f}, {0.32f, 0.43f}},
              {palette::brass3, 0.034f, true});
  canvas.circle({0, 0.22f}, 0.125f, rgb(0x14263C), {palette::brass4, 0.018f});
  // At this size the anchor reaches at most about 0.09 from its middle and stays inside the
  // badge's radius of 0.125.
  paintAnchor(canvas, {0, 0.225f}, 0.078f);
}

void paintBeret(Canvas& canvas, const Person& who) {
  // The crown sags to one side: it reaches 0.5 on the right but only 0.35 on the left, where the
  // star sits.
  canvas.polygon(smooth({{-0.33f, 0.44f},
                         {-0.35f, 0.28f},
                         {-0.2f, 0.12f},
                         {0.12f, 0.08f},
                         {0.42f, 0.17f},
                         {0.5f, 0.33f},
                         {0.4f, 0.42f},
                         {0.31f, 0.43f},
                         {0, 0.4f}}),
                 vertical(0.08f, 0.44f, {lighter(who.cap, 0.3), who.cap, darker(who.cap, 0.45)}),
                 {abyss, 0.02f});
  // The dark band follows the lower edge of the crown and covers its outline.
  canvas.line({{-0.32f, 0.435f}, {0, 0.395f}, {0.32f, 0.43f}}, {rgb(0x1A2230), 0.05f, true});
  canvas.polygon(star({-0.17f, 0.28f}, 0.085f), palette::brass3, {palette::brass7, 0.012f});
}

// Needs no person, since the leather has the same colour for everyone.
void paintPilotCap(Canvas& canvas) {
  constexpr Color leather = rgb(0x8A5A30);
  // One gradient spans cap and ear flaps, from 0.1 to 0.95. The flaps hang lower and so come out
  // darker, without a visible break.
  const Paint paint =
      vertical(0.1f, 0.95f, {lighter(leather, 0.3), leather, darker(leather, 0.45)});
  canvas.polygon(smooth({{-0.335f, 0.46f},
                         {-0.33f, 0.26f},
                         {-0.18f, 0.12f},
                         {0.18f, 0.12f},
                         {0.33f, 0.26f},
                         {0.335f, 0.46f},
                         {0, 0.41f}}),
                 paint, {abyss, 0.02f});
  for (float side : {-1.0f, 1.0f}) {
    // Mirrors x, so each flap, ear cup and lens is described once, for the right side.
    auto at = [&](float x, float y) { return Point{side * x, y}; };
    canvas.polygon(smooth({at(0.26f, 0.42f), at(0.37f, 0.44f), at(0.38f, 0.7f), at(0.3f, 0.84f),
                           at(0.25f, 0.74f)}),
                   paint, {abyss, 0.016f});
    canvas.circle({side * 0.325f, 0.63f}, 0.055f, rgb(0x4A3018), {palette::brass5, 0.012f});
    // The lenses end 0.015 from the middle on either side.
    canvas.ellipse({side * 0.14f, 0.33f}, 0.125f, 0.09f,
                   vertical(0.24f, 0.42f, {rgb(0xD8F6FF), rgb(0x4FA8D0), rgb(0x1D5A86)}),
                   {rgb(0x3A2A1C), 0.035f});
  }
  // The bridge closes the gap of 0.03 between the lenses. It comes after the loop so that it lies
  // over both rims.
  canvas.line({{-0.02f, 0.33f}, {0.02f, 0.33f}}, {rgb(0x3A2A1C), 0.04f});
}

void paintHair(Canvas& canvas, const Person& who) {
  // The outline goes from the left temple over the crown to the right one, then back along the
  // forehead in uneven steps, which form the fringe.
  canvas.polygon(smooth({{-0.33f, 0.5f},
                         {-0.35f, 0.3f},
                         {-0.2f, 0.15f},
                         {0.06f, 0.12f},
                         {0.28f, 0.19f},
                         {0.35f, 0.34f},
                         {0.33f, 0.5f},
                         {0.25f, 0.4f},
                         {0.08f, 0.37f},
                         {-0.1f, 0.43f},
                         {-0.24f, 0.4f}}),
                 vertical(0.12f, 0.5f, {lighter(who.hair, 0.3), who.hair, darker(who.hair, 0.3)}),
                 {abyss, 0.018f});
  canvas.line({{-0.2f, 0.24f}, {0, 0.18f}, {0.16f, 0.22f}},
              {lighter(who.hair, 0.45).fade(0.5), 0.02f, true});
}

}  // namespace

// Hair is painted only for `None`; under a cap, a beret or the pilot's leather nothing of it is
// drawn here. Without a default case, compilers can warn when a new kind of headgear is left out.
void paintHeadgear(Canvas& canvas, const Person& who) {
  switch (who.headgear) {
    case Headgear::Peaked:
      return paintPeakedCap(canvas, who);
    case Headgear::Beret:
      return paintBeret(canvas, who);
    case Headgear::Pilot:
      return paintPilotCap(canvas);
    case Headgear::None:
      return paintHair(canvas, who);
  }
}

}  // namespace look
