#pragma once
#include <string_view>

#include "engine/picture.h"
#include "look/shapes.h"

// The shapes that banners and stages of activities are painted with.
namespace look::festive {

using Colors = QualityColors;

// "ember", "ocean", "jade", "royal", "gold", "crimson", "frost" or "blossom"; any other is ocean.
Colors colorsOf(std::string_view palette);
// The colors of a chest or gift that stands in front of that palette.
Colors against(std::string_view palette);
inline constexpr Colors goldMetal{Color::hex(0xFFF8D8), Color::hex(0xF7C948), Color::hex(0xB9791C),
                                  Color::hex(0x5E3A0C)};
inline constexpr float fullTurn = 6.2831853f;

Point polar(Point centre, float radius, float angle);
void rays(Canvas& canvas, Point centre, float radius, int count, Color color, double strength);
void spark(Canvas& canvas, Point centre, float radius);
void bulb(Canvas& canvas, Point centre, bool on);
// An icon with thickness.
void relief(Canvas& canvas, std::string_view icon, Point centre, float side, const Colors& colors);
// These stand on the middle of their foot. `lift` raises the lid over light.
void chest(Canvas& canvas, Point foot, float width, const Colors& colors, float lift = 0);
void gift(Canvas& canvas, Point foot, float width, const Colors& colors);
// A gift or chest in two pictures, so that the lid can move.
enum class BoxKind : std::uint8_t { Gift, Chest };
enum class Half : std::uint8_t { Body, Lid };
void boxHalf(Canvas& canvas, BoxKind kind, Half half, Point foot, float width,
             const Colors& colors);
void ingots(Canvas& canvas, Point foot, float widthOfOne, int count = 10);    // a pyramid
int ingotLayers(int count);                                                   // of such a pyramid
void stamp(Canvas& canvas, const engine::PictureRef& picture, Point centre);  // as it is
// A round stage, seen from the front.
void dais(Canvas& canvas, Point centre, float radius, const Colors& colors);
inline constexpr std::string_view officerWord = "officer";
inline bool isOfficer(std::string_view hero) { return hero.starts_with(officerWord); }
// "chest", "gift", "gold", "ship", "officer12" (by the number of his portrait) or the name of an
// icon. It fills a square. "gift+key" has a smaller icon in front, which tells the gifts apart.
void hero(Canvas& canvas, std::string_view what, Point centre, float side, const Colors& colors);

struct Backdrop {
  Colors colors;
  // "rays", "sea", "peaks", "city", "radar", "fireworks", "speed" or "comb".
  std::string_view motif;
  Point focus;
  float unit = 1;  // the size of the motif: 1 suits a height of 176
  std::int32_t seed = 1;
};
void backdrop(Canvas& canvas, Size size, const Backdrop& backdrop);
void motif(Canvas& canvas, Size size, const Backdrop& backdrop);  // alone, over what is there

}  // namespace look::festive
