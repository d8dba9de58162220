#pragma once
#include "engine/node.h"
#include "kite/event/world/map.h"
#include "kite/event/world/scene.h"

// Parts of the rows that list places on a map.
namespace kite {

// A place as it stands on its map, scaled to the room.
engine::NodeRef placePicture(const MapObject& place, engine::Size room);
std::string whereText(std::int32_t pos, int sceneId = WORLD_SCENE);  // and how far from home
// Closes all windows and shows the tile.
void visitTile(std::int32_t pos, int sceneId = WORLD_SCENE);
// The same for where the player's own troops are: in the Peak War they may be watching another
// battle than their own.
void visitOwnTile(std::int32_t pos, int sceneId);
engine::NodeRef goButton(std::int32_t pos, int sceneId = WORLD_SCENE);

}  // namespace kite
