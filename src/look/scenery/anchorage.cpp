/*
 * Paints a night scene at sea as one picture, layer upon layer from the far sky to the nearest
 * ship. The layers share the line of the horizon, from which nearly all heights are measured, and
 * the moon's x, which places both the moon and its glitter on the water. They also draw from one
 * sequence of dice, so an added or removed throw, or another order of the layers, changes
 * everything scattered after it.
 */
#include "look/scenery/anchorage.h"

#include <array>
#include <cmath>

#include "look/scenery/units.h"

namespace look {
namespace {

constexpr Size size{640, 960};
// The horizon is a y, the moon an x; the moon's own height is 104 above the horizon.
constexpr float horizon = 650, moon = 452;
constexpr Color window = rgb(0xFFC766);

void sky(Canvas& canvas, Dice& dice) {
  haze(canvas, {moon, horizon - 104}, 220, palette::steel4, 0.45);
  canvas.circle({moon, horizon - 104}, 27,
                vertical(horizon - 131, horizon - 77, {palette::white, palette::steel3}));
  for (const auto& [x, y, radius] : {std::array{-9.f, -110.f, 6.f}, {8.f, -97.f, 4.f}})
    canvas.circle({moon + x, horizon + y}, radius, palette::steel4.fade(0.35));
  // Thin clouds, painted after the moon so that they can drift across it. Values within braces are
  // evaluated from left to right, so the order of the two throws is fixed.
  for (int i = 0; i < 9; ++i) {
    const float width = dice(90, 230);
    canvas.roundRect({dice(-60, 560), horizon - dice(60, 150), width, 7}, 3.5f,
                     palette::steel3.fade(0.09));
  }
}

// The higher the fewer, so that the sky fades out.
void stars(Canvas& canvas, Dice& dice) {
  // Squaring `high` crowds the stars toward the horizon: 0.5 gives a y of 420 of 560, so about
  // half of them lie in the lowest quarter. At 1 a star would stand at the upper edge with no
  // light left.
  for (int i = 0; i < 130; ++i) {
    const float high = dice(0, 1);
    const float radius = dice(0.7f, 1.7f), light = dice(0.2f, 0.8f) * (1 - high);
    canvas.circle({dice(0, size.width), (horizon - 90) * (1 - high * high)}, radius,
                  palette::ice.fade(light));
  }
}

// A beam that sweeps the sky from a ship.
void searchlight(Canvas& canvas, Point lamp, Point end) {
  // Measured to each side of the middle, so the beam ends 104 wide. Lamp and end must differ,
  // since their distance is a divisor.
  constexpr float widthAtEnd = 52;
  const Point way = end - lamp;
  const Point aside = Point{-way.y, way.x} * (widthAtEnd / std::hypot(way.x, way.y));
  canvas.polygon({lamp, end + aside, end - aside},
                 linear(lamp, end, {{0, palette::ice.fade(0.26)}, {1, palette::ice.fade(0)}}));
}

// The ridge has no gaps: even two of the lowest peaks reach 2 * 44.2 points toward each other,
// more than the widest step of 86. It starts and ends outside the picture.
void mountains(Canvas& canvas, Dice& dice) {
  for (float at = -20; at < size.width + 60; at += dice(44, 86)) {
    const float high = dice(26, 74), wide = high * 1.7f;
    canvas.polygon(
        {{at - wide, horizon}, {at, horizon - high}, {at + wide, horizon}},
        vertical(horizon - high, horizon, {palette::steel5.fade(0.5), palette::navy6.fade(0.2)}));
  }
}

// Houses and cranes along the shore, with lights that the water mirrors.
void harbor(Canvas& canvas, Dice& dice) {
  // The houses get lower away from the left edge, to half their height at 210. Each wall reaches 2
  // points below the horizon, and a house less than 7 high has no windows.
  for (float at = 0; at < 300; at += dice(13, 30)) {
    const float wide = dice(14, 30), high = dice(8, 38) * (1 - at / 420);
    canvas.rect({at, horizon - high, wide, high + 2}, palette::ink.fade(0.9));
    for (float x = at + 3; x < at + wide - 3; x += 6)
      for (float y = horizon - high + 4; y < horizon - 3; y += 7)
        if (dice(0, 1) > 0.55f) canvas.rect({x, y, 2.4f, 3}, window.fade(0.75));
    canvas.rect({at + 4, horizon + 5, 3, dice(12, 46)}, window.fade(0.13));
  }
  // Each crane has a mast with a long arm to the right, a short one to the left, a hanging cable
  // and a red lamp on top.
  for (const float at : {92.f, 168.f, 236.f}) {
    const Stroke steel{palette::ink, 3};
    canvas.line({{at, horizon}, {at, horizon - 58}, {at + 40, horizon - 50}}, steel);
    canvas.line({{at - 16, horizon - 50}, {at, horizon - 58}, {at, horizon - 66}}, steel);
    canvas.line({{at + 34, horizon - 50}, {at + 34, horizon - 30}}, {palette::ink, 1.5f});
    canvas.circle({at, horizon - 67}, 2, palette::red);
  }
}

void sea(Canvas& canvas, Dice& dice) {
  canvas.rect(
      {0, horizon, size.width, size.height - horizon},
      vertical(horizon, size.height,
               {palette::steel5.fade(0.5), palette::navy7.fade(0.55), palette::ink.fade(0.3)}));
  canvas.rect({0, horizon, size.width, 1.5f}, palette::steel3.fade(0.4));
  // `near` runs from 0 at the horizon to 1 at the front. Its square packs the glints toward the
  // horizon as distance would: 0.5 lies only 75 points below it. The first 60 form the moon's
  // track, which widens from 26 to 96 points on each side; the others are faint and lie anywhere.
  for (int i = 0; i < 130; ++i) {
    const float near = dice(0, 1);
    const bool glitters = i < 60;
    const float reach = 26 + 70 * near;
    const float x = glitters ? moon + dice(-reach, reach) : dice(0, size.width);
    const float length = dice(8, 34) * (0.5f + near);
    canvas.rect({x - length / 2, horizon + 3 + near * near * (size.height - horizon - 20), length,
                 1 + near * 1.3f},
                palette::ice.fade(glitters ? 0.34 - near * 0.2 : 0.07));
  }
}

// Runs the unit's own painter on this canvas. The centering uses the size of the picture, and the
// opacity ends with the restore, so it does not carry over to the next ship.
void ship(Canvas& canvas, UnitKind kind, Point centre, float width, double strength) {
  const auto picture = unitPicture(kind, Side::Own, width);
  canvas.save();
  canvas.translate(centre.x - picture->size.width / 2, centre.y - picture->size.height / 2);
  canvas.opacity(strength);
  picture->paint(canvas);
  canvas.restore();
}

}  // namespace

engine::PictureRef anchorage() {
  return engine::painted("anchorage", size, [](Canvas& canvas) {
    Dice dice(5);
    stars(canvas, dice);
    sky(canvas, dice);
    mountains(canvas, dice);
    sea(canvas, dice);
    // After the sea, because the reflections of the lights lie on the water.
    harbor(canvas, dice);
    searchlight(canvas, {118, horizon + 44}, {290, horizon - 470});
    searchlight(canvas, {546, horizon + 16}, {250, horizon - 380});
    // From far to near: each ship is lower, larger and stronger than the one before. The warships
    // follow the beams, whose lamps are placed just above their centers.
    ship(canvas, UnitKind::Warship, {540, horizon + 46}, 120, 0.75);
    ship(canvas, UnitKind::Warship, {112, horizon + 88}, 170, 0.85);
    ship(canvas, UnitKind::Carrier, {380, horizon + 150}, 330, 0.9);
  });
}

}  // namespace look
