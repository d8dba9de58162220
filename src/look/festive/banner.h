#pragma once
#include "look/festive/shapes.h"
#include "look/widgets/panel.h"

// Banners of activities, and the pictures and small widgets that go with them.
namespace look::festive {

using engine::PictureRef;

// Everything that makes one activity look like itself.
struct Recipe {
  std::string palette = "ocean", motif = "rays", hero = "gift";
  std::int32_t seed = 1;
};
// From its three words: "royal fireworks chest".
Recipe recipeOf(std::string_view words, std::int32_t seed);

// Slanted capitals with the palette's deep color around them. They shrink to the room.
enum class Shade : std::uint8_t { Gold, White };
NodeRef headline(const std::string& text, float size, float room, const Colors& colors,
                 Shade shade = Shade::Gold);

struct BannerTexts {
  std::string title;
  std::string text = {};            // with color codes
  std::vector<NodeRef> below = {};  // such as timeTag()
};
// As wide as the screen it has a brass line below it, otherwise a frame.
NodeRef banner(const Recipe& recipe, Size size, BannerTexts texts);
NodeRef timeTag(NodeRef label);
// An entry of a menu: the hero above, the name below.
NodeRef menuEntry(const Recipe& recipe, Size size, const std::string& name, bool selected);
// An icon that leads into a window: a menu entry that is never dimmed or selected.
NodeRef wayEntry(const Recipe& recipe, Size size, const std::string& name);

// Rays in the colors of the palette, behind a stage.
PictureRef stageGround(const Recipe& recipe, Size size);
// A framed ground for a window of its own: rays, and the motif in its upper third.
PictureRef poster(const Recipe& recipe, Size size);
// The hero on a dais, in a frame: the middle of a board, the head of a card.
PictureRef heroPlate(const Recipe& recipe, Size size);
// The dais and frame with another picture in place of the hero.
PictureRef stagePlate(const Recipe& recipe, const PictureRef& shown, Size size);
// The hero alone, in a square.
PictureRef heroPicture(const Recipe& recipe, float side);

// A word on a slanted plate: "HOT".
NodeRef tag(const std::string& text, ButtonKind kind, float textSize = 14);
// Lies over what is due or chosen. Its glow reaches beyond the size.
NodeRef lit(Size size, float cut);
NodeRef tick(float radius);  // of what is claimed

// The cabinet of a light board, with every other bulb on, and a cell in it.
inline constexpr float cabinetRim = 34;
PictureRef cabinet(const Recipe& recipe, Size size);
PictureRef bulbs(Size size, bool odd);
PictureRef boardCell(const Recipe& recipe, Size size, bool isLit);
// A card with a heading strip, such as a day of a calendar. One that is due is golden.
inline constexpr float dayCardStrip = 34;
PictureRef dayCard(Size size, bool isDue);
// Behind the title of a goal; it stretches.
PictureRef goalRibbon(bool isDue);

}  // namespace look::festive
