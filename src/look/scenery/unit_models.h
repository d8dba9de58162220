#pragma once
#include "look/scenery/units.h"
#include "look/scenery/vehicles.h"

namespace look {

// Draws a unit with its middle at the origin, standing or flying at the height z.
void drawUnit(Iso& iso, UnitModel model, Color color, Bow heading, float z);

}  // namespace look
