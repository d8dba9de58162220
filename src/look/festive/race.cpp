/*
 * Paints the boat race: the plate and ship of a lane, the foam behind it, and one screen of sea.
 * The public functions hand engine::painted a name built from their inputs, a size and a painter
 * that holds copies of those inputs. Ship parts are given as places on the ship, which on() turns
 * into picture points, while the sea is laid out straight in picture units. Nothing is sorted by
 * depth, so the order of the calls decides what covers what.
 */
#include "look/festive/race.h"

#include "look/festive/shapes.h"
#include "look/icons.h"
#include "look/scenery/iso.h"

namespace look::festive {
namespace {

using namespace engine;
using namespace palette;

// Runs from light to dark. The deck house takes 0, 1 and 2 for its top, front and side, so the
// order matters.
constexpr Color steel[] = {Color::hex(0xE4EDF5), Color::hex(0x9DB1C2), Color::hex(0x5F7488),
                           Color::hex(0x2D4053)};

// A place on the ship: along it, across to its far side, and up.
Point on(float along, float across, float up) {
  // Picture y grows downward, so height is subtracted. on(70, 22, 13) gives x = 70 + 9.24 and y =
  // -13 - 5.72, or (79.24, -18.72).
  return {along + 0.42f * across, -up - 0.26f * across};
}

struct House {
  float x, y, z, width, depth, height;
};

// Paints the three faces that can be seen from the front, above and right. x, y and z are the near
// left foot, in the terms of on().
void house(Canvas& canvas, const House& box, Color top, Color front, Color side) {
  const auto& [x, y, z, width, depth, height] = box;
  const float right = x + width, far = y + depth, roof = z + height;
  canvas.polygon({on(right, y, z), on(right, far, z), on(right, far, roof), on(right, y, roof)},
                 side, {abyss, 2});
  canvas.polygon({on(x, y, z), on(right, y, z), on(right, y, roof), on(x, y, roof)}, front,
                 {abyss, 2});
  canvas.polygon({on(x, y, roof), on(right, y, roof), on(right, far, roof), on(x, far, roof)}, top,
                 {abyss, 1.5f});
}

void waves(Canvas& canvas, Size size) {
  Dice dice(9);
  // One ripple for each 1500 square units: 1200 by 600 gives 480.
  for (int i = 0; i < int(size.width * size.height / 1500); ++i) {
    // Braces evaluate from left to right, so x is drawn before y. Adding or moving a dice call
    // shifts the numbers of the ripples that follow.
    const Point at{dice(0, size.width - 30), dice(0, size.height)};
    const float length = dice(8, 30);
    const bool isLight = dice() > 0.5f;
    canvas.moveTo(at);
    canvas.quadTo({at.x + length / 2, at.y - 3.5f}, {at.x + length, at.y});
    canvas.finish(
        {},
        {(isLight ? Color::hex(0x8FE3EE) : Color::hex(0x062A48)).fade(dice(0.08f, 0.26f)), 1.6f});
  }
}

// A checkered line across all lanes.
void raceLine(Canvas& canvas, const RaceSea& sea) {
  constexpr float side = 13;
  int line = 0;
  for (float y = 0; y < sea.size.height; y += side, ++line) {
    for (int i : {0, 1}) {
      // The line leans left as it goes down, by the full slant at the lower edge. Two squares
      // stand side by side in a row, and line + i swaps their colors from one row to the next.
      const float x = sea.lineAt - sea.slant * y / sea.size.height + float(i) * side;
      canvas.rect({x, y, side, side}, (line + i) % 2 ? Color::hex(0xF2F8FC) : ink);
    }
  }
}

void beach(Canvas& canvas, const RaceSea& sea) {
  // Fills from a wavy edge to the right side of the picture. ahead moves the edge left, out to
  // sea, and also shifts the phase of the smaller wave, so the bands don't run quite parallel.
  const auto shore = [&](float ahead, const Paint& paint) {
    std::vector<Point> edge{{sea.size.width, 0}};
    for (float y = 0; y <= sea.size.height; y += 4)
      edge.push_back({sea.lineAt + 50 - ahead - sea.slant * y / sea.size.height +
                          std::sin(y * 0.045f) * 6 + std::sin(y * 0.11f + ahead) * 2.5f,
                      y});
    edge.push_back({sea.size.width, sea.size.height});
    canvas.polygon(edge, paint);
  };
  // From the farthest band to the nearest, since each later one covers the right part of those
  // before it. At the top the shallows begin about lineAt - 12 and the sand about lineAt + 50.
  shore(62, Color::hex(0x59D6D2, 0.2));
  shore(32, Color::hex(0x59D6D2, 0.4));
  shore(9, Color::hex(0xE6FFFF));
  shore(0, linear({sea.lineAt, 0}, {sea.size.width, 0},
                  {{0, Color::hex(0xD6BE86)}, {1, Color::hex(0xF2E2B4)}}));
  constexpr float each = 96, inland = 92;
  for (float y = 48; y < sea.size.height; y += each)
    relief(canvas, "palm-tree", {sea.lineAt + inland - sea.slant * y / sea.size.height, y}, 46,
           colorsOf("jade"));
}

}  // namespace

Color laneColor(int lane) {
  constexpr std::uint32_t colors[] = {0xE2473F, 0x3A93EA, 0x43B863, 0xA05FF0};
  // The clamp comes before the subtraction, so a lane below 1 can't wrap to a huge index. Lane 5
  // gives index 4 % 4 = 0, the red of lane 1.
  return Color::hex(colors[std::size_t(std::max(lane, 1) - 1) % std::size(colors)]);
}

// Just the plate in the lane's color; no digit is painted here.
PictureRef laneNumber(int lane, float side) {
  return painted("race/number/" + std::to_string(lane % 4), {side, side}, [=](Canvas& canvas) {
    const Color color = laneColor(lane);
    plate(canvas, {1, 1, side - 2, side - 2}, {5, 0, 0, 5},
          vertical(0, side, {lighter(color, 0.2), darker(color, 0.25)}), {abyss, 1.5f});
  });
}

PictureRef raceBoat(int lane) {
  return painted("race/boat/" + std::to_string(lane % 4), raceBoatSize, [=](Canvas& canvas) {
    const Color color = laneColor(lane);
    canvas.save();
    // Puts the ship's zero point near the bottom middle of the 136 by 50 picture. The tallest
    // corner, at height 33 and 63 across, lands at 43 - 0.81 * 49.38, about 3 units below the
    // upper edge.
    canvas.translate(68, 43);
    canvas.scale(0.81f, 0.81f);
    const std::vector<Point> hull{{-74, -14}, {76, -18}, {56, 3}, {-68, 3}};
    const std::vector<Point> deck{on(-80, 0, 13), on(60, 0, 13), on(70, 22, 13), on(46, 66, 13),
                                  on(-82, 66, 13)};
    // Both dark outlines go down before any fill, so no dark seam remains where hull and deck
    // meet.
    for (const auto& shape : {hull, deck}) canvas.polygon(shape, abyss, {abyss, 5, true});
    canvas.polygon(hull, vertical(-16, 3, {steel[3], steel[1], steel[2]}));
    canvas.polygon({{-70, -4}, {63, -4}, {58, 3}, {-68, 3}}, color);
    canvas.polygon(deck, vertical(-28, -16, {Color::hex(0x4C6073), Color::hex(0x6B8195)}),
                   {steel[0], 1.2f});
    canvas.line({on(-72, 16, 13), on(60, 16, 13)}, {brass3, 1.5f, false, {8, 6}});
    for (float along : {-58.f, 24.f, 46.f})
      paintIcon(canvas, "jet-fighter", {along + 10, -24}, 15, {{Color::hex(0xF2F8FC)}, 0, 1});
    // The second house stands on the first: 13 + 12 = 25. Move or resize one and the other must
    // follow.
    house(canvas, {-42, 52, 13, 32, 12, 12}, steel[0], steel[1], steel[2]);
    house(canvas, {-35, 54, 25, 18, 9, 8}, lighter(color, 0.5), color, darker(color, 0.3));
    // The bow wave comes last, over the foot of the hull.
    canvas.polygon({{66, -6}, {62, 5}, {30, 7}, {-20, 6}, {30, 3}, {52, 0}}, Color::hex(0xF2FFFF));
    canvas.restore();
  });
}

PictureRef raceWake(float length) {
  const Size size{length, 30};
  return painted("race/wake", size, [=](Canvas& canvas) {
    const Color foam = Color::hex(0xE6FFFF);
    // Fades in from left to right, as the ship is at the right end.
    canvas.polygon({{0, 2}, {length, 9}, {length, 22}, {0, 29}},
                   linear({0, 0}, {length, 0}, {{0, foam.fade(0)}, {1, foam.fade(0.5)}}));
    // The streaks draw together toward the ship: those starting at 7 and 23 end at 11 and 19.
    for (float y : {7.f, 15.f, 23.f})
      canvas.line(
          {{length * 0.3f, y}, {length, 15 + (y - 15) * 0.5f}},
          {linear({length * 0.3f, 0}, {length, 0}, {{0, white.fade(0)}, {1, white.fade(0.8)}}), 2});
  });
}

PictureRef raceSea(const RaceSea& sea) {
  const auto& size = sea.size;
  auto name = "race/sea/" + std::to_string(int(sea.shore));
  // Numbers enter the name cut to whole units.
  for (const float number : {sea.lineAt, sea.slant}) name += "/" + std::to_string(int(number));
  for (const float y : sea.buoys) name += "/" + std::to_string(int(y));
  return painted(name, size, [=](Canvas& canvas) {
    canvas.rect({0, 0, size.width, size.height},
                vertical(0, size.height,
                         {Color::hex(0x2B9AB4), Color::hex(0x1F7DA2), Color::hex(0x155A86),
                          Color::hex(0x0F4672)}));
    // Lightens every other lane. Five buoy lines give the strips 0 to 1 and 2 to 3; the bound also
    // copes with an empty list or an odd count.
    for (std::size_t i = 0; i + 1 < sea.buoys.size(); i += 2)
      canvas.rect({0, sea.buoys[i], size.width, sea.buoys[i + 1] - sea.buoys[i]}, white.fade(0.05));
    waves(canvas, size);
    if (sea.shore == Shore::Beach) beach(canvas, sea);
    constexpr float apart = 32;  // a whole number of pairs fits every screen
    for (float y : sea.buoys) {
      // At the beach the buoys stop at the slanted finish line instead of running up the sand.
      const float end =
          sea.shore == Shore::Beach ? sea.lineAt - sea.slant * y / size.height : size.width;
      canvas.line({{0, y}, {end, y}}, {Color::hex(0xE6FFFF, 0.3), 1});
      int number = 0;
      // Starting half a gap in keeps the spacing of 32 across the seam between two screens.
      for (float x = apart / 2; x < end; x += apart, ++number)
        canvas.ellipse({x, y}, 3.6f, 2.6f, Color::hex(number % 2 ? 0xF2F8FC : 0xFF6A58));
    }
    // Last, so that the checkered line lies over buoys, shallows and sand.
    if (sea.shore != Shore::Open) raceLine(canvas, sea);
  });
}

}  // namespace look::festive
