#include "app/managers.h"

#include "kite/kit/alert_manager.h"
#include "kite/kit/badges.h"
#include "kite/kit/layer_manager.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/popup.h"
#include "kite/kit/tips_word_manager.h"
#include "kite/manager/connection_manager.h"
#include "kite/manager/error_tips_manager.h"
#include "kite/manager/login_load_manager.h"
#include "kite/manager/login_manager.h"
#include "kite/manager/res_manager.h"
#include "kite/manager/role_manager.h"
#include "kite/manager/vip_manager.h"

namespace app {

using namespace kite;

// clang-format off
void addManagers(Game& game) {
  game.addAll<LayerManager,
              TipsWordManager,
              ModuleManager,
              Popups,
              AlertManager,
              Badges,

              // What comes first hears every message first. Managers that read the player's record
              // stand below it.
              ConnectionManager,
              RoleManager,
              VipManager,
              ErrorTipsManager,
              ResManager,
              LoginLoadManager,
              LoginManager>();
}
// clang-format on

}  // namespace app
