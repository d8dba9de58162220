#pragma once
#include "look/scenery/iso.h"

// The world map: slanted tiles on land and sea that follow from a seed. Places are points from the
// upper corner of tile 0, 0, with y upward; tiles that are higher in x + y stand nearer.
namespace look {

Point worldPoint(double tileX, double tileY);  // the middle of a tile
Point worldTile(Point point);                  // the tile at a point, in whole numbers

// The ground in square pictures: column and row 0 have their bottom left corner at point 0, 0.
inline constexpr float worldGroundSide = 512;
engine::PictureRef worldGround(std::uint32_t seed, int column, int row);

// A part of a map seen from above, x to the right and y downward. The area is counted in tiles.
engine::PictureRef worldOverview(std::uint32_t seed, Rect area, Size size);

// What stands on tiles, with its anchor in the middle.
Art worldBase(Color owner, int size);  // of a player; 0 to 2
Art worldCity(Color owner, int size);  // walled, 2 to 3 tiles wide; 0 to 2
enum class Ore { Gold, Gem, Iron, Oil, Copper, Silicon };
Art resourceField(Ore ore);
Art pirateCamp();
Art worldMountains(int tiles);  // these two cover a square of tiles
Art worldIslet(int tiles);
Art worldShield();                          // over a base
Art worldRing(Color color, int tiles = 1);  // marks a place

// A march is a row of these every 17 points; white and pointing right: tint and turn them.
engine::PictureRef marchChevron();

}  // namespace look
