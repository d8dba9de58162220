#pragma once
#include "look/scenery/iso.h"

// Fighting units. On the sea of a fight the own ones are seen from behind and the hostile ones
// from ahead, land units on barges; on cards and in lists a unit stands alone.
namespace look {

enum class UnitKind { Tank, Infantry, Rockets, Helicopter, Warship, Carrier };
enum class Side { Own, Hostile };

Art fightUnit(UnitKind kind, Side side);
Art wreck();  // what is left of any unit

engine::PictureRef unitPicture(UnitKind kind, Side side, float width);
// Ships that the player collects: their hulls have the colour of the quality.
engine::PictureRef shipPicture(UnitKind kind, int quality, float width);

}  // namespace look
