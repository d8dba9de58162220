#include "kite/manager/world/world_manager.h"

#include "kite/event/jump.h"
#include "kite/manager/world/scene_manager.h"

namespace kite {

void WorldManager::registerAll() {
  on<EventName::JUMP_TO_SCENE>([this](auto& to) { changeScene(to.id, to.place); });
}

void WorldManager::changeScene(int id, std::optional<engine::Point> place, Move move,
                               double moveTime) {
  using namespace EventName;
  const double time = move == Move::Glide ? moveTime : 0;
  if (the<SceneManager>().getSceneId() != id) {
    dispatchEvent(CHANGE_SCENE{id, place});
    dispatchEvent(SCENE_MOVE_COMPLETE{});
  } else if (id != BASE_SCENE) {
    if (place) dispatchEvent(TO_VIEW_WILD_POS{*place, time});
  } else if (place && move == Move::Glide) {
    dispatchEvent(SCENE_FOCUS_TO{*place, time});
  } else {
    dispatchEvent(CHANGE_SCENE{id, place});
  }
}

const ManagerRow<WorldManager> worldManagerRow{Hears::Late};

}  // namespace kite
