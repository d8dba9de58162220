/*
 * Takes an item from the player's tap to its effect. The item's level and VIP conditions come
 * first, then its id, then its type, and last the use value of its row; the first that matches
 * decides whether a window opens, a question is asked or the item is spent. Plain spending ends in
 * reqUsingItems, which looks into the session's base bag again, because a question may have stood
 * open since the tap. Answers arrive later through the handlers of registerUse, so nothing here
 * takes items out of the bag itself.
 */
#include <cstdlib>

#include "kite/config/role/portrait.h"
#include "kite/event/bag/bag.h"
#include "kite/event/bag/red_packet.h"
#include "kite/event/role/naming.h"
#include "kite/event/world/scene.h"
#include "kite/event/world/trade.h"
#include "kite/kit/colors.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/jump.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/typed_text.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/role/naming.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/service/vip.h"
#include "kite/rule/ship/ship.h"
#include "kite/rule/world/world_util.h"

namespace kite {
namespace {

using namespace GameDef;

// The base can move away from trades that are under way; the player should want that.
void showHasTradeInBaseAlert(std::function<void()> yes) {
  // Listeners write the count into the event, and it is read as soon as dispatchEvent returns, so
  // they have to answer within the call.
  EventName::TRADES_UNDER_WAY trades;
  dispatchEvent(trades);
  // Without trades the action runs at once, inside this call; otherwise it waits for the player's
  // yes.
  if (trades.count == 0) return yes();
  ask({.name = "BagManager:showHasTradeInBaseAlert", .text = getLang("trade_77"), .yes = yes});
}

void goJoinTeam() {
  constexpr int corps = 38;
  go({.module = corps});
}

// The window where an item is spent.
Jump wayOf(const DaoJbiaoCfg& item) {
  constexpr int shipModule = 50, shipQuality = 3;
  // With "50|2|7|3" the module is 50, the tab 2 and the building 7. That counts as a ship, so the
  // trailing 3 asks for SHIP_QUALITY_LIMIT and is also passed on as param1.
  const auto parts = getStringSplit(item.model, "|");
  const auto part = [&](std::size_t i) {
    // Short models are normal: "12" gives module 12, and the three other numbers become 0.
    return i < parts.size() ? std::atoi(parts[i].c_str()) : 0;
  };
  const int module = part(0), tab = part(1), building = part(2), sub = part(3);
  const bool toShip = module == shipModule && building != 0;
  // Building 0 passes the JUMP_CHECK handler of BuildManager, so an item of ITEM_TYPE_ANYWHERE is
  // not refused for a building that the player lacks. Its param1 still carries the number.
  return {.building = item.itemType == ITEM_TYPE_ANYWHERE ? 0 : building,
          .level = toShip && sub == shipQuality ? SHIP_QUALITY_LIMIT : 0,
          .module = module,
          .loadData = {{"index", tab}, {"param1", toShip ? sub : building}, {"itemId", item.id}}};
}

// The portrait, or whatever else it is that the item changes in the player's looks.
const TouXiangCfg* portraitIn(std::int32_t itemId) {
  const auto* item = BagManager::getItemConfig(itemId);
  const auto* package = BagManager::getItemPackage(itemId);
  if (!item || item->itemType != ITEM_TYPE_PORTRAIT || !package) return nullptr;
  // The item's own id is no key of this table; the first entry of its package holds it.
  return config<TouXiangCfg>().find(package->item_list[0].id);
}

// Windows that use an item without the bag have words of their own for what it does.
void tellUsed(const BagUseItemRsp& used) {
  // A portrait gets its own words. For the rest, the plain tip appears only if showReceived had
  // nothing to show and the bag is open, or the item is ITEM_VIP_TIYANKA.
  if (const auto* portrait = portraitIn(used.itemId))
    showTip("bag_used_success2", getLang("install_Photo_tab" + std::to_string(portrait->kind)));
  else if (!showReceived() && (isOpen<BagMod>() || used.itemId == ITEM_VIP_TIYANKA))
    showTip("bag_used_success");
}

}  // namespace

void BagManager::registerUse() {
  on<BagUseItemRsp>(closes<ChooseItemMod>(), ifOk(&BagUseItemRsp::result, tellUsed));
  on<ActZkYkUseRsp>(ifOk(&ActZkYkUseRsp::state, received(), [](auto& used) {
    showTip(used.type == 2 ? "feiR_1016" : "common_10050");
  }));
  on<ActBossPosNotify>([](auto& boss) {
    const auto tile = WorldUtil::numToTile(boss.pos);
    goToTile(WORLD_SCENE, tile.x, tile.y);
  });
}

bool BagManager::isUsable(const DaoJbiaoCfg& item) {
  // The module comes from wayOf, as in toUseItem, so both judge an item by the same window. A use
  // of 0 is refused.
  return item.use == 1 ||
         (item.use >= 2 && !the<ModuleManager>().nameOf(wayOf(item).module).empty());
}

std::string BagManager::whyUseless(const DaoJbiaoCfg& item) {
  // The level goes first, so a player who fails both checks reads about the level. With lv 10,
  // level 9 is refused and level 10 passes.
  if (item.lv > the<RoleManager>().getLevel()) return getLang("common_10030", item.lv);
  if (item.id == ITEM_VIP_TIYANKA && role().vip >= vipTrialLevel) return getLang("error_22301");
  return {};
}

void BagManager::toUseItem(const ItemData& entry, std::int64_t targetRoleId) {
  const auto* row = getItemConfig(entry.itemId);
  if (!row) return;
  if (const auto why = whyUseless(*row); !why.empty()) return the<TipsWordManager>().showWord(why);
  // These ids are settled before the type and the use value are looked at, whatever the row says
  // there.
  switch (entry.itemId) {
    case ITEM_MIGRATE_TEAM:
    case ITEM_MIGRATE_TEAM_LIMIT_LV:
    case ITEM_MIGRATE_RANDOM:
      return toMigrate(entry);
    case ITEM_NEWPLAYER:
      // With lv_2 at 10, levels up to 10 open the window. From 11 on the rename request goes out
      // instead, waiting for the same answer and under the same place as reqUsingItems.
      if (row->lv_2 >= the<RoleManager>().getLevel()) return open(InstallNameMod{});
      requestOnce<BagUseItemRsp>(RenameReq{.newName = "1", .cardType = 1}, entry.pos);
      return;
  }
  switch (row->itemType) {
    case ITEM_TYPE_CHOICE_BOX:
      return open(ChooseItemMod{entry});
    case ITEM_TYPE_RED_PACKET:
      return open(RedPackTypeMod{entry, targetRoleId});
    case ITEM_TYPE_RED_PACKET_TO_SEND:
      if (!the<RoleManager>().isInGroup()) return showTip("teamBattle_1085");
      return open(RedSendMod{entry});
    case ITEM_TYPE_GLORY_BOX:
      return dispatchEvent(EventName::OPEN_GLORYBOX_ALERT{entry});
    case ITEM_TYPE_ITEM_BOX:
      return open(ItemBoxMod{entry});
    case ITEM_TYPE_WEEK_CARD:
      return toUseWeekCard(*row);
  }
  if (row->use >= 2) {
    const auto way = wayOf(*row);
    // Only a ship jump for quality carries a level; the others have 0 and pass for everybody.
    if (way.level <= the<RoleManager>().getLevel()) return void(go(way));
    showTip("common_10071", way.level, getLang("bag_shipQuality"));
  } else if (row->use == 1 && row->confirm.empty()) {
    toRequestUseItems(entry);
  } else if (row->use == 1) {
    askToUse(entry, AlertType::USE_ITEMS_TIPS_ALERT, getLang(row->confirm));
  }
}

void BagManager::askToUse(const ItemData& entry, std::string name, std::string text) {
  // The lambda keeps its own copy of the entry, since the caller's may be gone when the player
  // answers. A yes can still lead to the window that asks how many.
  ask({.name = std::move(name), .text = std::move(text), .yes = [=, this] {
         toRequestUseItems(entry);
       }});
}

void BagManager::toMigrate(const ItemData& entry) {
  const bool random = entry.itemId == ITEM_MIGRATE_RANDOM;
  // A random move needs no corps; the other two offer the way to join one and stop here.
  if (!random && !the<RoleManager>().isInGroup()) {
    return ask({.name = "BagCell.doUse.migrate1",
                .text = getLang("bag_1002"),
                .yes = goJoinTeam,
                .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
  }
  // Up to two questions follow each other: the one about trades, if there are any, and then the
  // item's own.
  showHasTradeInBaseAlert([=, this] {
    // ITEM_MIGRATE_TEAM_LIMIT_LV is shown under the name of ITEM_MIGRATE_TEAM.
    const auto name = getItemName(random ? entry.itemId : ITEM_MIGRATE_TEAM) + colorCode(COLOR_1);
    askToUse(entry, random ? "BagManager.toUseItem.random" : AlertType::USE_ITEMS_TIPS_ALERT,
             getLang(random ? "bag_1030" : "bag_1003", name));
  });
}

void BagManager::toUseWeekCard(const DaoJbiaoCfg& item) {
  const auto* names = config<Act_12101Cfg>().find(1);
  const auto number = std::size_t(item.specialType);
  // Numbers start at 1, so card 1 reads zhouka[0]. A negative specialType turns into a huge
  // unsigned number and is dropped by the upper bound.
  if (!names || number == 0 || number > names->zhouka.size()) return;
  ask({.name = AlertType::USE_ITEMS_TIPS_ALERT,
       .text = getLang("bag_useItems_alertTips",
                       colored(getLang(names->zhouka[number - 1]), getQualityColor3b(item.color))),
       .yes = [=] {
         constexpr std::int32_t fromBag = 3;
         requestOnce<ActZkYkUseRsp>(ActZkYkUseReq{fromBag, std::int32_t(number)});
       }});
}

void BagManager::toRequestUseItems(const ItemData& entry, std::int32_t index) {
  const auto* row = getItemConfig(entry.itemId);
  // Five of an item with batch_use 1 open the window; a single one, or an item without a row, is
  // sent as one.
  if (entry.count > 1 && row && row->batch_use == 1) {
    open(BatchUsrItemsMod{entry, index});
  } else {
    reqUsingItems(entry, 1, index);
  }
}

bool BagManager::reqUsingItems(const ItemData& entry, std::int64_t count, std::int32_t index) {
  // The request names only a place. If place 12 has changed from one item to another since the
  // tap, sending it would spend the wrong one, so the item's id is compared too. The count is not.
  const auto* held = _session->base.find(entry.pos);
  if (!held || held->itemId != entry.itemId) {
    showTip("bag_gone");
    return false;
  }
  return requestOnce<BagUseItemRsp>(BagUseItemReq{.pos = entry.pos, .count = count, .index = index},
                                    entry.pos);
}

}  // namespace kite
