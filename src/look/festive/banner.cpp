/*
 * Paints the festive pictures and builds the nodes that lay text over them. A recipe of palette,
 * motif, hero and seed decides the look. The large pictures share one order: a backdrop clipped to
 * the corners, the hero or other content over it, shading where text will stand, and last the
 * frame, which hides the clipped edge. The node builders put such a picture at the bottom of a
 * stack and grow a column of labels over it. A picture's name joins its kind with the recipe, so a
 * new kind of picture needs a word of its own.
 */
#include "look/festive/banner.h"

#include "engine/sprite.h"
#include "look/festive/banner_picture.h"
#include "look/icons.h"
#include "look/texts.h"
#include "look/widgets/plate.h"

namespace look::festive {
namespace {

using namespace engine;
using namespace palette;

// bannerPicture() takes a banner of at least this width to run from edge to edge.
constexpr float screenWidth = 640;
constexpr Color dueTop = Color::hex(0xFFE6A0), dueMiddle = Color::hex(0xE3AE48);

// Callers that draw by the palette alone pass a recipe with just that, so one picture serves all
// heroes and motifs.
std::string nameOf(std::string_view kind, const Recipe& recipe = {}) {
  return "festive/" + std::string(kind) + "/" + recipe.palette + "/" + recipe.motif + "/" +
         recipe.hero + "/" + std::to_string(recipe.seed);
}

Rect areaOf(Size size) { return {0, 0, size.width, size.height}; }

template <class Paints>
void within(Canvas& canvas, Size size, float cut, Paints paints) {
  // Whatever is painted inside loses its overhang at the corners. With a cut, the clip lies 1
  // inside the picture, under the dark line that frame() draws from 0 to 3; without one it is the
  // full area.
  canvas.save();
  canvas.clip(cutCorners(inner(areaOf(size), cut > 0 ? 1 : 0), cut));
  paints();
  canvas.restore();
}

// Has to come after within(), as it covers the rough edge of the clip. The dark line lies outside
// and the colored one just inside it.
void frame(Canvas& canvas, Size size, float cut, const Stroke& edge) {
  plate(canvas, inner(areaOf(size), 1.5f), cut, {}, {abyss, 3});
  plate(canvas, inner(areaOf(size), 3.2f), cut - 1, {}, edge);
}

// Both the picture and the text of a banner use these two, so that the text ends where the hero
// begins. A banner of 640 by 200 has a hero of 160 with its middle at 505.6; one of 300 by 150 has
// a hero of 108 with its middle at about 228.7.
float heroSide(Size size) { return std::min(size.height * 0.8f, size.width * 0.36f); }
float heroX(Size size) { return size.width - std::max(heroSide(size) * 0.66f, size.width * 0.21f); }

// The space nearest to the middle of a title, where it breaks.
std::size_t breakOf(const std::string& title) {
  const auto away = [&](std::size_t at) { return std::abs(double(at) - double(title.size()) / 2); };
  // npos is so far from any middle that the first space beats it, and it remains as the answer
  // when there is no space. Of two spaces equally near, the first wins. "Big summer sale" has its
  // middle at 7.5 and breaks at 10, not at 3.
  std::size_t best = title.npos;
  for (std::size_t at = 0; at < title.size(); ++at)
    if (title[at] == ' ' && away(at) < away(best)) best = at;
  return best;
}

enum class EntryLook { Dimmed, Bright, Chosen };

// The look decides the word in the name, so the three looks stay separate pictures.
PictureRef entryPicture(const Recipe& recipe, Size size, EntryLook look) {
  const bool selected = look == EntryLook::Chosen, dimmed = look == EntryLook::Dimmed;
  return painted(
      nameOf(selected ? "chosen"
             : dimmed ? "entry"
                      : "way",
             recipe),
      size, [=](Canvas& canvas) {
        constexpr float cut = 10, strip = 30;
        const Colors colors = colorsOf(recipe.palette);
        const float top = size.height - strip;
        within(canvas, size, cut, [&] {
          const Point focus{size.width / 2, size.height * 0.4f};
          backdrop(canvas, size, {colors, recipe.motif, focus, size.height / 230, recipe.seed});
          // Darkens the backdrop only: the hero is painted afterwards and stays bright even in an
          // entry that is not chosen.
          if (dimmed) canvas.rect(areaOf(size), navy9.fade(0.5));
          // Centred in the part above the strip, which is kept free for the name.
          hero(canvas, recipe.hero, {focus.x, top / 2 + 4}, top * 0.76f, against(recipe.palette));
          canvas.rect({0, top, size.width, strip},
                      selected
                          ? vertical(top, size.height, {dueTop, dueMiddle, Color::hex(0xA06E22)})
                          : Paint(Color::hex(0x070F1C, 0.86)));
        });
        frame(canvas, size, cut,
              selected ? Stroke{brass3, 3} : Stroke{mix(colors.mid, steel4, 0.5).fade(0.8), 1.5f});
      });
}

}  // namespace

// Reads palette, motif and hero in this order, with one space between them. A word that is missing
// keeps the value a new recipe has, and so does one left empty by two spaces: "jade  anchor" sets
// the palette and the hero but not the motif. Words after the third are ignored.
Recipe recipeOf(std::string_view words, std::int32_t seed) {
  Recipe recipe{.seed = seed};
  for (std::string* word : {&recipe.palette, &recipe.motif, &recipe.hero}) {
    // Without a further space the word runs to the end of the text.
    const auto end = std::min(words.find(' '), words.size());
    if (end > 0) *word = words.substr(0, end);
    // Skips the word and its space. The limit is needed because remove_prefix may not go beyond
    // the end, where no space follows the last word.
    words.remove_prefix(std::min(end + 1, words.size()));
  }
  return recipe;
}

// One line of slanted capitals that gets smaller, never wider, when the room is short. The edge
// takes the deep color of the palette, to stand out from a backdrop of the same colors.
NodeRef headline(const std::string& text, float size, float room, const Colors& colors,
                 Shade shade) {
  TextStyle style = outlinedText(size);
  style.edgeColor = colors.deep;
  style.edgeWidth = std::max(2.f, size * 0.085f);
  style.shades = shade == Shade::White
                     ? std::vector{white, white, colors.light}
                     : std::vector{white, Color::hex(0xFFE9A6), Color::hex(0xF2A92E)};
  style.capitals = true;
  // Measured in capitals, as the label shows them; the text as it was passed would come out too
  // narrow.
  const float width = textWidth(capitals(text), size);
  // Width follows size, so the ratio gives the size that fits: 40 with a width of 360 in a room of
  // 300 becomes 33. Rounding down keeps it within the room.
  if (width > room) style.size = std::floor(size * room / width);
  auto label = make<Label>(text, style);
  label->setSkew(10, 0);
  return label;
}

PictureRef bannerPicture(const Recipe& recipe, Size size) {
  return painted(nameOf("banner", recipe), size, [=](Canvas& canvas) {
    const Colors colors = colorsOf(recipe.palette);
    // Narrower banners are cards with cut corners; one as wide as the screen has no corners to
    // show.
    const float side = heroSide(size), cut = size.width < screenWidth ? 12 : 0;
    const Point focus{heroX(size), size.height * 0.52f};
    within(canvas, size, cut, [&] {
      backdrop(canvas, size, {colors, recipe.motif, focus, side / 140, recipe.seed});
      // An officer is placed by the lower edge, with a tenth of the side between it and the hero's
      // square. This differs from the usual middle only where the width limits the side: at 300 by
      // 150 the officer's middle is at 85.2 instead of 78.
      const float y = isOfficer(recipe.hero) ? size.height - side * 0.6f : focus.y;
      hero(canvas, recipe.hero, {focus.x, y}, side, against(recipe.palette));
      const float shaded = size.width * 0.66f;
      // Painted over the backdrop and the hero, to keep the text at the left readable; it fades
      // out at two thirds of the width.
      canvas.rect({0, 0, shaded, size.height}, linear({0, 0}, {shaded, 0},
                                                      {{0, colors.deep.fade(0.8)},
                                                       {0.5, colors.deep.fade(0.5)},
                                                       {1, colors.deep.fade(0)}}));
    });
    // A card gets its frame and is done; the full width gets only a brass line along the bottom.
    if (cut > 0) return frame(canvas, size, cut, {brass(0, size.height), 2});
    canvas.rect({0, size.height - 3, size.width, 3}, brass(size.height - 3, size.height));
  });
}

// From top to bottom come the title, the text if there is one, and the nodes the caller passes in
// texts.below. All of them keep to the room left of the hero: 405.6 for 640 by 200.
NodeRef banner(const Recipe& recipe, Size size, BannerTexts texts) {
  constexpr float margin = 20;
  const Colors colors = colorsOf(recipe.palette);
  const float room = heroX(size) - heroSide(size) * 0.5f - margin;
  const float large = size.height < 150 ? 34 : 40;
  const auto gap = breakOf(texts.title);
  std::vector<NodeRef> title;
  if (gap != std::string::npos) {
    // The words before the break make a small white line, 0.62 of the large size: 25 over 40, or
    // 21 over 34.
    title.push_back(headline(texts.title.substr(0, gap), std::round(large * 0.62f), room, colors,
                             Shade::White));
  }
  // A title without a space has npos as its gap, and npos + 1 wraps to 0, so the whole title
  // becomes the large line.
  title.push_back(headline(texts.title.substr(gap + 1), large, room, colors));
  // The negative gap pulls the two lines of the title together, so they read as one.
  std::vector<NodeRef> lines{column({.gap = -6, .across = Align::Start}, std::move(title))};
  if (!texts.text.empty()) {
    TextStyle style = outlinedText(16, lighter(colors.light, 0.5));
    style.bold = false;
    style.edgeColor = colors.deep;
    style.edgeWidth = 1.5f;
    style.width = room;
    style.lines = 3;
    style.lineGap = 0;
    style.align = TextAlign::Centre;
    auto text = make<Label>("", style);
    text->setRich(texts.text);
    // As a centred text it has lines of about equal length, which it keeps at the left.
    style.width = std::ceil(text->textWidth());
    style.align = TextAlign::Left;
    text->setStyle(style);
    lines.push_back(text);
  }
  lines.insert(lines.end(), texts.below.begin(), texts.below.end());
  return stack({.width = size.width, .height = size.height},
               {make<Sprite>(bannerPicture(recipe, size)),
                grow(column({.gap = 5, .padding = {margin, 0}, .across = Align::Start}, lines))});
}

// The fill starts without a size and grows to that of the row, so the tag is as wide as its label
// needs. Any node will do as the label, for instance one that counts down.
NodeRef timeTag(NodeRef label) {
  return stack({grow(make<Fill>(Size{}, abyss.fade(0.66))),
                row({.gap = 6, .padding = {7, 3, 10, 3}},
                    {make<Sprite>(icon("stopwatch", 18, {brassShades, 0, 0})), std::move(label)})});
}

// A name is first made smaller to fit the entry, but not below 13. Only what is still too long
// then is clipped and, in the chosen entry, moved.
NodeRef menuEntry(const Recipe& recipe, Size size, const std::string& name, bool selected) {
  constexpr float smallest = 13;
  TextStyle style = selected ? brassText(16) : bodyText(16);
  const float room = size.width - 12;
  style.size = std::max(smallest, fitted(name, style, room).size);
  auto label = make<Label>(name, style);
  auto strip = stack({.width = room, .height = 32}, {});
  strip->setClipped(true);
  // A name that is too long even in small letters runs to and fro while it is selected.
  if (const float beyond = label->size().width - room; beyond > 0) {
    // The strip lays out its children itself, so the moving label sits in a holder, where its
    // position is its own. It starts at the left, and an entry that is not selected shows the
    // beginning of the name.
    auto holder = make<Node>(Size{room, 32});
    label->setAnchor(0, 0.5f)->setPosition(0, 16);
    holder->add(label);
    strip->add(holder);
    constexpr double speed = 32;
    if (selected) {
      // Both moves are of equal length, so each round ends where it began and the name does not
      // drift. At 32 a second, a name that is 64 too long takes 2 seconds each way, or 6 with the
      // two waits.
      label->run(forever(sequence({wait(1), moveBy(beyond / speed, {-beyond, 0}), wait(1),
                                   moveBy(beyond / speed, {beyond, 0})})));
    }
  } else {
    strip->add(label);
  }
  return stack(
      {.width = size.width, .height = size.height},
      {make<Sprite>(entryPicture(recipe, size, selected ? EntryLook::Chosen : EntryLook::Dimmed)),
       grow(column({.along = Align::End}, {strip}))});
}

// Unlike in menuEntry(), the name is fitted without a smallest size, and so needs neither clipping
// nor movement.
NodeRef wayEntry(const Recipe& recipe, Size size, const std::string& name) {
  auto strip =
      stack({.height = 32}, {make<Label>(name, fitted(name, bodyText(19), size.width - 12))});
  return stack({.width = size.width, .height = size.height},
               {make<Sprite>(entryPicture(recipe, size, EntryLook::Bright)),
                grow(column({.along = Align::End}, {strip}))});
}

PictureRef stageGround(const Recipe& recipe, Size size) {
  return painted(nameOf("ground", recipe), size, [=](Canvas& canvas) {
    const Point centre{size.width / 2, size.height / 2};
    // Takes "rays" in place of the recipe's own motif; the dark layer over it lets what stands on
    // the stage come forward.
    backdrop(canvas, size,
             {colorsOf(recipe.palette), "rays", centre, size.width / 260, recipe.seed});
    canvas.rect(areaOf(size), ink.fade(0.3));
  });
}

// Has no hero of its own. The rays fill the whole sheet, while the recipe's motif keeps to the
// upper 300 and the lowest 200 are darkened.
PictureRef poster(const Recipe& recipe, Size size) {
  return painted(nameOf("poster", recipe), size, [=](Canvas& canvas) {
    constexpr float cut = 20, upper = 300, lower = 200;
    const Colors colors = colorsOf(recipe.palette);
    const Point centre{size.width / 2, size.height / 2};
    within(canvas, size, cut, [&] {
      backdrop(canvas, size, {colors, "rays", centre, 2.4f, recipe.seed});
      motif(canvas, {size.width, upper},
            {colors, recipe.motif, {centre.x, upper / 2}, 1.2f, recipe.seed});
      canvas.rect({0, size.height - lower, size.width, lower},
                  vertical(size.height - lower, size.height,
                           {colors.deep.fade(0), colors.deep.fade(0.95)}));
    });
    frame(canvas, size, cut, {brass(0, size.height), 3});
    brackets(canvas, inner(areaOf(size), 3), cut, 34);
  });
}

// The shared ground of heroPlate() and stagePlate(). The caller passes the name, since only it
// knows what its painter will show. The painter gets the middle and the side of the space meant
// for it: for 200 by 250 that is a side of 120, centred at 115 from the top.
template <class PaintsHero>
static PictureRef plateWith(const Recipe& recipe, const std::string& name, Size size,
                            PaintsHero paintHero) {
  return painted(name, size, [=](Canvas& canvas) {
    constexpr float cut = 14;
    const float side = std::min(size.width * 0.6f, size.height * 0.64f);
    const Point centre{size.width / 2, size.height * 0.46f};
    within(canvas, size, cut, [&] {
      backdrop(canvas, size, {colorsOf(recipe.palette), "rays", centre, side / 150, recipe.seed});
      // Lies 0.4 of the side below the middle and is painted first, so that the hero stands on it.
      dais(canvas, centre + Point{0, side * 0.4f}, side * 0.72f, colorsOf("crimson"));
      paintHero(canvas, centre, side);
    });
    frame(canvas, size, cut, {brass4, 2});
  });
}

PictureRef heroPlate(const Recipe& recipe, Size size) {
  return plateWith(recipe, nameOf("plate", recipe), size,
                   [recipe](Canvas& canvas, Point centre, float side) {
                     hero(canvas, recipe.hero, centre, side, against(recipe.palette));
                   });
}

// The shown picture is stamped in its own size, whatever side the plate offers. Its name and width
// go into the new name, as nothing in the recipe tells which picture it is.
PictureRef stagePlate(const Recipe& recipe, const PictureRef& shown, Size size) {
  return plateWith(
      recipe,
      nameOf("stage/" + shown->name + std::to_string(int(shown->size.width)), {recipe.palette}),
      size, [shown](Canvas& canvas, Point centre, float) { stamp(canvas, shown, centre); });
}

PictureRef heroPicture(const Recipe& recipe, float side) {
  const Size size{side, side};
  return painted(nameOf("hero", recipe), size, [=](Canvas& canvas) {
    // No ground is painted, and 11 % of the side stays free all round.
    hero(canvas, recipe.hero, {side / 2, side / 2}, side * 0.78f, against(recipe.palette));
  });
}

NodeRef tag(const std::string& text, ButtonKind kind, float textSize) {
  const ButtonColors colors = buttonColors(kind);
  // The height follows the letters: a text of 14 gives 21.
  const Size size{40, std::round(textSize * 1.5f)};
  const auto paint = [=](Canvas& canvas) {
    canvas.polygon({{6, 0}, {size.width, 0}, {size.width - 6, size.height}, {0, size.height}},
                   vertical(0, size.height, colors.face), {abyss, 2});
  };
  auto ground =
      picture::part(nameOf("tag" + std::to_string(int(kind))), size, paint, {10, 0, 10, 0});
  // The yellow kind has a text style of its own; the others take the color that goes with their
  // buttons.
  const TextStyle style =
      kind == ButtonKind::Yellow ? brassText(textSize) : bodyText(textSize, colors.text);
  return stack({grow(make<Plate>(ground, Size{})),
                row({.padding = {10, 0}, .height = size.height}, {make<Label>(text, style)})});
}

// The light reaches 10 beyond the size asked for, but the node returned has just that size, so a
// layout places it like the thing it surrounds. Nothing is filled, and what lies beneath stays
// visible.
NodeRef lit(Size size, float cut) {
  constexpr float reach = 10;
  const Size whole{size.width + 2 * reach, size.height + 2 * reach};
  auto light =
      make<Sprite>(painted(nameOf("lit" + std::to_string(int(cut))), whole, [=](Canvas& canvas) {
        const Rect area = inner(areaOf(whole), reach);
        // Strokes of shrinking width lie over one another and add up, so the glow grows stronger
        // toward the edge. The widest reaches 9 outward and stays within the 10.
        for (auto [width, strength] : {std::pair{18.f, 0.1}, {12.f, 0.16}, {7.f, 0.34}})
          plate(canvas, area, cut, {}, {Color::hex(0xFFC93F, strength), width});
        plate(canvas, area, cut, {}, {Color::hex(0xFFF8D8), 3});
      }));
  auto holder = make<Node>(size);
  light->setPosition(size.width / 2, size.height / 2);
  holder->add(light);
  return holder;
}

NodeRef tick(float radius) {
  // Leaves 3 around the disc for its outline.
  const Size size{2 * radius + 6, 2 * radius + 6};
  return make<Sprite>(painted(nameOf("tick"), size, [=](Canvas& canvas) {
    const Point centre{size.width / 2, size.height / 2};
    canvas.circle(centre, radius,
                  vertical(0, size.height, {Color::hex(0x9BF09A), Color::hex(0x2C9C4C)}),
                  {abyss, 2.5f});
    // The points are fractions of the radius, so the mark keeps its shape at any size.
    canvas.line({centre + Point{-0.48f, 0} * radius, centre + Point{-0.12f, 0.38f} * radius,
                 centre + Point{0.5f, -0.36f} * radius},
                {white, radius * 0.26f, true});
  }));
}

// Each plate covers the middle of the one before and leaves a ring of it: 4 of brass, then a broad
// one in the palette's color, then 3 of brass around the dark opening. The corners shrink with the
// insets to keep the rings even, and the order cannot be changed.
PictureRef cabinet(const Recipe& recipe, Size size) {
  return painted(nameOf("cabinet", {recipe.palette}), size, [=](Canvas& canvas) {
    const Colors colors = colorsOf(recipe.palette);
    const Rect all = inner(areaOf(size), 2);
    const float bottom = size.height;
    plate(canvas, all, 30, vertical(0, bottom, {brass1, brass4, brass5, brass7}), {abyss, 4});
    plate(canvas, inner(all, 4), 28,
          vertical(0, bottom,
                   {mix(colors.mid, colors.dark, 0.45), colors.dark,
                    mix(colors.dark, colors.deep, 0.4)}));
    plate(canvas, inner(all, 25), 16, vertical(0, bottom, {brass7, brass4, brass3}), {abyss, 2});
    plate(canvas, inner(all, 28), 14, vertical(0, bottom, {abyss, colors.deep}));
  });
}

// Paints one of two pictures in which opposite bulbs are lit; showing them in turn makes the
// lights seem to run.
PictureRef bulbs(Size size, bool odd) {
  return painted(nameOf(odd ? "bulbs-odd" : "bulbs"), size, [=](Canvas& canvas) {
    constexpr float edge = 17, first = 42;
    const auto line = [&](float length, auto place) {
      // The spaces are stretched to end exactly at the last bulb: a length of 400 leaves 316,
      // which gives 7 gaps of about 45 and 8 bulbs. At least one gap is kept, since the place of a
      // bulb is divided by their number.
      const int gaps = std::max(1, int((length - 2 * first) / 40));
      for (int i = 0; i <= gaps; ++i)
        place(first + float(i) * (length - 2 * first) / float(gaps), (i % 2 == 1) == odd);
    };
    line(size.width, [&](float x, bool on) {
      for (float y : {edge, size.height - edge}) bulb(canvas, {x, y}, on);
    });
    line(size.height, [&](float y, bool on) {
      // Turned round against the other two sides, so that the bulbs next to each other at the
      // first corner are not both lit.
      for (float x : {edge, size.width - edge}) bulb(canvas, {x, y}, !on);
    });
  });
}

PictureRef boardCell(const Recipe& recipe, Size size, bool isLit) {
  return painted(nameOf(isLit ? "cell-lit" : "cell", {recipe.palette}), size, [=](Canvas& canvas) {
    const Colors colors = colorsOf(recipe.palette);
    // A lit cell looks the same in every palette but for its edge.
    const Paint fill =
        isLit ? vertical(0, size.height, {white, Color::hex(0xFFE08A), Color::hex(0xF2A92E)})
              : vertical(0, size.height,
                         {mix(colors.dark, colors.mid, 0.15), mix(colors.dark, colors.deep, 0.55)});
    plate(canvas, inner(areaOf(size), 1), 14, fill, {colors.mid.fade(0.5), 1.5f});
  });
}

PictureRef dayCard(Size size, bool isDue) {
  return painted(nameOf(isDue ? "day-due" : "day"), size, [=](Canvas& canvas) {
    // The strip and the shadow line of 2 under it together fill dayCardStrip.
    constexpr float cut = 10, strip = dayCardStrip - 2;
    within(canvas, size, cut, [&] {
      if (isDue) {
        const Point focus{size.width / 2, size.height * 0.6f};
        backdrop(canvas, size, {colorsOf("gold"), "rays", focus, size.height / 176});
      } else {
        canvas.rect(areaOf(size), vertical(0, size.height, {navy7, navy8}));
      }
      canvas.rect({0, 0, size.width, strip}, isDue ? vertical(0, strip, {dueTop, dueMiddle})
                                                   : vertical(0, strip, {steel5, navy6}));
      canvas.rect({0, strip, size.width, 2}, shadow.fade(0.5));
    });
    frame(canvas, size, cut, {isDue ? brass1 : steel4.fade(0.55), 1.5f});
  });
}

PictureRef goalRibbon(bool isDue) {
  constexpr Size size{340, 36};
  return painted(nameOf(isDue ? "ribbon-due" : "ribbon"), size, [=](Canvas& canvas) {
    const Color color = isDue ? goldMetal.dark : steel5;
    // The right end is slanted and nearly fades out. The size is fixed, so the slant and the cut
    // corner at the left are never stretched.
    canvas.polygon(
        {{0, 11}, {11, 0}, {size.width, 0}, {size.width - 16, size.height}, {0, size.height}},
        linear({0, 0}, {size.width, 0}, {{0, color}, {1, color.fade(0.12)}}));
  });
}

}  // namespace look::festive
