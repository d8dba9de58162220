/*
 * Draws the festive things that other pictures are put together from: chests, gifts, gold, raised
 * icons, light effects and the hero that chooses among them by a word. Solid things are modelled
 * in units of their own with x to the right, y into the picture and z up; seen() flattens them,
 * and placed() moves and scales them to where the caller wants their foot. Within a thing the
 * painting runs from back to front, with the dark outline first, so that the faces cover its inner
 * half. Line widths are in the thing's own units, which is why small things ask for thicker
 * outlines.
 */
#include "look/festive/shapes.h"

#include "look/icons.h"
#include "look/scenery/officer.h"
#include "look/scenery/units.h"

namespace look::festive {
namespace {

using palette::abyss;
using Points = std::vector<Point>;

constexpr Color shade = palette::shadow.fade(0.5);
constexpr const Colors& metal = goldMetal;

constexpr Colors four(std::uint32_t light, std::uint32_t mid, std::uint32_t dark,
                      std::uint32_t deep) {
  return {Color::hex(light), Color::hex(mid), Color::hex(dark), Color::hex(deep)};
}

// Things are seen from the front, a little from above and from the right; y leads into the picture.
Point seen(float x, float y, float z) { return {x + y * 0.42f, -z - y * 0.26f}; }

// Takes picture heights, where up is negative: a band from the ground to z = 10 is gilt(-10, 0).
Paint gilt(float top, float bottom) {
  return vertical(top, bottom, {metal.light, metal.mid, metal.dark});
}

struct Slab {
  float x, y, z, width, depth, height;
  // Taken off on all four sides of the top: with 6, an ingot 39 wide and 46 deep has a top of 27
  // by 34.
  float lean = 0;  // of the walls, inward
};

void slab(Canvas& canvas, const Slab& box, const Colors& colors, float outline) {
  const auto [x, y, z, width, depth, height, lean] = box;
  const float right = x + width, back = y + depth, top = z + height;
  const Point footLeft = seen(x, y, z), footRight = seen(right, y, z),
              footBack = seen(right, back, z), left = seen(x + lean, y + lean, top),
              corner = seen(right - lean, y + lean, top),
              farRight = seen(right - lean, back - lean, top),
              farLeft = seen(x + lean, back - lean, top);
  // The silhouette of the whole box. corner lies inside it, and the far left foot is hidden, so
  // neither is in the list.
  canvas.polygon({footLeft, footRight, footBack, farRight, farLeft, left}, {},
                 {abyss, outline, true});
  canvas.polygon({footLeft, footRight, corner, left},
                 vertical(left.y, footLeft.y, {colors.mid, mix(colors.mid, colors.dark, 0.75)}));
  canvas.polygon(
      {footRight, footBack, farRight, corner},
      vertical(farRight.y, footRight.y, {colors.dark, mix(colors.dark, colors.deep, 0.7)}));
  canvas.polygon({left, corner, farRight, farLeft},
                 vertical(farLeft.y, left.y, {mix(colors.light, colors.mid, 0.5), colors.light}));
  // A gleam along the two upper edges nearest to the viewer.
  canvas.line({left, corner, farRight}, {palette::white.fade(0.6), 1.2f});
}

template <class Paints>
void placed(Canvas& canvas, Point origin, float scale, Paints paints) {
  // What paints draws is measured from origin and multiplied by scale. The save and restore pair
  // keeps this from reaching later drawing.
  canvas.save();
  canvas.translate(origin.x, origin.y);
  canvas.scale(scale, scale);
  paints();
  canvas.restore();
}

// The measures of a chest that is 180 wide.
constexpr float chestLeft = -88, chestRight = 54, chestDepth = 80, chestHeight = 66;

// A rectangle flat on the front, where y = 0. z is its lower edge and counts up, so the rectangle
// starts at -z - height: z = 57 with height 9 covers -66 to -57.
void frontPlate(Canvas& canvas, float x, float z, float width, float height, const Paint& fill) {
  canvas.rect({x, -z - height, width, height}, fill, {metal.deep.fade(0.9), 1.5f});
}

void chestBody(Canvas& canvas, const Colors& colors, float outline) {
  // The front is 142 wide and the depth adds 80 * 0.42 = 33.6, so the body reaches from -88 to
  // 87.6, almost evenly about the foot.
  constexpr float left = chestLeft, right = chestRight, width = right - left, top = chestHeight;
  canvas.ellipse({4, -4}, 110, 22, shade);
  // The box is gold at first. The colored panel on the side is inset and leaves a gold frame,
  // while the front is covered whole and gets its gold bands again below.
  slab(canvas, {left, 0, 0, width, chestDepth, top}, {metal.mid, metal.mid, metal.dark, metal.deep},
       outline);
  canvas.polygon({seen(right, 12, 11), seen(right, chestDepth - 12, 11),
                  seen(right, chestDepth - 12, top - 11), seen(right, 12, top - 11)},
                 vertical(-80, -10, {colors.dark, colors.deep}), {metal.deep, 1.5f});
  frontPlate(canvas, left, 0, width, top,
             vertical(-top, 0, {colors.dark, colors.mid, colors.dark}));
  for (float z : {25.f, 41.f}) canvas.rect({left, -z, width, 1.6f}, colors.deep.fade(0.55));
  frontPlate(canvas, left, 0, width, 10, gilt(-10, 0));
  frontPlate(canvas, left, top - 9, width, 9, gilt(-top, 9 - top));
  // After the level bands, so that the corner posts cover their ends.
  for (float x : {left, right - 20}) {
    frontPlate(canvas, x, 0, 20, top, gilt(-top, 0));
    for (float z : {12.f, 33.f, 54.f})
      canvas.circle({x + 10, -z}, 3, metal.light, {metal.deep, 1.2f});
  }
}

void chestLid(Canvas& canvas, const Colors& colors, float base, float outline) {
  constexpr float left = chestLeft, right = chestRight, half = chestDepth / 2;
  // The lid's curve at one x, from the front edge over the top toward the back. Angle 0 is the
  // front at y = 0, a quarter turn the ridge at y = 40 and 46 above base, and half a turn the back
  // at y = 80. inset shrinks the curve on every side for the panel at the end.
  const auto arc = [&](float x, float end, float inset = 0) {
    Points points;
    for (int i = 0; i < 15; ++i) {
      const float angle = end * float(i) / 14;
      points.push_back(seen(x, half - (half - inset) * std::cos(angle),
                            base + inset * 0.8f + (46 - inset * 1.8f) * std::sin(angle)));
    }
    return points;
  };
  // The strip of lid between two such curves. The second is added backward, or the outline would
  // cross itself. 1.8 is a little more than a quarter turn: from this view the curve is highest
  // there, and what lies beyond it faces away.
  const auto band = [&](float from, float to) {
    Points points = arc(from, 1.8f), other = arc(to, 1.8f);
    points.insert(points.end(), other.rbegin(), other.rend());
    return points;
  };
  // The highest point of the curve as seen: at 1.8 about 44.8 from its height and 12.8 from its
  // depth make nearly 58.
  const float top = -base - 58;
  const Points side = arc(right, fullTurn / 2);
  // Both outlines come before the fills, so no thick dark line is left between the curved part and
  // its end.
  canvas.polygon(band(left, right), {}, {abyss, outline, true});
  canvas.polygon(side, {}, {abyss, outline, true});
  canvas.polygon(band(left, right), vertical(top, -base,
                                             {colors.mid, mix(colors.light, colors.mid, 0.25),
                                              colors.mid, colors.dark}));
  // Seams between the planks join the same step of both curves. An arc has 15 points, so the index
  // must stay below 15.
  for (std::size_t i : {3, 6, 9})
    canvas.line({arc(left, 1.8f)[i], arc(right, 1.8f)[i]}, {colors.deep.fade(0.4), 1.5f});
  frontPlate(canvas, left, base, right - left, 9, gilt(-base - 9, -base));
  for (float x : {left, right - 20}) {
    canvas.polygon(band(x, x + 20),
                   vertical(top, -base, {metal.mid, metal.light, metal.mid, metal.dark}),
                   {metal.deep.fade(0.9), 1.5f});
  }
  canvas.polygon(side, vertical(top, -base, {metal.mid, metal.dark, metal.deep}),
                 {metal.deep, 1.5f});
  canvas.polygon(arc(right, fullTurn / 2, 11), vertical(top, -base, {colors.dark, colors.deep}),
                 {metal.deep, 1.5f});
}

// y is a picture height, so chest passes the lid's lower edge as a negative number. The plate
// reaches 16 above it and 32 below, across the seam between lid and body.
void chestLock(Canvas& canvas, const Colors& colors, float y) {
  constexpr float x = (chestLeft + chestRight) / 2;
  const Points plate{
      {x - 21, y - 16}, {x + 21, y - 16}, {x + 21, y + 16}, {x, y + 32}, {x - 21, y + 16}};
  canvas.polygon(plate, gilt(y - 16, y + 32), {abyss, 2, true});
  canvas.polygon({{x, y - 10}, {x + 13, y + 4}, {x, y + 20}, {x - 13, y + 4}},
                 vertical(y - 10, y + 20, {colors.light, colors.mid, colors.dark}),
                 {metal.deep, 2});
}

// What shines between the box and its lid.
void chestLight(Canvas& canvas, float height) {
  const float lid = chestHeight + height;
  // Runs from the rim of the box up to the lifted lid, along the front and the right side. It has
  // to come after the body and before the lid, which hides its upper edge.
  canvas.polygon({seen(chestLeft + 3, 2, chestHeight), seen(chestRight - 3, 2, chestHeight),
                  seen(chestRight - 3, chestDepth, chestHeight),
                  seen(chestRight - 3, chestDepth, lid), seen(chestLeft + 3, 2, lid)},
                 metal.light);
}

// The lid starts at 70, 2 below the top of the body, and juts out by 4 on the left, 8 on the right
// and 5 at the front and back, so no gap shows.
constexpr Slab giftBody{-66, 0, 0, 100, 76, 72}, giftLid{-70, -5, 70, 112, 86, 22};

void giftSlab(Canvas& canvas, const Slab& box, const Colors& colors, float outline) {
  const Colors paper{mix(colors.light, colors.mid, 0.35), colors.mid, colors.dark, colors.deep};
  slab(canvas, box, paper, outline);
  // The middle of front and side, where the ribbons run. They are 22 and 24 wide.
  const float x = box.x + box.width / 2, y = box.y + box.depth / 2, top = box.z + box.height;
  const float right = box.x + box.width, back = box.y + box.depth;
  canvas.polygon({seen(x - 11, box.y, box.z), seen(x + 11, box.y, box.z), seen(x + 11, box.y, top),
                  seen(x - 11, box.y, top)},
                 gilt(-top, -box.z));
  canvas.polygon({seen(right, y - 12, box.z), seen(right, y + 12, box.z), seen(right, y + 12, top),
                  seen(right, y - 12, top)},
                 metal.dark);
  // Standing on the ground marks the body, whose top has no ribbon or bow. A lid must therefore
  // have a z other than 0.
  if (box.z == 0) return;
  canvas.polygon({seen(x - 11, box.y, top), seen(x + 11, box.y, top), seen(x + 11, back, top),
                  seen(x - 11, back, top)},
                 metal.mid);
  canvas.polygon({seen(box.x, y - 12, top), seen(right, y - 12, top), seen(right, y + 12, top),
                  seen(box.x, y + 12, top)},
                 metal.mid);
  // The bow has fixed numbers that fit giftLid alone: the middle of its top, (-14, 38, 92), is
  // seen at about (2, -102). If the lid changes, these must change too.
  for (float side : {-1.f, 1.f}) {
    canvas.ellipse({2 + side * 26, -119}, 28, 15, gilt(-138, -100), {abyss, outline / 2},
                   -side / 2);
    canvas.ellipse({2 + side * 24, -116}, 15, 5, metal.deep, {}, -side / 2);
  }
  canvas.roundRect({-9, -117, 22, 19}, 7, gilt(-117, -98), {abyss, outline / 2});
}

}  // namespace

void stamp(Canvas& canvas, const engine::PictureRef& picture, Point centre) {
  // The picture paints from its upper left corner, so half its size is taken off to centre it.
  const Point corner{centre.x - picture->size.width / 2, centre.y - picture->size.height / 2};
  placed(canvas, corner, 1, [&] { picture->paint(canvas); });
}

Colors colorsOf(std::string_view palette) {
  if (palette == "ember") return four(0xFFE2A0, 0xFF7A3C, 0x8E2430, 0x24102A);
  if (palette == "jade") return four(0xE4FFB8, 0x3CC47C, 0x11605A, 0x07222E);
  if (palette == "royal") return four(0xFFD0F4, 0xB05CF0, 0x4A2496, 0x150E38);
  if (palette == "gold") return four(0xFFF4C4, 0xF2B02E, 0x96480F, 0x2A1410);
  if (palette == "crimson") return four(0xFFC9A8, 0xF0443E, 0x7E1230, 0x20081C);
  if (palette == "frost") return four(0xF4FCFF, 0x8FD0F0, 0x3C68A8, 0x141F44);
  if (palette == "blossom") return four(0xFFF0DC, 0xFF7FA6, 0x8E2F78, 0x261038);
  // The blue set stands for "ocean" and for any name not tested above.
  return four(0xC9F6FF, 0x2FA8E8, 0x17479A, 0x0A1638);
}

Colors against(std::string_view palette) {
  const bool isWarm = palette == "ember" || palette == "crimson" || palette == "blossom";
  // "ocean" isn't tested by colorsOf and gets its last, blue set. The other palettes, gold among
  // them, are set against crimson.
  return colorsOf(isWarm ? "ocean" : "crimson");
}

// Angle 0 points right, and since y counts downward, growing angles turn clockwise.
Point polar(Point centre, float radius, float angle) {
  return centre + Point{std::cos(angle), std::sin(angle)} * radius;
}

void rays(Canvas& canvas, Point centre, float radius, int count, Color color, double strength) {
  const Paint fading =
      radial(centre, radius,
             {{0, color.fade(strength)}, {0.5, color.fade(strength * 0.45)}, {1, color.fade(0)}});
  // A ray fills half a step and the gap the other half: 12 rays are 15 degrees wide, 30 degrees
  // apart.
  const float step = fullTurn / float(count);
  for (int i = 0; i < count; ++i) {
    const float angle = float(i) * step + 0.1f;
    canvas.polygon({centre, polar(centre, radius, angle), polar(centre, radius, angle + step / 2)},
                   fading);
  }
}

void spark(Canvas& canvas, Point centre, float radius) {
  glow(canvas, centre, radius * 1.8f, Color::hex(0xFFE6A0), 0.7);
  Points star;
  // Long and short radius take turns, which makes a star of four thin points: right, down, left
  // and up.
  for (int i = 0; i < 8; ++i)
    star.push_back(polar(centre, i % 2 ? radius * 0.2f : radius, float(i) * fullTurn / 8));
  canvas.polygon(star, Color::hex(0xFFFDF0));
}

void bulb(Canvas& canvas, Point centre, bool on) {
  canvas.circle(centre, 7, palette::brass7, {abyss.fade(0.8), 1.5f});
  canvas.circle(centre, 5, on ? Color::hex(0xFFF6D0) : Color::hex(0xB5762F));
  if (on) haze(canvas, centre, 17, Color::hex(0xFFE08A), 0.8);
}

// Fakes thickness by painting the same icon again and again, from a copy down and to the right up
// to the face.
void relief(Canvas& canvas, std::string_view icon, Point centre, float side, const Colors& colors) {
  // The lower bounds keep small icons solid: a side of 46 has a depth of 2.3 but an edge of 1.5
  // instead of 0.92.
  const float depth = std::max(2.f, side * 0.05f), edge = std::max(1.5f, side * 0.02f);
  const auto behind = [&](float share) { return centre + Point{depth / 2, depth} * share; };
  // The dark edge goes around the farthest and the nearest copy first; painted later, it would lie
  // over the sides.
  for (float share : {1.f, 0.f}) paintIcon(canvas, icon, behind(share), side, {{abyss}, edge, 0});
  // Three copies a third of the depth apart join into one dark side.
  for (float share : {1.f, 0.66f, 0.33f})
    paintIcon(canvas, icon, behind(share), side, {{colors.dark, colors.deep}, 0, 0});
  // The face covers this white copy except for a thin light rim at the upper left.
  paintIcon(canvas, icon, centre - Point{0.6f, 0.8f}, side, {{palette::white}, 0, 0});
  const std::vector<Color> face{lighter(colors.light, 0.4), colors.light, colors.mid,
                                mix(colors.mid, colors.dark, 0.6)};
  paintIcon(canvas, icon, centre, side, {face, 0, 0});
}

void chest(Canvas& canvas, Point foot, float width, const Colors& colors, float lift) {
  // Divided by the scale of width / 180, so the outline comes to 3.33 picture units for a chest up
  // to 100 wide and grows with the chest beyond that. A width of 90 gives 6.67 * 0.5.
  const float outline = std::max(6.f, 600 / width), lid = chestHeight + lift;
  placed(canvas, foot, width / 180, [&] {
    // Lid, light and lock share the lift: with 9 the lid rests at 75 and the lock at -75. The glow
    // lies over the lid but under the lock. Without a lift there is no gap and no light.
    chestBody(canvas, colors, outline);
    if (lift > 0) chestLight(canvas, lift);
    chestLid(canvas, colors, lid, outline);
    if (lift > 0) glow(canvas, {-10, -chestHeight - lift / 2}, 90, Color::hex(0xFFD36A), 0.45);
    chestLock(canvas, colors, -lid);
  });
}

void gift(Canvas& canvas, Point foot, float width, const Colors& colors) {
  const float outline = std::max(5.f, 480 / width);
  placed(canvas, foot, width / 150, [&] {
    canvas.ellipse({2, -4}, 88, 18, shade);
    // The body first, as the lid overlaps its upper edge.
    for (const Slab& box : {giftBody, giftLid}) giftSlab(canvas, box, colors, outline);
  });
}

// One half of a box, in the same units and from the same foot as the whole one. Two halves painted
// with equal foot and width therefore fit together, with the body below.
void boxHalf(Canvas& canvas, BoxKind kind, Half half, Point foot, float width,
             const Colors& colors) {
  const bool isChest = kind == BoxKind::Chest, isBody = half == Half::Body;
  // 3.4 picture units for the outline until the scale passes 1.13; a chest 90 wide has 3.4 / 0.5 =
  // 6.8 of its own units.
  const float scale = width / (isChest ? 180 : 150), outline = std::max(3.f, 3.4f / scale);
  placed(canvas, foot, scale, [&] {
    if (isChest && isBody) {
      // Low enough that a lid laid on at the same foot and width hides the light.
      constexpr float lightHeight = 24;
      chestBody(canvas, colors, outline);
      chestLight(canvas, lightHeight);
    } else if (isChest) {
      chestLid(canvas, colors, chestHeight, outline);
      chestLock(canvas, colors, -chestHeight);
    } else if (isBody) {
      const auto& [x, y, z, boxWidth, depth, height, lean] = giftBody;
      canvas.ellipse({2, -4}, 88, 18, shade);
      giftSlab(canvas, giftBody, colors, outline);
      // The open top, 4 in from the walls, painted over the slab's closed one. height serves as z
      // here because the body stands at 0.
      canvas.polygon({seen(x + 4, 4, height), seen(x + boxWidth - 4, 4, height),
                      seen(x + boxWidth - 4, depth - 4, height), seen(x + 4, depth - 4, height)},
                     vertical(-height - 20, -height, {metal.mid, metal.light}), {metal.deep, 2});
    } else {
      giftSlab(canvas, giftLid, colors, outline);
    }
  });
}

// The smallest pyramid with room for count: 7 needs 4 layers, as 3 hold 6 and 4 hold 10. A count
// of 0 or less still gives 1.
int ingotLayers(int count) {
  int layers = 1;
  while (layers * (layers + 1) / 2 < count) ++layers;
  return layers;
}

void ingots(Canvas& canvas, Point foot, float widthOfOne, int count) {
  // Taken before painting, because the loop below counts down count itself.
  const int layers = ingotLayers(count);
  placed(canvas, foot, widthOfOne / 40, [&] {
    for (int layer = 0; layer < layers; ++layer) {
      // Fills from the bottom, so what is missing is missing at the top: 7 makes rows of 4 and 3
      // and leaves the other two empty.
      for (int i = 0; i < layers - layer && count > 0; ++i, --count) {
        // A row has one ingot fewer than the row below and so starts 20 further right, over the
        // joints. The 9 makes up for the depth, which leans about 19 to the right. Going left to
        // right lets each ingot cover the side of the one before.
        const float x = (float(i) - float(layers - layer) / 2) * 40 - 9;
        slab(canvas, {x, 0, float(layer) * 19, 39, 46, 19, 6}, metal, 4);
      }
    }
  });
}

void dais(Canvas& canvas, Point centre, float radius, const Colors& colors) {
  using namespace palette;
  const auto [x, y] = centre;
  // A radius of 100 gives a top 20 deep to either side and a rim 11 high.
  const float depth = radius * 0.2f, height = radius * 0.11f;
  // One paint for the lower ellipse and the rectangle, running across, so the two join into a
  // round wall without a seam.
  const Paint rim = linear({x - radius, y}, {x + radius, y},
                           {{0, brass7}, {0.25, brass3}, {0.5, brass5}, {1, metal.deep}});
  canvas.ellipse({x, y + height + 5}, radius * 1.06f, depth * 1.1f, shade);
  canvas.ellipse({x, y + height}, radius, depth, rim, {abyss, 3});
  canvas.rect({x - radius, y, 2 * radius, height}, rim);
  canvas.ellipse(
      centre, radius, depth,
      vertical(y - depth, y + depth, {colors.deep, colors.dark, mix(colors.dark, colors.mid, 0.5)}),
      {brass3, 2.5f});
  canvas.ellipse(centre, radius * 0.8f, depth * 0.76f, {}, {colors.light.fade(0.4), 1.5f});
}

// Chooses the picture by word and sizes it by side. colors matter for the chest and the gift; gold
// and icons use the gold metal.
void hero(Canvas& canvas, std::string_view what, Point centre, float side, const Colors& colors) {
  const auto below = [&](float share) { return centre + Point{0, side * share}; };
  // Splits at the first plus: the front part is painted as the hero, the rest as a small gold icon
  // over its lower left. With a side of 200 the icon is 92 wide, 60 left of the centre and 48
  // below.
  if (const auto end = what.find('+'); end != what.npos) {
    hero(canvas, what.substr(0, end), centre, side, colors);
    return relief(canvas, what.substr(end + 1), centre + Point{-0.3f, 0.24f} * side, side * 0.46f,
                  metal);
  }
  if (isOfficer(what)) {
    // Reads the digits after officerWord; without any, atoi gives 0. The copy into a string is
    // needed because a string_view need not end in a null character.
    const int number = std::atoi(std::string(what.substr(officerWord.size())).c_str());
    return stamp(canvas, officerBust(number, side * 1.2f), below(0.05f));
  }
  if (what == "ship")
    return stamp(canvas, unitPicture(UnitKind::Warship, Side::Own, side * 1.25f), below(0.05f));
  // These are placed by their foot and not by their middle, so they start below the centre: with a
  // side of 200, a chest 208 wide stands 76 below it.
  if (what == "chest") {
    chest(canvas, below(0.38f), side * 1.04f, colors, 9);
  } else if (what == "gift") {
    gift(canvas, below(0.44f), side * 0.98f, colors);
  } else if (what == "gold") {
    ingots(canvas, below(0.3f), side * 0.27f);
  } else {
    // Any other word is taken as the name of an icon.
    relief(canvas, what, centre, side * 0.94f, metal);
  }
  // Officers and ships have returned by now, so the sparks go to chests, gifts, gold and icons.
  spark(canvas, centre + Point{-0.44f, -0.3f} * side, side * 0.07f);
  spark(canvas, centre + Point{0.42f, -0.38f} * side, side * 0.05f);
  spark(canvas, centre + Point{0.5f, 0.2f} * side, side * 0.06f);
}

}  // namespace look::festive
