/*
 * Turns rectangles with cut corners, soft lights and brass trim into plain canvas calls. The cut
 * outline of cutCorners serves plate and can be used as a clip too, while glow is haze painted in
 * additive mode.
 */
#include "look/shapes.h"

namespace look {

// Runs clockwise from the top left, two points to a corner: 100 by 40 with a cut of 10 starts 10,0
// then 90,0 then 100,10. Two cuts on one side must not exceed its length, or the outline crosses
// itself.
std::array<Point, 8> cutCorners(Rect a, Cut cut) {
  float right = a.x + a.width, bottom = a.y + a.height;
  return {{{a.x + cut.topLeft, a.y},
           {right - cut.topRight, a.y},
           {right, a.y + cut.topRight},
           {right, bottom - cut.bottomRight},
           {right - cut.bottomRight, bottom},
           {a.x + cut.bottomLeft, bottom},
           {a.x, bottom - cut.bottomLeft},
           {a.x, a.y + cut.topLeft}}};
}

void plate(Canvas& canvas, Rect area, Cut cut, const Paint& fill, const Stroke& edge) {
  canvas.polygon(cutCorners(area, cut), fill, edge);
}

void haze(Canvas& canvas, Point centre, float radius, Color color, double strength) {
  Rect area{centre.x - radius, centre.y - radius, 2 * radius, 2 * radius};
  // Falls off fast and reaches zero at the radius, so the square's border doesn't show.
  canvas.rect(area, radial(centre, radius,
                           {{0, color.fade(strength)},
                            {0.35, color.fade(strength * 0.42)},
                            {0.7, color.fade(strength * 0.1)},
                            {1, color.fade(0)}}));
}

void glow(Canvas& canvas, Point centre, float radius, Color color, double strength) {
  canvas.save();
  canvas.additive(true);
  haze(canvas, centre, radius, color, strength);
  canvas.restore();
}

void hatch(Canvas& canvas, Rect area, double strength) {
  canvas.save();
  canvas.clip(area);
  float bottom = area.y + area.height;
  // Starts one height further left, since a stroke moves right by the full height on its way up;
  // the clip trims the rest.
  for (float x = area.x - area.height; x < area.x + area.width; x += 14)
    canvas.line({{x, bottom}, {x + area.height, area.y}}, {palette::steel3.fade(strength), 4});
  canvas.restore();
}

void brackets(Canvas& canvas, Rect a, float cut, float length) {
  // length counts the straight part beyond the cut.
  float right = a.x + a.width, bottom = a.y + a.height, reach = cut + length;
  Stroke brass{palette::brass4, 2.5};
  canvas.line({{a.x, a.y + reach}, {a.x, a.y + cut}, {a.x + cut, a.y}, {a.x + reach, a.y}}, brass);
  canvas.line({{right - reach, a.y}, {right - cut, a.y}, {right, a.y + cut}, {right, a.y + reach}},
              brass);
  canvas.line(
      {{a.x, bottom - reach}, {a.x, bottom - cut}, {a.x + cut, bottom}, {a.x + reach, bottom}},
      brass);
  canvas.line({{right - reach, bottom},
               {right - cut, bottom},
               {right, bottom - cut},
               {right, bottom - reach}},
              brass);
}

Paint brass(float top, float bottom) {
  return vertical(top, bottom, {palette::brass3, palette::brass5, palette::brass7});
}

}  // namespace look
