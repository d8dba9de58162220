#pragma once
#include "kite/event/world/map.h"
#include "kite/kit/screen/view.h"

namespace kite {

// Adds a place of the world map to the player's bookmarks, or takes it out.
engine::NodeRef bookmarkButton(const MapObject& object);
void refreshOnBookmarks(View& view);

}  // namespace kite
