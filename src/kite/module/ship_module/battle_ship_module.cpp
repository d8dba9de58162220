#include "engine/sprite.h"
#include "kite/event/role.h"
#include "kite/event/ship.h"
#include "kite/kit/alert_manager.h"
#include "kite/kit/colors.h"
#include "kite/kit/costs.h"
#include "kite/kit/rows.h"
#include "kite/kit/tips_word_manager.h"
#include "kite/manager/battle_ship_manager.h"
#include "kite/manager/role_manager.h"
#include "kite/manager/ship_manager.h"
#include "kite/message/bag.h"
#include "kite/module/celebration.h"
#include "kite/module/data_window.h"
#include "kite/module/ship_module/ship_cards.h"
#include "kite/module/step_window.h"
#include "kite/rule/item.h"
#include "kite/rule/timer.h"
#include "look/scenery/units.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

PictureRef pictureOf(const ZhanjianCfg& row, float width) {
  return look::shipPicture(look::UnitKind::Warship, row.pinzhi, width);
}

// Without a row a free place; level 0 is not shown.
Ref<look::ItemFrame> warshipIcon(const ZhanjianCfg* row, std::int32_t level = 0) {
  constexpr float side = look::measure::itemInRow;
  if (!row) return look::item(1, "health-normal", {}, side);
  auto icon = make<look::ItemFrame>(side);
  icon->setQuality(row->pinzhi);
  icon->setPicture(pictureOf(*row, side - 12));
  icon->setLevel(level > 0 ? getLang("codeWord_132", level) : "");
  return icon;
}

std::string coloredName(const ZhanjianCfg& row) {
  return colored(getLang(row.name), getQualityColor3b(row.pinzhi));
}

std::string effectOf(const ZhanjianCfg& row, std::int32_t level) {
  return propertyText(getParsePropArr(row, level));
}

std::int32_t slotCount() {
  std::int32_t kinds = 0;
  for (const auto& row : config<ZhanjianCfg>()) kinds = std::max(kinds, row.caowei);
  return kinds;
}

Needs priceOf(const ZhanjianCfg& row) {
  using namespace GameDef;
  const auto& [baoShi, tong, tie, you] = row.zaojia;
  return needsOf(
      {{ITEM_IRON, tie}, {ITEM_PETROLEUM, you}, {ITEM_COPPER, tong}, {ITEM_GEM, baoShi}});
}

void finish(std::int32_t index) {
  const auto left = [=] {
    const auto* queue = the<BattleShipManager>().getQueueInfoByIndex(index);
    return queue && queue->state == 1 ? double(queue->timeSecs) - getServerTime() : 0;
  };
  const auto price = finishPrice(TimerKind::WarShip, left());
  ask({.name = "BattleShipDetailModule:finish",
       .text = getLang("warship_finish_ask", price),
       .still = [=] { return left() > 0; },
       .yes =
           [=] {
             payFor(needsOf({{GameDef::ITEM_GOLD, price}}),
                    [=] { the<BattleShipManager>().reqShipFleetWarShipSpeedReq(index); });
           }});
}

// A place where warships are built: what it builds, or what is ready.
NodeRef queueRow(std::int32_t index) {
  const auto* queue = the<BattleShipManager>().getQueueInfoByIndex(index);
  const auto* row =
      queue && queue->state != 0 ? BattleShipManager::getZhanJianCfg(queue->warShipCfgId) : nullptr;
  if (!row) return infoRow({.left = warshipIcon(nullptr), .title = getLang("main_queue_free")});
  if (queue->state == 2) {
    auto take = look::button(getLang("common_10001"),
                             [=] { the<BattleShipManager>().reqShipFleetWarShipFinishReq(index); },
                             {.kind = look::ButtonKind::Green});
    return infoRow({.left = warshipIcon(row),
                    .title = coloredName(*row),
                    .text = getLang("ship_174"),
                    .right = take});
  }
  const double end = double(queue->timeSecs);
  auto hurry = look::button(getLang("warship_finish"), [=] { finish(index); });
  return infoRow({.left = warshipIcon(row),
                  .title = coloredName(*row),
                  .under = countdownTo(end),
                  .right = hurry});
}

NodeRef queues() {
  std::vector<NodeRef> parts;
  for (std::int32_t index = 1; index <= commonCfg("zhanjianbuild"); ++index)
    parts.push_back(queueRow(index));
  parts.push_back(look::sectionHead(getLang("warship_kinds")));
  return column({.gap = 8, .padding = {14, 12, 14, 0}, .across = Lie::Fill}, std::move(parts));
}

void build(std::int32_t id) {
  auto& manager = the<BattleShipManager>();
  const auto* row = BattleShipManager::getZhanJianCfg(id);
  const auto places = std::int32_t(commonCfg("zhanjianbuild"));
  for (std::int32_t index = 1; row && index <= places; ++index) {
    const auto* queue = manager.getQueueInfoByIndex(index);
    if (queue && queue->state != 0) continue;
    const auto& [baoShi, tong, tie, you] = row->zaojia;
    return payFor(priceOf(*row),
                  [=, order = ShipFleetWarShipProduceReq{baoShi, tong, tie, you, index}] {
                    the<BattleShipManager>().reqShipFleetWarShipProduceReq(order);
                  });
  }
  the<TipsWordManager>().showKey("warship_no_queue");
}

NodeRef kindCell(const std::int32_t& id) {
  const auto* row = BattleShipManager::getZhanJianCfg(id);
  if (!row) return make<Node>();
  auto head = infoRow({.left = warshipIcon(row),
                       .title = coloredName(*row),
                       .text = effectOf(*row, 0),
                       .right = look::button(getLang("warship_build"), [=] { build(id); })});
  return column({.gap = 6, .across = Lie::Fill}, {head, costStrip(priceOf(*row))});
}

