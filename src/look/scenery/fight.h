#pragma once
#include "look/scenery/theatre.h"
#include "look/scenery/units.h"

// What a fight is made of besides its units. Things that fly point up; turn them where they go.
namespace look {

engine::PictureRef fightSea(Size size);  // evening over the sea, the sky in the upper sixth
engine::PictureRef fightLand(Size size, Landscape landscape);  // the same evening over a plain
Art fightTile(Side side);                                      // the place of a unit

engine::PictureRef tracer(Side side);  // its tip is the middle of the upper edge
engine::PictureRef missile();          // with its flame
engine::PictureRef muzzleFlash();

// A blast with sparks, then smoke. Frames take about 45 milliseconds each.
inline constexpr int explosionFrames = 10;
engine::PictureRef explosion(int frame);

}  // namespace look
