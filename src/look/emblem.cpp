/*
 * Paints the emblem of a corps, alone or in a scene. An emblem's numbers pick the palettes for its
 * field and metal, and its border adds wings or laurels behind the shield. The emblem is drawn on
 * a sheet of its own, where the shield is 120 high about the origin, and then scaled, so the
 * picture, the scene and its flags all share one drawing. The scene is layered from the back: sea,
 * darkening, flags, emblem, sash and sparks.
 */
#include "look/emblem.h"

#include "look/festive/shapes.h"
#include "look/icons.h"

namespace look {
namespace {

using namespace festive;
using namespace palette;

// Numbers outside the table wrap round instead of reading past it: 9 gives "crimson" as 1 does,
// and -1, taken as unsigned, gives "gold".
Colors fieldOf(const Emblem& emblem) {
  constexpr const char* palettes[] = {"ocean", "crimson", "jade",    "royal",
                                      "ember", "frost",   "blossom", "gold"};
  return colorsOf(palettes[unsigned(emblem.field) % std::size(palettes)]);
}

// In the order gold, silver, bronze, each from its lightest to its deepest color. Other numbers
// wrap round as in fieldOf().
Colors metalOf(const Emblem& emblem) {
  constexpr Colors metals[] = {
      goldMetal,
      {Color::hex(0xFFFFFF), Color::hex(0xC9D8E6), Color::hex(0x7F93A8), Color::hex(0x34424F)},
      {Color::hex(0xFFE0C2), Color::hex(0xDB8F52), Color::hex(0x94501F), Color::hex(0x45220A)}};
  return metals[unsigned(emblem.metal) % std::size(metals)];
}

std::string nameOf(const Emblem& emblem) {
  return emblem.icon + "/" + emblem.border + "/" + std::to_string(emblem.field) + "/" +
         std::to_string(emblem.metal);
}

// Runs from -58 to 62, the 120 units that paintEmblem() divides by. The points are scaled here and
// not on the canvas, so that the edge keeps the width it was given.
void shield(Canvas& canvas, float scale, const Paint& fill, const Stroke& edge) {
  const auto at = [scale](float x, float y) { return Point{x * scale, y * scale}; };
  canvas.moveTo(at(0, -58));
  canvas.quadTo(at(24, -44), at(48, -46));
  canvas.curveTo(at(52, 10), at(40, 42), at(0, 62));
  canvas.curveTo(at(-40, 42), at(-52, 10), at(-48, -46));
  canvas.quadTo(at(-24, -44), at(0, -58));
  canvas.close();
  canvas.finish(fill, edge);
}

void wings(Canvas& canvas, const Colors& metal, float line) {
  for (const float side : {-1.f, 1.f}) {
    // Painted from the lowest and shortest feather to the top one, so that each overlaps the one
    // below. The tips go from 78 out at the bottom to 138 at the top.
    for (float i = 4; i >= 0; --i) {
      const float x = 138 - i * 15, y = -58 + i * 22;
      canvas.polygon({{side * 30, -30 + i * 11},
                      {side * x, y},
                      {side * (x - 14), y + 19},
                      {side * 30, -12 + i * 13}},
                     vertical(y, y + 44, {metal.light, metal.mid, metal.dark}),
                     {abyss, line, true});
    }
  }
  for (const float i : {-1.f, 1.f, 0.f})
    paintIcon(canvas, "round-star", {i * 27, i == 0 ? -74.f : -64.f}, i == 0 ? 28 : 20,
              {{metal.light, metal.mid}, 1.4f, 0});
}

void paintEmblem(Canvas& canvas, const Emblem& emblem, Point centre, float shieldHeight) {
  const Colors field = fieldOf(emblem), metal = metalOf(emblem);
  // In units of the sheet, so it is scaled along with the rest. Up to a shield height of 100 this
  // comes out at about 1.7 on the picture, however small the emblem; above that, lines grow with
  // it, to about 2.4 at 146.
  const float line = std::max(2.f, 200 / shieldHeight);
  canvas.save();
  canvas.translate(centre.x, centre.y);
  canvas.scale(shieldHeight / 120, shieldHeight / 120);
  // The border has to be painted before the shield, which covers its middle. Any other word, such
  // as "plain", adds nothing.
  if (emblem.border == "wings") wings(canvas, metal, line);
  if (emblem.border == "laurels")
    paintIcon(canvas, "laurels", {0, 6}, 176,
              {{metal.light, metal.mid, metal.dark}, line * 0.7f, 3});
  shield(canvas, 1, vertical(-58, 62, {metal.light, metal.mid, metal.dark}),
         {abyss, line * 1.3f, true});
  shield(canvas, 0.85f, vertical(-50, 54, {field.mid, field.dark, field.deep}),
         {metal.deep, line * 0.8f});
  // The icon is gold whatever the metal of the shield.
  relief(canvas, emblem.icon, {-1, -2}, 62, goldMetal);
  canvas.restore();
}

// The emblem comes as a copy because its border is replaced below.
void flag(Canvas& canvas, float x, Emblem emblem) {
  const Colors field = fieldOf(emblem);
  // The same swallow-tailed shape, drawn in by the given amount: 0 for the cloth, 7 for the brass
  // line. The top stays at -4, outside the picture, so the flag seems to hang from above.
  const auto outline = [x](float in) {
    return std::array<Point, 5>{{{x - 40 + in, -4},
                                 {x + 40 - in, -4},
                                 {x + 40 - in, 218 - in * 1.6f},
                                 {x, 190 - in},
                                 {x - 40 + in, 218 - in * 1.6f}}};
  };
  // Light and dark take turns across the width, which makes the cloth look folded.
  const auto cloth = linear({x - 40, 0}, {x + 40, 0},
                            {{0, field.deep},
                             {0.25, field.mid},
                             {0.5, field.dark},
                             {0.75, mix(field.mid, field.dark, 0.3)},
                             {1, field.deep}});
  canvas.polygon(outline(0), cloth, {abyss, 3});
  canvas.polygon(outline(7), {}, {brass3, 2});
  paintIcon(canvas, "round-star", {x, 42}, 18, {brassShades, 0, 1});
  emblem.border = "laurels";
  paintEmblem(canvas, emblem, {x, 98}, 42);
}

// The tails go first, as the band covers their inner ends. For 310 by 52 each tail starts 21
// inside the band's end and reaches 32 beyond it, so the whole is about 375 wide.
void sash(Canvas& canvas, Point centre, Size size, const Colors& colors) {
  const auto [x, y] = centre;
  const auto [w, h] = size;
  for (const float side : {-1.f, 1.f}) {
    const float end = x + side * (w / 2 + h * 0.62f), in = x + side * (w / 2 - h * 0.4f);
    canvas.polygon({{in, y - h * 0.28f},
                    {end, y - h * 0.22f},
                    {end - side * h * 0.3f, y + h * 0.24f},
                    {end, y + h * 0.72f},
                    {in, y + h * 0.66f}},
                   vertical(y, y + h, {colors.dark, colors.deep}), {abyss, 2.5f});
  }
  canvas.polygon(
      {{x - w / 2, y - h / 2},
       {x + w / 2, y - h / 2},
       {x + w / 2 - h * 0.16f, y + h / 2},
       {x - w / 2 + h * 0.16f, y + h / 2}},
      vertical(y - h / 2, y + h / 2, {colors.mid, mix(colors.mid, colors.dark, 0.4), colors.dark}),
      {abyss, 3});
  for (const float edge : {y - h / 2 + 4, y + h / 2 - 4})
    canvas.line({{x - w / 2 + h * 0.2f, edge}, {x + w / 2 - h * 0.2f, edge}},
                {brass3.fade(0.8), 1.5f});
}

}  // namespace

engine::PictureRef emblem(const Emblem& emblem, float height) {
  // Wings span 276 units of the sheet, which is 1.43 times the height when the shield takes 0.62
  // of it; 1.55 leaves some room for their outlines.
  const Size size{emblem.border == "wings" ? height * 1.55f : height, height};
  return engine::painted("emblem/" + nameOf(emblem), size, [=](Canvas& canvas) {
    paintEmblem(canvas, emblem, {size.width / 2, height * 0.51f}, height * 0.62f);
  });
}

engine::PictureRef emblemScene(const Emblem& emblem, Size size) {
  return engine::painted("emblemScene/" + nameOf(emblem), size, [=](Canvas& canvas) {
    const auto [w, h] = size;
    const Colors night = colorsOf("royal");
    backdrop(canvas, size, {colorsOf("ember"), "sea", {w * 0.39f, 200}, 1.6f, 3});
    // The two gradients fade to nothing toward each other and leave a clear band from 200 to 212.
    // The rectangle below it needs a scene higher than 212.
    canvas.rect({0, 0, w, 200},
                vertical(0, 200, {night.deep.fade(0.9), night.dark.fade(0.5), night.dark.fade(0)}));
    canvas.rect({0, 212, w, h - 212},
                vertical(212, h, {navy9.fade(0), navy9.fade(0.9), Color::hex(0x10243B)}));
    for (const float x : {64.f, w - 64}) flag(canvas, x, emblem);
    // The shield ends at about 209, just above the sash, whose upper edge is at 214.
    paintEmblem(canvas, emblem, {w / 2, 134}, 146);
    sash(canvas, {w / 2, sashFromTop}, {310, 52}, fieldOf(emblem));
    spark(canvas, {w / 2 - 58, 70}, 11);
    spark(canvas, {w / 2 + 104, 78}, 8);
  });
}

}  // namespace look
