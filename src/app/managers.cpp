#include "app/managers.h"

#include "kite/kit/audio_manager.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/badges.h"
#include "kite/kit/screen/layer_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/things.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/armory/ammo_manager.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/campaign/chapter_manager.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/campaign/sweep_manager.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/commander/commander_tupo_manager.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/manager/login/connection_manager.h"
#include "kite/manager/login/error_tips_manager.h"
#include "kite/manager/login/login_load_manager.h"
#include "kite/manager/login/login_manager.h"
#include "kite/manager/login/res_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/main/main_icons_manager.h"
#include "kite/manager/main/main_manager.h"
#include "kite/manager/officer/commander_list_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/role/safe_lock_manager.h"
#include "kite/manager/service/helper_manager.h"
#include "kite/manager/service/vip_manager.h"
#include "kite/manager/ship/battle_ship_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/manager/troop/troop_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"

namespace app {

using namespace kite;

// Every manager, a line each. Of two that hear the same message, the earlier one hears it first.
void addManagers(Game& game) {
  game.add<LayerManager>();
  game.add<Things>();
  game.add<UnitProperties>();
  game.add<TipsWordManager>();
  game.add<ModuleManager>();
  game.add<AudioManager>();
  game.add<Popups>();
  game.add<AlertManager>();
  game.add<Badges>();
  game.add<ConnectionManager>();
  game.add<RoleManager>();  // before all that read the player's record
  game.add<VipManager>();
  game.add<SafeLockManager>();
  game.add<BagManager>();
  game.add<CommanderManager>();
  game.add<CommanderEquipManager>();
  game.add<CommanderTuPoManager>();
  game.add<HelperManager>();
  game.add<BuildManager>();
  game.add<ArmoryManager>();
  game.add<AmmoManager>();
  game.add<FightManager>();  // before all that hear the result of a fight
  game.add<SweepManager>();
  game.add<ChapterManager>();
  game.add<CommanderListManager>();
  game.add<ErrorTipsManager>();
  game.add<ResManager>();
  game.add<LoginLoadManager>();
  game.add<LoginManager>();
  game.add<SceneManager>();
  game.add<WorldManager>();
  game.add<ShipManager>();
  game.add<BattleShipManager>();
  game.add<TroopMgrList>();
  game.add<MainManager>();
  game.add<MainIconsManager>();
  game.add<GuideManager>();
}

}  // namespace app
