/*
 * Runs the building of warships: the places where they are built on top, the kinds that can be
 * built below, and a log of finished ones. A place is free, building or ready, and its row offers
 * what fits that state. Building pays first and then sends an order for the first free place;
 * finishing early asks, pays and sends in that order. The changes show once the server's answers
 * refresh the window around this tab. Two celebrations, for a new warship and for a raised one,
 * share one layout.
 */
#include "engine/sprite.h"
#include "kite/event/ship/ship.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/ship/battle_ship_manager.h"
#include "kite/module/celebration.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "kite/module/ship_module/battle_ship_tabs.h"
#include "kite/module/ship_module/ship_cards.h"
#include "kite/module/step_window.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/timer.h"
#include "kite/rule/common.h"
#include "kite/rule/role/role.h"
#include "look/widgets/panel.h"

// The construction of warships.
namespace kite {
namespace {

using namespace engine;

Needs priceOf(const ZhanjianCfg& row) {
  using namespace GameDef;
  // The binding follows the order in which zaojia stores its amounts: gem, copper, iron,
  // petroleum. The needs below are listed in another order, so each amount must stay with its own
  // item.
  const auto& [baoShi, tong, tie, you] = row.zaojia;
  return needsOf(
      {{ITEM_IRON, tie}, {ITEM_PETROLEUM, you}, {ITEM_COPPER, tong}, {ITEM_GEM, baoShi}});
}

void finish(std::int32_t index) {
  // Seconds until the ship is done, worked out anew at each call. With the end at 1000 and the
  // server's clock at 940 it gives 60; a place that isn't building gives 0.
  const auto left = [=] {
    const auto* queue = the<BattleShipManager>().getQueueInfoByIndex(index);
    return queue && queue->state == 1 ? double(queue->timeSecs) - getServerTime() : 0;
  };
  // The price is a function too, so the question and the payment each use the time left at that
  // moment. The player pays for what is left at the confirmation, not for what was left when the
  // question opened.
  const auto price = [=] { return finishPrice(TimerKind::WarShip, left()); };
  ask({.name = "BattleShipDetailModule:finish",
       .text = [=] { return getLang("warship_finish_ask", price()); },
       .still = [=] { return left() > 0; },
       .yes =
           [=] {
             payFor(needsOf({{GameDef::ITEM_GOLD, price()}}),
                    [=] { the<BattleShipManager>().reqShipFleetWarShipSpeedReq(index); });
           }});
}

// A place where warships are built: what it builds, or what is ready.
NodeRef queueRow(std::int32_t index) {
  const auto* queue = the<BattleShipManager>().getQueueInfoByIndex(index);
  // A place without data and a place in state 0 are both shown as free, as is one whose warship
  // has no config.
  const auto* row =
      queue && queue->state != 0 ? BattleShipManager::getZhanJianCfg(queue->warShipCfgId) : nullptr;
  if (!row)
    return infoRow({.left = warshipIcon(nullptr),
                    .title = getLang("warship_dock_free"),
                    .text = getLang("warship_dock_free_text")});
  // In state 2 the ship is ready and waits to be collected, so this comes before the countdown,
  // which would have nothing left to count.
  if (queue->state == 2) {
    auto take = look::button(getLang("common_10001"),
                             [=] { the<BattleShipManager>().reqShipFleetWarShipFinishReq(index); },
                             {.kind = look::ButtonKind::Green});
    return infoRow({.left = warshipIcon(row),
                    .title = warshipName(*row),
                    .text = getLang("ship_174"),
                    .right = take});
  }
  const double end = double(queue->timeSecs);
  auto hurry = look::button(getLang("warship_finish"), [=] { finish(index); });
  return infoRow({.left = warshipIcon(row),
                  .title = warshipName(*row),
                  .under = countdownTo(end),
                  .right = hurry});
}

NodeRef queues() {
  std::vector<NodeRef> parts;
  // Places count from 1, and build looks through the same range. An index from 0 would not match
  // the one that the requests carry.
  for (std::int32_t index = 1; index <= commonCfg("zhanjianbuild"); ++index)
    parts.push_back(queueRow(index));
  auto log = look::button(getLang("warship_log"), [] { open(BattleShipLogMod{}); },
                          {.kind = look::ButtonKind::Blue, .height = 44});
  parts.push_back(row({.gap = 10}, {grow(look::sectionHead(getLang("warship_kinds"))), log}));
  return column({.gap = 8, .padding = {14, 12, 14, 0}, .across = Align::Fill}, std::move(parts));
}

void build(std::int32_t id) {
  auto& manager = the<BattleShipManager>();
  const auto* row = BattleShipManager::getZhanJianCfg(id);
  const auto places = std::int32_t(commonCfg("zhanjianbuild"));
  // Takes the first free place: if place 1 is busy and place 2 is not, the order goes to 2. A
  // place without data counts as free here, as it does in queueRow. The tip after the loop is for
  // the case that each place is busy.
  for (std::int32_t index = 1; row && index <= places; ++index) {
    const auto* queue = manager.getQueueInfoByIndex(index);
    if (queue && queue->state != 0) continue;
    const auto& [baoShi, tong, tie, you] = row->zaojia;
    // The return ends the search, so one press orders one ship. The order is put together now and
    // held by value, and it is sent from the function that payFor gets.
    return payFor(priceOf(*row),
                  [=, order = ShipFleetWarShipProduceReq{baoShi, tong, tie, you, index}] {
                    the<BattleShipManager>().reqShipFleetWarShipProduceReq(order);
                  });
  }
  showTip("warship_no_queue");
}

// The cell shows the effect at level 0, the level that a new warship is celebrated with. The
// button copies the id, so it doesn't depend on the list that the reference points into.
NodeRef kindCell(const std::int32_t& id) {
  const auto* row = BattleShipManager::getZhanJianCfg(id);
  if (!row) return make<Node>();
  auto icon = warshipIcon(row);
  // Marks the kinds that the player has, according to the ids that docksTab requests when the tab
  // is chosen.
  if (the<BattleShipManager>().isHaveBattleShipById(id)) icon->setCount(getLang("warship_built"));
  Nodes prices;
  for (const auto& need : priceOf(*row)) prices.push_back(priceTag({need.id, need.count}, 17));
  return infoRow({.left = icon,
                  .title = warshipName(*row),
                  .text = warshipEffect(*row, 0),
                  .under = engine::row({.gap = 10, .along = Align::Start}, std::move(prices)),
                  .right = look::button(getLang("warship_build"), [=] { build(id); })});
}

std::vector<std::int32_t> kinds() {
  std::vector<std::int32_t> ids;
  for (const auto& row : config<ZhanjianCfg>()) ids.push_back(row.id);
  // Sorted by quality from low to high; kinds of the same quality keep the order of the table. The
  // lookup needs no check, because the ids have just been read from that table.
  std::ranges::stable_sort(ids, {},
                           [](auto id) { return BattleShipManager::getZhanJianCfg(id)->pinzhi; });
  return ids;
}

// The level is a parameter because a new ship is shown at 0 and a raised one at the level it has
// reached.
Celebration launched(const ZhanjianCfg& row, const std::string& title, std::int32_t level) {
  return {.quality = row.pinzhi,
          .picture = make<Sprite>(warshipPicture(row, 400)),
          .title = getLang(title),
          .name = getLang(row.name),
          .text = warshipEffect(row, level)};
}
// A warship without a config gives no celebration, here and for a raised one below.
const auto created =
    celebration<BattleShipCreateSuccessMod>([](auto& mod) -> std::optional<Celebration> {
      const auto* row = BattleShipManager::getZhanJianCfg(mod.battleShipId);
      return row ? std::optional(launched(*row, "warship_new", 0)) : std::nullopt;
    });
const auto raised =
    celebration<BattleShipUpgradeSuccessMod>([](auto& mod) -> std::optional<Celebration> {
      const auto& ship = mod.battleShipInfo;
      const auto* row = BattleShipManager::getZhanJianCfg(ship.id);
      return row ? std::optional(launched(*row, "warship_raised", ship.lv)) : std::nullopt;
    });

constexpr std::int32_t ownShips = 0;  // category of the log

// What the docks have finished lately.
NodeRef logSheet(const BattleShipLogMod&) {
  constexpr std::size_t mostRows = 8;
  Nodes rows;
  for (const auto& entry : the<BattleShipManager>().getBattleShipLogList(ownShips)) {
    const auto* row = BattleShipManager::getZhanJianCfg(entry.warShipCfgId);
    // Entries without a config don't use up one of the 8 rows. Of 10 entries with one unknown, the
    // first 8 known ones are shown, in the order of the list.
    if (!row || rows.size() == mostRows) continue;
    rows.push_back(infoRow({.left = warshipIcon(row),
                            .title = warshipName(*row),
                            .text = formatDateTime(double(entry.secs))}));
  }
  if (rows.empty()) rows.push_back(note(getLang("warship_log_empty")));
  return sheet(std::move(rows));
}
// The request goes out at each opening, before the content is first made. Until the answer arrives
// the sheet shows what the manager already holds, or the note for an empty log; the answer then
// makes it anew.
const auto logWindow = sheetWindow<BattleShipLogMod>(
    {.title = "warship_log",
     .content = logSheet,
     .refreshOn = messages<ShipFleetPrdLogRsp>(),
     .opened = [](auto&) { the<BattleShipManager>().reqShipFleetPrdLogReq(ownShips); }});

}  // namespace

// Choosing the tab asks for the ids of the warships that the player has; the answer is among the
// messages that refresh the warship window. The rows have their own heights, since prices and
// countdowns make them differ.
Tab docksTab() {
  return {
      .label = "warship_tab_build",
      .page = listPage(kinds, kindCell, {},
                       {.heights = ListStyle::Heights::Own, .gap = 14, .padding = {14, 8}}, queues),
      .chosen = [] { the<BattleShipManager>().reqShipFleetOwnIdReq(); }};
}

}  // namespace kite
