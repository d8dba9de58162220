/*
 * Paints the grounds of buttons, tabs, check boxes, sliders and edit fields as layers, from the
 * shadow or dark body up to a thin light line inside the edge. The state of a control picks the
 * colors and goes into the picture's name, so each state is a picture of its own and the control
 * swaps them. Those that must take any width are painted just wide enough for their two ends and a
 * short middle, which alone is stretched.
 */
#include "look/pictures.h"

// Pictures of what is pressed, moved and typed into.
namespace look::picture {

using namespace palette;

// The height of a button without the lip below it: 55 of 60, 40 of 44. button() paints its front
// by this.
float buttonFace(float height) { return height - (height > 44 ? 5 : 4); }

// States other than Pressed share one picture. The height sets the corners up to 12: a height of
// 40 gives 8.8, one of 60 would give 13.2 and is held at 12. The width of the picture is only its
// least one.
PictureRef button(ButtonKind kind, float height, State state) {
  bool pressed = state == State::Pressed;
  float corner = std::min(12.f, height * 0.22f);
  Size size{2 * corner + 16, height};
  return part("button/" + std::to_string(int(kind)) + (pressed ? "/pressed" : ""), size,
              [=](Canvas& canvas) {
                ButtonColors colors = buttonColors(kind);
                Color middle = colors.face[1], bottom = colors.face[2];
                Cut cut{corner, 4, corner, 4};
                // Pressing moves the front down by 3 and leaves its height alone, so the lip below
                // shrinks. At a height of 60 the front ends at 55, and at 58 when pressed.
                float width = size.width, face = buttonFace(height), y = pressed ? 3 : 0;
                Rect front{1, y + 1, width - 2, face - 1};
                // The shadow reaches 2 beyond each side and 6 below the button's own size.
                plate(canvas, {-2, 3, width + 4, height + 3}, cut, shadow.fade(0.5));
                plate(canvas, {0, 0, width, height}, cut, colors.lip, {abyss, 3});
                if (pressed) {
                  // The gradient is turned round, with the darkest color at the top, so the front
                  // looks sunk.
                  plate(
                      canvas, front, cut,
                      vertical(y, y + face,
                               {darker(bottom, 0.15), darker(middle, 0.18), darker(middle, 0.05)}));
                } else {
                  plate(canvas, front, cut, vertical(0, face, colors.face));
                  canvas.save();
                  // The gloss is a plain rectangle, and without the clip it would stick out over
                  // the cut corners.
                  canvas.clip(cutCorners(front, cut));
                  canvas.rect({0, 0, width, face * 0.46f}, white.fade(0.13));
                  canvas.restore();
                }
                plate(canvas, {2.5, y + 2.5f, width - 5, face - 4}, cut, {},
                      {colors.edge.fade(pressed ? 0.25 : 0.6), 1.5});
              },
              {corner + 4, 0, corner + 4, 0});
}

// The face is 2 smaller than the disc and raised by 1.5, so the lip shows 3.5 below it and only
// 0.5 above.
PictureRef roundButton(ButtonKind kind, float diameter) {
  float radius = diameter / 2;
  return part("round/" + std::to_string(int(kind)), {diameter, diameter}, [=](Canvas& canvas) {
    ButtonColors colors = buttonColors(kind);
    Point centre{radius, radius}, face{radius, radius - 1.5f};
    canvas.circle({radius, radius + 3}, radius + 1, shadow.fade(0.5));
    canvas.circle(centre, radius, colors.lip, {abyss, 3});
    canvas.circle(face, radius - 2, vertical(0, diameter, colors.face));
    canvas.circle(face, radius - 3, {}, {colors.edge.fade(0.6), 1.5});
  });
}

// Paints the disc alone, without any sign on it.
PictureRef helpButton(float diameter) {
  float radius = diameter / 2;
  return part("help", {diameter, diameter}, [=](Canvas& canvas) {
    canvas.circle({radius, radius}, radius, vertical(0, diameter, {steel5, navy7}), {abyss, 3});
    canvas.circle({radius, radius}, radius - 1.5f, {}, {steel4, 1.5});
  });
}

PictureRef closeButton(float side) {
  return part("close", {side, side}, [=](Canvas& canvas) {
    Rect area{0, 0, side, side};
    plate(canvas, {0, 3, side, side}, 9, shadow.fade(0.6));
    plate(canvas, area, 9,
          vertical(0, side, {Color::hex(0xE8655A), Color::hex(0xB62F2E), Color::hex(0x7C1A1E)}),
          {abyss, 3});
    plate(canvas, inner(area, 2), 8, {}, {Color::hex(0xFFC2B4, 0.55), 1.5});
    // The cross reaches 18 % of the side from the middle: for a side of 40 it runs from 12.8 to
    // 27.2.
    float centre = side / 2, arm = side * 0.18f;
    // The dark cross, 2 lower, has to come first, as the light one is painted over it and leaves
    // it as a shadow.
    for (auto [color, low] :
         {std::pair{Color::hex(0x280408, 0.7), 2.f}, {Color::hex(0xFFF2EA), 0.f}}) {
      Stroke stroke{color, 5, true};
      canvas.line({{centre - arm, centre - arm + low}, {centre + arm, centre + arm + low}}, stroke);
      canvas.line({{centre + arm, centre - arm + low}, {centre - arm, centre + arm + low}}, stroke);
    }
  });
}

// Only the first two corners are cut; the others stay square so that the tab stands flush on what
// it belongs to.
PictureRef tab(float height, bool selected) {
  constexpr float corner = 12, width = 2 * corner + 16;
  return part(selected ? "tab/selected" : "tab", {width, height},
              [=](Canvas& canvas) {
                plate(canvas, {0, 0, width, height}, {corner, corner, 0, 0},
                      selected ? vertical(0, height,
                                          {Color::hex(0xFFE6A0), Color::hex(0xE3AE48),
                                           Color::hex(0xA06E22)})
                               : vertical(0, height, {navy6, navy8, navy9}),
                      {abyss, 3});
                // This line starts 2 from the top but runs to the full height, so the light line
                // closes right at the foot of the tab.
                plate(canvas, {2, 2, width - 4, height - 2}, {corner - 1, corner - 1, 0, 0}, {},
                      {selected ? Color::hex(0xFFF9E3, 0.8) : steel4.fade(0.5), 1.5});
              },
              {corner + 4, 0, corner + 4, 0});
}

PictureRef checkBox(float side, bool on) {
  return part(on ? "check/on" : "check", {side, side}, [=](Canvas& canvas) {
    Rect area{0, 0, side, side};
    plate(canvas, area, 6, vertical(0, side, {Color::hex(0x050D18), Color::hex(0x12263F)}),
          {abyss, 2.5});
    plate(canvas, inner(area, 1.5f), 5, {}, {on ? brass4 : steel4.fade(0.9), 2});
    // The mark is nearly as large as the box and sits 1 to the right and 1 up. Being on also turns
    // the inner line from steel to brass.
    if (on)
      paintIcon(canvas, "check-mark", {side / 2 + 1, side / 2 - 1}, side * 0.95f,
                {{Color::hex(0xD3FFD2), green, Color::hex(0x2FA64F)}, 1.6f, 0});
  });
}

// Points to the right, with its tip at half the height and a notch in its back; the other
// direction needs it mirrored.
PictureRef turnArrow() {
  constexpr float width = 24, height = 50;
  return part("turn-arrow", {width, height}, [](Canvas& canvas) {
    canvas.polygon({{0, 0}, {width, height / 2}, {0, height}, {width * 0.45f, height / 2}},
                   vertical(0, height, {brass1, brass3, brass4}), {abyss, 3});
  });
}

PictureRef sliderKnob() {
  constexpr float radius = 17;
  return part("slider/knob", {2 * radius, 2 * radius}, [](Canvas& canvas) {
    Point centre{radius, radius};
    // The shadow lies 3 lower and is 1 larger, so it shows mostly below the knob.
    canvas.circle({radius, radius + 3}, radius + 1, shadow.fade(0.5));
    canvas.circle(centre, radius,
                  vertical(0, 2 * radius, {brass1, Color::hex(0xE3AE48), Color::hex(0x8C5A10)}),
                  {abyss, 2.5});
    canvas.circle(centre, 10,
                  vertical(radius - 10, radius + 10, {Color::hex(0xB97416), Color::hex(0xF2BE4C)}),
                  {Color::hex(0x4A2504, 0.5), 1});
    // Three short lines across the middle, as a grip.
    for (float x : {-3.f, 0.f, 3.f})
      canvas.line({{radius + x, radius - 4}, {radius + x, radius + 4}},
                  {Color::hex(0x6E4510), 1.4f});
  });
}

// The focus changes only the inner line, in color and width, so the field keeps its size and its
// text does not move. The fixed 12 at each side hold the corners of 7 and leave 8 to stretch.
PictureRef editBox(float height, bool focused) {
  constexpr float width = 32;
  return part(focused ? "edit/focused" : "edit", {width, height},
              [=](Canvas& canvas) {
                Rect area{0, 0, width, height};
                plate(canvas, area, 7,
                      vertical(0, height, {Color::hex(0x040A13), Color::hex(0x0B1829)}),
                      {abyss, 2.5});
                plate(canvas, inner(area, 1.5f), 6, {},
                      focused ? Stroke{cyan, 2} : Stroke{steel4.fade(0.7), 1.5});
              },
              {12, 0, 12, 0});
}

}  // namespace look::picture
