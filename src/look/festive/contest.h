#pragma once
#include <array>
#include <vector>

#include "engine/picture.h"
#include "look/festive/shapes.h"

// The painted parts of tournaments: two sides that meet, and the bracket of their matches.
namespace look::festive {

using engine::PictureRef;

enum class SideLook : std::uint8_t { Other, Own, Lost, Empty };

// Two grounds that meet at a slant. The side that has lost is gray.
PictureRef versusGround(Size size, std::array<SideLook, 2> sides);

// A cell of the bracket, with one or two places of this height.
inline constexpr float bracketPlace = 44, bracketWidth = 180;
PictureRef bracketCell(const std::vector<SideLook>& places, bool isToday);
// Behind the whole bracket: the winners' side, and below `split` the losers'.
PictureRef bracketGround(Size size, float split);
struct BracketLine {
  Point from, to;  // edges of two cells, from the top left corner
  bool isTaken = false;
};
PictureRef bracketLines(Size size, const std::vector<BracketLine>& lines);
// The cup of the winner.
PictureRef championCup(float width);
PictureRef dayPlate(Size size, bool isToday);

}  // namespace look::festive
