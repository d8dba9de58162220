/*
 * Paints what hides or surrounds a prize: boxes in two halves, a dais, a burst of light, a tree,
 * snow, cards and their table. The functions that return a picture settle its size, put whatever
 * else changes the look into its name, and hand painted() a lambda that draws from the top left
 * corner. These lambdas copy what they use, so they don't depend on the caller's arguments staying
 * alive. They draw from back to front, and the lattice and the backdrop, which would spill over an
 * edge, are clipped between save() and restore().
 */
#include "look/festive/boxes.h"

#include "look/icons.h"

namespace look::festive {
namespace {

using namespace engine;
using namespace palette;

// With "card" and "ocean/anchor" this gives "festive/card/ocean/anchor"; without `more` the name
// ends in a slash. An argument that changes the drawing but not the size has to go in here.
std::string nameOf(std::string_view kind, const std::string& more = {}) {
  return "festive/" + std::string(kind) + "/" + more;
}

// Pairs of crossing lines at 45 degrees. The middles run from half a side left of the square to
// nearly half a side right of it, so that the corners are covered too. The lines reach outside the
// square, which is why the caller clips first.
void lattice(Canvas& canvas, float side, Color color) {
  for (float x = -side; x < side; x += side * 0.14f) {
    for (float lean : {-1.f, 1.f}) {
      const float middle = x + side / 2;
      canvas.line({{middle - lean * side / 2, 0}, {middle + lean * side / 2, side}},
                  {color.fade(0.12), 1});
    }
  }
}

}  // namespace

// `width` is that of the box, not of the picture, which is larger. A chest of 180 gets 232 x 164,
// one of 360 gets 464 x 328; a gift of 150 gets 188 x 160.
Size boxSize(BoxKind kind, float width) {
  const float scale = width / (kind == BoxKind::Chest ? 180 : 150);
  return kind == BoxKind::Chest ? Size{232 * scale, 164 * scale} : Size{188 * scale, 160 * scale};
}

PictureRef boxHalf(BoxKind kind, Half half, float width, const std::string& palette) {
  const Size size = boxSize(kind, width);
  const auto name = std::string(kind == BoxKind::Chest ? "chest" : "gift") +
                    (half == Half::Lid ? "-lid" : "-body");
  return painted(nameOf(name, palette), size, [=](Canvas& canvas) {
    // Lid and body share this foot as well as the size. If one half moved it, the two pictures
    // would no longer close when laid on each other.
    const Point foot{size.width * 0.49f, size.height * 0.87f};
    boxHalf(canvas, kind, half, foot, width, colorsOf(palette));
  });
}

PictureRef daisPicture(float width, const std::string& palette) {
  const Size size{width, width * 0.34f};
  return painted(nameOf("dais", palette), size, [=](Canvas& canvas) {
    const float radius = width * 0.46f;
    dais(canvas, {width / 2, radius * 0.24f}, radius, colorsOf(palette));
  });
}

PictureRef burst(float side) {
  return painted(nameOf("burst"), {side, side}, [=](Canvas& canvas) {
    const Point centre{side / 2, side / 2};
    rays(canvas, centre, side / 2, 14, Color::hex(0xFFF0B0), 0.75);
    glow(canvas, centre, side * 0.4f, Color::hex(0xFFC94A), 0.7);
    // Even sparks are larger and nearer, odd ones smaller and farther out. As seven is odd, the
    // last and the first are both of the near kind.
    for (int i = 0; i < 7; ++i)
      spark(canvas, polar(centre, side * (i % 2 ? 0.38f : 0.3f), float(i) * fullTurn / 7 + 0.4f),
            side * (i % 2 ? 0.035f : 0.05f));
  });
}

PictureRef festiveTree(float height, bool odd) {
  const Size size{height * 0.8f, height};
  return painted(nameOf(odd ? "tree-odd" : "tree"), size, [=](Canvas& canvas) {
    const float middle = size.width / 2;
    // x counts from the trunk and y from the top, both in heights. The width of 0.8 heights leaves
    // 0.4 to either side, and the widest boughs take 0.36 of it.
    const auto at = [&](float x, float y) { return Point{middle + x * height, y * height}; };
    canvas.ellipse(at(0, 0.95f), height * 0.26f, height * 0.04f, shadow.fade(0.5));
    canvas.rect(
        {middle - height * 0.05f, height * 0.8f, height * 0.1f, height * 0.15f},
        linear(at(-0.05f, 0), at(0.05f, 0), {{0, Color::hex(0x9A6A3A)}, {1, Color::hex(0x4A2C14)}}),
        {abyss, 2.5f});
    // Top, foot and half width of a tier, the lowest first, so that a higher tier overlaps the one
    // below.
    constexpr float tiers[][3] = {
        {0.5f, 0.84f, 0.36f}, {0.3f, 0.64f, 0.29f}, {0.12f, 0.42f, 0.21f}};
    for (const auto& [top, foot, half] : tiers) {
      const std::vector<Point> boughs{at(0, top),          at(half * 0.62f, foot - 0.07f),
                                      at(half, foot),      at(half * 0.4f, foot + 0.025f),
                                      at(0, foot + 0.04f), at(-half * 0.4f, foot + 0.025f),
                                      at(-half, foot),     at(-half * 0.62f, foot - 0.07f)};
      canvas.polygon(
          boughs,
          linear(
              at(-half, 0), at(half, 0),
              {{0, Color::hex(0x57C878)}, {0.5, Color::hex(0x1F8A4C)}, {1, Color::hex(0x0C4A30)}}),
          {abyss, 2.5f, true});
    }
    static constexpr std::uint32_t colors[] = {0xFF5A4C, 0xFFD35A, 0x5AC8FF, 0xFF8AD8};
    // The count runs on through the tiers, from 1 to 12, and picks both color and state. With
    // `odd` the numbers 1, 3, 5 and so on shine, without it 2, 4, 6, so the two pictures
    // complement each other.
    int light = 0;
    for (const auto& [top, foot, half] : tiers) {
      for (float x : {-0.7f, -0.25f, 0.2f, 0.65f}) {
        const Point centre = at(half * x, foot - 0.02f - 0.03f * std::abs(x));
        const bool isOn = ++light % 2 == odd;
        const Color color = Color::hex(colors[std::size_t(light) % std::size(colors)]);
        if (isOn) haze(canvas, centre, height * 0.07f, color, 0.9);
        canvas.circle(centre, height * 0.019f, isOn ? lighter(color, 0.5) : color, {abyss, 1.5f});
      }
    }
    std::vector<Point> star;
    // Ten corners, by turns far and near, make five points. The quarter turn taken off sets the
    // first one upright.
    for (int i = 0; i < 10; ++i)
      star.push_back(polar(at(0, 0.1f), height * (i % 2 ? 0.028f : 0.07f),
                           fullTurn * (float(i) / 10 - 0.25f)));
    haze(canvas, at(0, 0.1f), height * 0.14f, Color::hex(0xFFE08A), 0.8);
    canvas.polygon(star, vertical(0, height * 0.17f, {brass1, brass4}), {abyss, 2, true});
  });
}

PictureRef snowDrift(Size size) {
  return painted(nameOf("snow"), size, [=](Canvas& canvas) {
    const Point centre{size.width / 2, size.height / 2};
    // The centre serves as the two radii as well, since it is half the width and half the height.
    canvas.ellipse(centre, centre.x, centre.y,
                   vertical(0, size.height, {Color::hex(0xF4FBFF), Color::hex(0x9CC4E8)}));
    for (float x : {0.24f, 0.5f, 0.78f})
      canvas.ellipse({size.width * x, size.height * 0.4f}, size.width * 0.14f, size.height * 0.2f,
                     white.fade(0.5));
  });
}

PictureRef cardBack(float side, const std::string& palette, const std::string& icon) {
  const Size size{side, side};
  return painted(nameOf("card", palette + "/" + icon), size, [=](Canvas& canvas) {
    const Colors colors = colorsOf(palette);
    const Rect all{2, 2, side - 4, side - 4};
    plate(canvas, all, side * 0.12f, vertical(0, side, {brass1, brass4, brass7}), {abyss, 2.5f});
    const Rect face = inner(all, side * 0.04f);
    canvas.save();
    // Keeps the lattice and the sheen off the brass rim. The restore() below has to come before
    // the inner line and the emblem, which are drawn unclipped.
    canvas.clip(cutCorners(face, side * 0.1f));
    canvas.rect(face, vertical(0, side,
                               {mix(colors.mid, colors.dark, 0.35), colors.dark,
                                mix(colors.dark, colors.deep, 0.4)}));
    lattice(canvas, side, colors.light);
    canvas.polygon({{0, 0}, {side, 0}, {0, side * 0.66f}}, white.fade(0.07));
    canvas.restore();
    plate(canvas, inner(all, side * 0.1f), side * 0.07f, {}, {brass3.fade(0.55), 1});
    const Point centre{side / 2, side / 2};
    const float half = side * 0.34f;
    canvas.polygon({centre - Point{0, half}, centre + Point{half, 0}, centre + Point{0, half},
                    centre - Point{half, 0}},
                   colors.deep, {brass4, 2});
    paintIcon(canvas, icon, centre, side * 0.34f, {brassShades, 1, 1});
  });
}

// Has the same edge and corner cut as cardBack(), so both sides of a card share one outline.
PictureRef cardFace(float side) {
  return painted(nameOf("card-face"), {side, side}, [=](Canvas& canvas) {
    plate(canvas, {2, 2, side - 4, side - 4}, side * 0.12f,
          vertical(0, side, {Color::hex(0xFFFDF0), Color::hex(0xE8D9B0)}), {abyss, 2.5f});
  });
}

PictureRef cardTable(Size size, const std::string& palette) {
  return painted(nameOf("card-table", palette), size, [=](Canvas& canvas) {
    const Colors colors = colorsOf(palette);
    const Rect all{2, 2, size.width - 4, size.height - 4}, field = inner(all, 6);
    plate(canvas, all, 20, vertical(0, size.height, {brass3, brass5, brass7}), {abyss, 4});
    canvas.save();
    canvas.clip(cutCorners(field, 17));
    // The palette is moved one tone darker: mid stands in for light, dark for mid. The backdrop
    // fills the full size from the corner, so without the clip it would cover the brass frame.
    backdrop(canvas, size,
             {{colors.mid, colors.dark, mix(colors.dark, colors.deep, 0.3), colors.deep},
              "comb",
              {size.width / 2, size.height / 2},
              1.6f});
    canvas.restore();
    // Drawn after restore() on the same outline as the clip, so that the dark line covers the cut
    // edge of the backdrop.
    plate(canvas, field, 17, {}, {abyss, 2});
  });
}

}  // namespace look::festive