std::vector<std::int32_t> kinds() {
  std::vector<std::int32_t> ids;
  for (const auto& row : config<ZhanjianCfg>()) ids.push_back(row.id);
  return ids;
}

Celebration presented(const ZhanjianCfg& row, const std::string& title, std::int32_t level) {
  return {.quality = row.pinzhi,
          .picture = make<Sprite>(pictureOf(row, 400)),
          .title = getLang(title),
          .name = getLang(row.name),
          .text = effectOf(row, level)};
}
const auto created =
    celebration<BattleShipCreateSuccessMod>([](auto& mod) -> std::optional<Celebration> {
      const auto* row = BattleShipManager::getZhanJianCfg(mod.battleShipId);
      return row ? std::optional(presented(*row, "warship_new", 0)) : std::nullopt;
    });
const auto raised =
    celebration<BattleShipUpgradeSuccessMod>([](auto& mod) -> std::optional<Celebration> {
      const auto& ship = mod.battleShipInfo;
      const auto* row = BattleShipManager::getZhanJianCfg(ship.id);
      return row ? std::optional(presented(*row, "warship_raised", ship.lv)) : std::nullopt;
    });

}  // namespace

// Warships: which sail with a carrier, and the building of new ones.
class BattleShipDetailModule final : public TabUIModule {
 public:
  BattleShipDetailModule() { setTitle(getLang("ship_warships")); }

 private:
  std::vector<Tab> getTabs() override {
    return {
        {"warship_tab_fleet",
         listPage([this] { return fitting(); }, [this](auto& ship) { return warshipCell(ship); },
                  "warship_none", {.gap = 8, .padding = {14, 8}}, [this] { return slots(); })},
        {"warship_tab_build",
         listPage(kinds, kindCell, {},
                  {.heights = ListStyle::Heights::Own, .gap = 14, .padding = {14, 8}}, queues)}};
  }
  int firstTab() const override { return loadData<BattleShipDetailMod>().index; }
  void registerAll() override {
    refreshOn<ShipFleetDepotInfoRsp, ShipFleetWarShipNotify, ShipFleetWarShipQueueRsp,
              ShipFleetWarShipSpeedRsp, ShipFleetWarShipFinishRsp, ShipBuyRsp,
              EventName::BASE_RESOURCE_CHANGE>();
  }
  void doLoad() override {
    const auto wanted = loadData<BattleShipDetailMod>().ship;
    auto& ships = the<ShipManager>();
    _ship = ships.getShipDataByIndex(wanted) ? wanted : ships.getMaxPowerShipIndex();
    the<BattleShipManager>().reqShipFleetDepotInfoReq();
    TabUIModule::doLoad();
  }

  // What is in the chosen slot, and what could be.
  WarShips fitting() {
    auto& manager = the<BattleShipManager>();
    const auto* now = manager.getBattleShipBodyInfo(_ship, _slot);
    auto ships = manager.getBattleShipInfoBySlotType(_slot, _ship, now);
    if (now) ships.insert(ships.begin(), *now);
    return ships;
  }
  NodeRef slots() {
    std::vector<NodeRef> icons;
    for (std::int32_t slot = 1; slot <= slotCount(); ++slot) {
      const auto* ship = the<BattleShipManager>().getBattleShipBodyInfo(_ship, slot);
      auto icon = warshipIcon(ship ? BattleShipManager::getZhanJianCfg(ship->id) : nullptr,
                              ship ? ship->lv : 0);
      icon->setSelected(slot == _slot);
      onTap(*icon, [=, this] {
        _slot = slot;
        refresh();
      });
      icons.push_back(icon);
    }
    auto cards = shipCards(_ship, [this](auto& chosen) {
      _ship = chosen.index;
      refresh();
    });
    return column({.gap = 8, .across = Lie::Fill}, {cards, row({.gap = 12}, std::move(icons))});
  }

  NodeRef warshipCell(const WarShipInfo& ship) {
    const auto* row_ = BattleShipManager::getZhanJianCfg(ship.id);
    if (!row_) return make<Node>();
    const bool isHere = ship.shipIdx == _ship;
    const auto move = [=, this] {
      auto& manager = the<BattleShipManager>();
      if (manager.getIsShipFighting(_ship)) return;
      isHere ? manager.takeOff(_ship, _slot) : manager.mount(ship, _ship, _slot);
    };
    std::vector<NodeRef> buttons;
    if (the<BattleShipManager>().getWarehouseShipCountByShipInfo(ship) > 0) {
      buttons.push_back(look::button(getLang("warship_merge"),
                                     [=] {
                                       the<BattleShipManager>().reqShipFleetWarShipUpgradeReq(
                                           ship, BattleShipManager::Levels::One);
                                     },
                                     {.kind = look::ButtonKind::Green}));
    }
    buttons.push_back(
        look::button(getLang(isHere ? "warship_take_off" : "ship_fit"), move,
                     {.kind = isHere ? look::ButtonKind::Blue : look::ButtonKind::Yellow}));
    return infoRow({.left = warshipIcon(row_, ship.lv),
                    .title = coloredName(*row_),
                    .text = effectOf(*row_, ship.lv),
                    .right = row({.gap = 8}, std::move(buttons))});
  }

  std::int32_t _ship = 0;
  std::int32_t _slot = 1;
};
const ModuleRow<BattleShipDetailModule, BattleShipDetailMod> table{{.number = 209}};

}  // namespace kite
