/*
 * Handles the taps on a map tile's ring that relocate a base or a corps, trade at a port, use a
 * super weapon or open an information window. The table at the end pairs each operation with its
 * handler, which gets the ring with the tile's position and, where there is one, the object on it.
 * Relocation branches by scene and war state, and base moves ask the player before a request or
 * event is sent.
 */
#include "kite/event/corps/super_weapon.h"
#include "kite/event/world/map_events.h"
#include "kite/event/world/trade.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/jump.h"
#include "kite/manager/corps/super_weapon_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/sheet_window.h"
#include "kite/module/world_module/map_checks.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/rule/corps/super_weapon.h"
#include "kite/rule/world/raid.h"

// The ring's actions that move a base or open a window.
namespace kite {
namespace {

using namespace EventName;
using WorldUtil::numToTile;

void askToRelocate(std::int32_t pos, std::int32_t itemId) {
  const auto [x, y] = numToTile(pos);
  const Thing item = itemThing(itemId);
  // Settled once, so that the request uses the same means of payment as the question named. The
  // scene is also captured now rather than when the player agrees.
  const bool hasItem = item.owned > 0;
  const auto name = colored(item.name, getQualityColor3b(item.quality));
  ask({.name = "BuildCircleModule:migrate",
       .text = hasItem ? getLang("world_migrate_item", name, x, y)
                       : getLang("world_migrate_money", relocationGold, x, y),
       .yes = [=, sceneId = the<SceneManager>().getSceneId()] {
         the<WorldManager>().reqBaseRelocate(pos, hasItem, sceneId);
       }});
}

void relocateAtHome(const MapCircleMod& ring) {
  // The position is copied because the question can outlive the ring. With trades under way, a
  // warning comes first and its yes leads to the usual question.
  const auto goOn = [pos = ring.pos] { askToRelocate(pos, GameDef::ITEM_MIGRATE); };
  if (answerTo<TRADES_UNDER_WAY>().count == 0) return goOn();
  ask({.name = "BuildCircleModule:migrate2", .text = getLang("trade_77"), .yes = goOn});
}

void relocateInWarlordWar(std::int32_t pos, const WARLORD_FACTS& war) {
  // The number of moves made is the index into the prices. With prices 0, 100 and 200, the first
  // move is free, the third costs 200 and a fourth gets the tip.
  if (war.movesMade < 0 || war.movesMade >= std::ssize(war.movePrices))
    return showTip("kf_warlord_68");
  // The price holds only for this number of moves, which is why the question also compares the
  // count through still.
  const auto price = war.movePrices[std::size_t(war.movesMade)];
  ask({.name = price == 0 ? "BuildCircleModule:migrate.free" : "BuildCircleModule:migrate.money",
       .text = getLang("kf_warlord_66", price == 0 ? "" : getLang("kf_warlord_64", price),
                       numToTile(pos).x, numToTile(pos).y),
       .still = [made = war.movesMade] { return answerTo<WARLORD_FACTS>().movesMade == made; },
       .yes = [pos] { dispatchEvent(WARLORD_MOVE_BASE{pos}); }});
}

void relocateInPeakWar(std::int32_t pos, const PEAK_WAR_FACTS& war) {
  // An empty count ends the action without a word, whereas zero or less gets a tip.
  if (!war.movesLeft) return;
  if (*war.movesLeft <= 0) return showTip("kf_warlord_68");
  ask({.name = "BuildCircleModule:migrate.free",
       .text = getLang("topWar_82", numToTile(pos).x, numToTile(pos).y),
       .yes = [pos] { the<WorldManager>().reqBaseRelocate(pos, 0, DFDJ_SCENE); }});
}

void relocateAbroad(const MapCircleMod& ring) {
  constexpr std::int32_t over = 5;
  const int sceneId = the<SceneManager>().getSceneId();
  if (!the<WorldManager>().hasBaseOn(sceneId)) return showTip("kf_warlord_83");
  if (sceneId == KUAF_SCENE) {
    const auto war = answerTo<WARLORD_FACTS>();
    // In state 0 or 5 the war's own prices do not apply, and the move falls through to the item
    // question at the end.
    if (war.state != 0 && war.state != over) return relocateInWarlordWar(ring.pos, war);
  } else if (const auto war = answerTo<PEAK_WAR_FACTS>(); war.isOpen()) {
    return relocateInPeakWar(ring.pos, war);
  }
  askToRelocate(ring.pos, GameDef::ITEM_MIGRATE_CRS);
}

void relocateCorps(const MapCircleMod& ring) {
  // An id of 0 stands for having no weapon to move the corps with.
  const auto weapon = answerTo<CORPS_MOVE_WEAPON>().id;
  if (weapon == 0) return showTip("super_0012");
  const auto [x, y] = numToTile(ring.pos);
  open(SuperUsePosMod{weapon, x, y});
}

void onPortTradeHandler(const MapCircleMod& ring) {
  if (the<SceneManager>().getSceneId() == DFDJ_SCENE) return showTip("topWar_83");
  // A ring without an object opens the trade window with no id. The player's own id is tested
  // before the harbour level, so that level 0 stops only visits to others.
  if (!ring.info) return open(TradeMod{});
  if (!checkHarbor("trade_53")) return;
  const auto id = ring.info->id;
  if (id == the<RoleManager>().getRoleId()) return open(TradeMod{id});
  if (ring.info->view.harborLv == 0) return showTip("trade_59");
  open(TradeOtherMod{id});
}

void useSuperWeapon(const MapCircleMod& ring) {
  if (!SuperWeaponManager::isMade(missileFamily)) return showTip("common_not_open");
  open(SuperQuickUseMod{ring.pos});
}

engine::NodeRef relocationHint(const RelocationHintMod& mod) {
  // The button leads to the scene that goes with the item: one item has its own scene, and any
  // other leads to the world map.
  const int scene = mod.itemId == GameDef::ITEM_MIGRATE_CRS ? KUAF_SCENE : WORLD_SCENE;
  return sheet({infoRow(itemRow({mod.itemId, itemThing(mod.itemId).owned})),
                dialogButton("kit_go", [scene] { go({.scene = scene}); })});
}
const auto hint = sheetWindow<RelocationHintMod>(
    {.title = "world_relocate", .content = relocationHint}, {.number = 1201});

// The tile and convoy entries dereference ring.info, so those operations must be offered only
// where the ring has an object.
const MapActionRow rows[] = {
    {OperateRelocate, relocateAtHome},
    {OperateCrossRelocate, relocateAbroad},
    {OperateCorpsRelocate, relocateCorps},
    {OperatePortTrade, onPortTradeHandler},
    {OperateSuperWeapon, useSuperWeapon},
    {OperateDefense, [](auto&) { open(MapRadarMod{.index = 2}); }},
    {OperatePirate, [](auto& ring) { open(PirateMod{ring.pos}); }},
    {OperateTileInfo, [](auto& ring) { open(WildInfoMod{ring.pos, *ring.info}); }},
    {OperateConvoyInfo, [](auto& ring) { open(TradeInfoMod{ring.info->id, ring, ring.pos}); }}};

}  // namespace
}  // namespace kite
