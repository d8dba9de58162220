#include "app/managers.h"

#include "kite/kit/alert_manager.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/badges.h"
#include "kite/kit/layer_manager.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/popup.h"
#include "kite/kit/things.h"
#include "kite/kit/tips_word_manager.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/ammo_manager.h"
#include "kite/manager/armory_manager.h"
#include "kite/manager/bag_manager.h"
#include "kite/manager/battle_ship_manager.h"
#include "kite/manager/build_manager.h"
#include "kite/manager/chapter_manager.h"
#include "kite/manager/commander_equip_manager.h"
#include "kite/manager/commander_list_manager.h"
#include "kite/manager/commander_manager.h"
#include "kite/manager/commander_tupo_manager.h"
#include "kite/manager/connection_manager.h"
#include "kite/manager/error_tips_manager.h"
#include "kite/manager/fight_manager.h"
#include "kite/manager/guide_manager.h"
#include "kite/manager/helper_manager.h"
#include "kite/manager/login_load_manager.h"
#include "kite/manager/login_manager.h"
#include "kite/manager/main_icons_manager.h"
#include "kite/manager/main_manager.h"
#include "kite/manager/res_manager.h"
#include "kite/manager/role_manager.h"
#include "kite/manager/safe_lock_manager.h"
#include "kite/manager/scene_manager.h"
#include "kite/manager/ship_manager.h"
#include "kite/manager/sweep_manager.h"
#include "kite/manager/troop_manager.h"
#include "kite/manager/vip_manager.h"
#include "kite/manager/world_manager.h"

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
