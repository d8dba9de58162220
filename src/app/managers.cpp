#include "app/managers.h"

#include "kite/kit/alert_manager.h"
#include "kite/kit/badges.h"
#include "kite/kit/layer_manager.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/popup.h"
#include "kite/kit/things.h"
#include "kite/kit/tips_word_manager.h"

namespace app {

using namespace kite;

// clang-format off
void addManagers(Game& game) {
  game.addAll<LayerManager,
              Things,
              TipsWordManager,
              ModuleManager,
              Popups,
              AlertManager,
              Badges>();
}
// clang-format on

}  // namespace app
