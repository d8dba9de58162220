#pragma once
#include <cstdint>
#include <optional>

#include "engine/geometry.h"
#include "kite/message/world/scene.h"

// A place in a scene is a point of the land on the base, and a tile's x and y on the maps.
namespace kite::EventName {

// Asked of the scenes; WorldManager::changeScene raises the right ones.
struct CHANGE_SCENE {
  int id;
  std::optional<engine::Point> pos = {};
};
struct SCENE_MOVE_COMPLETE {};  // after a change to another scene
struct SCENE_FOCUS_TO {         // a point of the scene that is shown
  engine::Point target;
  double time = 0;
};
struct SCENE_FOCUS_AND_SCALE_TO {
  engine::Point target;
  double time;
  float scale;
};
struct TO_VIEW_WILD_POS {  // on the map that is shown
  engine::Point pos;
  double moveTime = 0;
};

// Leads the view to a building of the base, or to a tile of a map.
struct MAP_FIND_WAY_TO_OBJ {
  int worldId;
  std::int32_t toObjId = 0, worldPt = 0;
  std::int32_t selectData = 0;  // not 0: the place is tapped as well
};

// Told by the scenes.
struct SCENE_BUILDING_TAPPED {
  std::int32_t id;
};

struct SCENE_BUILDINGS_CHANGE {};

}  // namespace kite::EventName
