#include "app/managers.h"

#include "kite/kit/badges.h"
#include "kite/kit/layer_manager.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/popup.h"
#include "kite/manager/scene_manager.h"
#include "kite/manager/world_manager.h"

namespace app {

using namespace kite;

void addManagers(Game& game) {
  game.addAll<LayerManager,  //
              ModuleManager, Popups, Badges, SceneManager, WorldManager>();
}

}  // namespace app
