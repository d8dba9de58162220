#pragma once
#include <optional>

#include "look/scenery/iso.h"

// Small things that buildings and the ground share.
namespace look {

namespace tone {
inline constexpr Color warmLight = rgb(0xFFC766);
inline constexpr Color redLight = rgb(0xFF5A4A);
inline constexpr Color greenLight = rgb(0x5CF08A);
inline constexpr Color redCloth = rgb(0xE23A36);
inline constexpr Color blueCloth = rgb(0x2F7FCB);
inline constexpr Color steel = rgb(0x6F8799);
inline constexpr Color crane = rgb(0xFFD36A);
inline constexpr Color army = rgb(0x7A8B52);
inline constexpr Color brick = rgb(0xA65446);
}  // namespace tone

// The concrete below a building, `half` to each side of the middle. Higher stages get a curb of
// polished stone and one of brass.
void pad(Iso& iso, float half, int stage);

void mast(Iso& iso, Place foot, float height, float width = 1.5f, Color color = rgb(0xB9C9D8));
void flagPole(Iso& iso, Place foot, float height, Color cloth);
void lamp(Iso& iso, Place place, Color light, float radius);
void beacon(Iso& iso, Place place, Color light, float radius = 9);  // a lamp that pulses
void streetLamp(Iso& iso, float x, float y);
void chimney(Iso& iso, Place foot, float radius, float height, Color color = tone::brick);
void pipe(Iso& iso, std::initializer_list<Place> points, Color color, float width = 4);
// Air conditioners and skylights on a roof.
void roofGear(Iso& iso, const Block& roof, std::uint32_t seed);

// A tree's leaves are green unless they are given another color.
void tree(Iso& iso, Point foot, float size, std::uint32_t kind, std::optional<Color> leaves = {});
// A snow-capped rock, `size` times 120 points wide.
void mountain(Iso& iso, Point foot, float size);
void container(Iso& iso, const Block& block, Color color);
void stack(Iso& iso, float x, float y, float z, Color color);  // boxes on a pallet
void heap(Iso& iso, float x, float y, float size, Color color, std::uint32_t seed);  // of ore
void parkedTank(Iso& iso, float x, float y, Color color, float size = 1);
void truck(Iso& iso, float x, float y, Color color);

// A star painted flat on the ground.
void groundStar(Iso& iso, Place middle, float radius, Color color);
void groundRing(Iso& iso, Place middle, float radius, Color color, float width);
std::vector<Point> star(Point centre, float radius);

}  // namespace look
