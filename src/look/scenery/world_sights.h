#pragma once

#include "look/scenery/iso.h"

// Landmarks of the world map's events, anchored in their middle.
namespace look {

Art worldBoss(bool isAwake);  // a fortress, three tiles wide
Art territoryTower(Color owner);
Art treasureDig(bool hasChest);
Art robberCamp(bool hasChest);

}  // namespace look
