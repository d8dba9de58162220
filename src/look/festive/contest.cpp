/*
 * Paints the parts of a tournament: the ground on which two sides meet, and the bracket with its
 * cells, lines, cup and day plates. SideLook decides the fills and, written as digits, goes into
 * the names, so a changed result asks for a differently named picture. Cells take their size from
 * bracketWidth and bracketPlace, whereas the lines rely on end points that the caller has worked
 * out to fit them.
 */
#include "look/festive/contest.h"

#include "look/icons.h"
#include "look/pictures.h"

namespace look::festive {
namespace {

using namespace engine;
using namespace palette;

// One digit for a side, in order: Own against Lost gives "12". This stays unambiguous as long as
// SideLook has no value above 9.
template <class Sides>
std::string looksName(const Sides& sides) {
  std::string name;
  for (const auto side : sides) name += std::to_string(int(side));
  return name;
}

// The gradient is given in canvas coordinates, so it needs the top of the place; otherwise the
// second place of a cell would not start its own. What is left at the end is SideLook::Other.
Paint placeFill(SideLook look, float top) {
  const auto hex = [](std::uint32_t rgb) { return Color::hex(rgb); };
  const float bottom = top + bracketPlace;
  if (look == SideLook::Own) return vertical(top, bottom, {hex(0x2C8564), hex(0x1B5F4C)});
  if (look == SideLook::Lost) return vertical(top, bottom, {hex(0x17222F), hex(0x111A26)});
  if (look == SideLook::Empty) return vertical(top, bottom, {hex(0x14273D), hex(0x0E1C2F)});
  return vertical(top, bottom, {hex(0x2F5C8C), hex(0x1C3A5C)});
}

}  // namespace

PictureRef versusGround(Size size, std::array<SideLook, 2> sides) {
  return painted("festive/versus/" + looksName(sides), size, [=](Canvas& canvas) {
    constexpr float cut = 12;
    const Rect all{0, 0, size.width, size.height};
    const float middle = size.width / 2, slant = size.height * 0.16f;
    // One Lost side is enough. It dims the glow in the middle and turns the frame from brass to
    // steel.
    const bool isDecided = sides[0] == SideLook::Lost || sides[1] == SideLook::Lost;
    canvas.save();
    canvas.clip(cutCorners(inner(all, 1), cut));
    // The left side is blue and the right one red whichever of them is Own; a loss replaces the
    // color with a darkened gray.
    for (const int side : {0, 1}) {
      Colors colors = colorsOf(side == 0 ? "ocean" : "crimson");
      if (sides[std::size_t(side)] == SideLook::Lost) {
        const auto gray = qualityColors(1);
        colors = {darker(gray.light, 0.45), darker(gray.mid, 0.45), darker(gray.dark, 0.45),
                  darker(gray.deep, 0.45)};
      }
      const float edge = side == 0 ? 0 : size.width;
      canvas.save();
      // The side's half, up to the slanted seam. At 400 x 100 the seam runs from (216, 0) to (184,
      // 100). The inner save() and restore() end this clip before the other side sets its own.
      canvas.clip(
          {{middle + slant, 0}, {edge, 0}, {edge, size.height}, {middle - slant, size.height}});
      canvas.rect(
          all,
          linear({middle, 0}, {edge, 0},
                 {{0, mix(colors.mid, colors.dark, 0.45)}, {0.5, colors.dark}, {1, colors.deep}}));
      // Both sides cast their rays from the same centre, so the pattern meets at the seam.
      rays(canvas, {middle, size.height / 2}, size.width * 0.55f, 20, colors.light, 0.2);
      canvas.restore();
    }
    canvas.line({{middle + slant, 0}, {middle - slant, size.height}}, {abyss, 7});
    canvas.line({{middle + slant, 0}, {middle - slant, size.height}}, {brass3, 2.5f});
    glow(canvas, {middle, size.height / 2}, size.height * 0.6f, amber, isDecided ? 0.3 : 0.8);
    canvas.restore();
    plate(canvas, inner(all, 1.5f), cut, {}, {abyss, 3});
    plate(canvas, inner(all, 3.2f), cut - 1, {},
          isDecided ? Stroke{steel4.fade(0.7), 1.5f} : Stroke{brass4, 2});
  });
}

PictureRef bracketCell(const std::vector<SideLook>& places, bool isToday) {
  const Size size{bracketWidth, bracketPlace * float(places.size())};
  const auto paint = [=](Canvas& canvas) {
    constexpr float cut = 10;
    const Rect all{0, 0, size.width, size.height};
    // Three strokes on one outline, the wide ones faint and the narrow one strong, add up to a
    // glow that fades outwards. They come before the fills, which cover their inner halves.
    if (isToday)
      for (auto [width, strength] : {std::pair{18.f, 0.1}, {12.f, 0.16}, {7.f, 0.34}})
        look::plate(canvas, all, cut, {}, {Color::hex(0xFFC93F, strength), width});
    canvas.save();
    canvas.clip(cutCorners(all, cut));
    for (std::size_t at = 0; at < places.size(); ++at) {
      const float top = float(at) * bracketPlace;
      canvas.rect({0, top, size.width, bracketPlace}, placeFill(places[at], top));
      // Straddles the border, from 43 to 45 for the second place. It follows the fill of its own
      // place, which would otherwise hide the lower half.
      if (at > 0) canvas.rect({0, top - 1, size.width, 2}, abyss);
    }
    canvas.restore();
    look::plate(canvas, all, cut, {}, {abyss, 2.5f});
    look::plate(canvas, inner(all, 1.5f), cut - 1, {},
                isToday ? Stroke{brass1, 2.5f} : Stroke{steel4.fade(0.6), 1.2f});
  };
  return picture::part("festive/cell/" + looksName(places) + (isToday ? "t" : ""), size, paint);
}

PictureRef bracketGround(Size size, float split) {
  const auto name = "festive/bracket/" + std::to_string(int(split));
  return painted(name, size, [=](Canvas& canvas) {
    canvas.save();
    canvas.clip(Rect{0, 0, size.width, split});
    backdrop(canvas, {size.width, split},
             {colorsOf("ocean"), "rays", {size.width * 0.9f, split * 0.35f}, 2.4f, 4});
    canvas.rect({0, 0, size.width, split}, ink.fade(0.45));
    canvas.restore();
    // The clip is already restored here, so leaving early keeps save() and restore() paired.
    if (split >= size.height) return;  // nobody plays on after a loss
    canvas.rect({0, split, size.width, size.height - split},
                vertical(split, size.height, {Color::hex(0x2A1428), Color::hex(0x140E20)}));
    canvas.rect({0, split, size.width, 2}, red.fade(0.6));
    paintIcon(canvas, "broken-shield", {bracketWidth * 0.65f, (split + size.height) / 2 + 20}, 150,
              {{red.fade(0.13)}, 0, 0});
  });
}

// The name lists the end points in whole numbers and the state, so (180, 22) to (240, 66), taken,
// adds "/180/22/240/66/1". Moving a cell or deciding a match thus changes the name.
PictureRef bracketLines(Size size, const std::vector<BracketLine>& lines) {
  std::string name = "festive/lines";
  for (const auto& [from, to, isTaken] : lines)
    for (const float number : {from.x, from.y, to.x, to.y, float(isTaken)})
      name += "/" + std::to_string(int(number));
  return painted(name, size, [=](Canvas& canvas) {
    const auto draw = [&](const BracketLine& line, const Stroke& stroke) {
      const auto [from, to, taken] = line;
      // The upright stretch stands 28 before the target. From (180, 22) to (240, 66) the line
      // passes (205, 22), (212, 29), (212, 59) and (219, 66). Two bends of 7 need a height of 14;
      // below that they are dropped. `from` should lie at least 35 left of `to`, or the line
      // doubles back.
      const float middle = to.x - 28, corner = std::abs(to.y - from.y) < 14 ? 0 : 7;
      const float way = to.y > from.y ? 1 : -1;
      canvas.line({from,
                   {middle - corner, from.y},
                   {middle, from.y + way * corner},
                   {middle, to.y - way * corner},
                   {middle + corner, to.y},
                   to},
                  stroke);
    };
    // Three passes over the whole list: dark edges first, then open lines, then taken ones. Drawn
    // line by line, a later dark edge would cut through earlier lines, and an open line could
    // cover the brass of a taken one where they share a stretch.
    for (const auto& line : lines) draw(line, {abyss, 8});
    for (const auto& line : lines)
      if (!line.isTaken) draw(line, {steel5, 3.5f});
    for (const auto& line : lines)
      if (line.isTaken) draw(line, {brass3, 3.5f});
  });
}

PictureRef championCup(float width) {
  return painted("festive/champion", {width, width}, [=](Canvas& canvas) {
    const Point centre{width / 2, width / 2};
    haze(canvas, centre, width * 0.5f, Color::hex(0xFF9A3B), 1);
    paintIcon(canvas, "laurels", centre, width * 0.94f, {{brass3, brass4, brass5}, 1.5f, 3});
    // The cup stands a little above the centre of the laurels and covers their middle; the sparks
    // come last to lie on the metal.
    relief(canvas, "trophy-cup", centre - Point{0, 3}, width * 0.68f, goldMetal);
    spark(canvas, {width * 0.33f, width * 0.2f}, width * 0.07f);
    spark(canvas, {width * 0.62f, width * 0.34f}, width * 0.04f);
  });
}

PictureRef dayPlate(Size size, bool isToday) {
  return picture::part(isToday ? "festive/day/today" : "festive/day", size, [=](Canvas& canvas) {
    const float tip = size.height / 2;
    // An arrow with a notch behind. At 100 x 40 the point is at (100, 20) and the notch at (20,
    // 20), so a next plate set 80 further right takes the point into its notch.
    canvas.polygon({{0, 0},
                    {size.width - tip, 0},
                    {size.width, tip},
                    {size.width - tip, size.height},
                    {0, size.height},
                    {tip, tip}},
                   isToday ? vertical(0, size.height, {Color::hex(0xFFE6A0), Color::hex(0xC98B2A)})
                           : vertical(0, size.height, {navy6, navy8}),
                   {abyss, 2.5f});
  });
}

}  // namespace look::festive
