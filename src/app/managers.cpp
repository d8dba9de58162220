#include "app/managers.h"

#include "kite/kit/audio_manager.h"
#include "kite/kit/badges.h"
#include "kite/kit/layer_manager.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/popup.h"

namespace app {

using namespace kite;

void addManagers(Game& game) {
  game.add<LayerManager>();
  game.add<ModuleManager>();
  game.add<AudioManager>();
  game.add<Popups>();
  game.add<Badges>();
}

}  // namespace app
