/*
 * Fills a new Game with its services: first a fixed list from the kit, then one manager for each
 * row of managerTable(). The caller lends the game its device parts before this and starts it
 * afterwards.
 */
#include "app/managers.h"

#include "kite/kit/audio_manager.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/badges.h"
#include "kite/kit/screen/full_mask_manager.h"
#include "kite/kit/screen/layer_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/things.h"
#include "kite/kit/unit_properties.h"

namespace app {

using namespace kite;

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
  game.add<FullMaskManager>();
  // Each row does its own adding, so this function needs to know no manager's type.
  for (const auto& manager : managerTable()) manager.add(game);
}

}  // namespace app
