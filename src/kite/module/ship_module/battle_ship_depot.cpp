/*
 * Shows the warships in the depot, with buttons to merge them, and a window that takes them apart
 * by quality. The list, its head and the window read the depot afresh through inDepot, so they
 * agree after a refresh. In the window the ticked qualities are the one state that is kept: each
 * tick changes them and rebuilds the content from them. Taking apart goes through a question that
 * is tied to the number of ships it was asked about. warshipRow also serves the fleet tab, which
 * passes its own button.
 */
#include "kite/event/ship/ship.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/ship/battle_ship_manager.h"
#include "kite/module/data_window.h"
#include "kite/module/dialog_module.h"
#include "kite/module/ship_module/battle_ship_tabs.h"
#include "kite/module/ship_module/ship_cards.h"
#include "look/widgets/check_box.h"
#include "look/widgets/panel.h"

// The warships that wait for a carrier: they are merged, or taken apart.
namespace kite {
namespace {

using namespace engine;
using Levels = BattleShipManager::Levels;
using Numbers = std::vector<std::int32_t>;

WarShips inDepot() { return the<BattleShipManager>().getStoreListByType(0); }

NodeRef mergeButton(const WarShipInfo& ship, Levels levels) {
  const auto merge = [=] {
    auto& manager = the<BattleShipManager>();
    // Whether the ship is in battle is checked at the press, because that may have changed since
    // the row was drawn.
    if (!manager.getIsShipFighting(ship.shipIdx))
      manager.reqShipFleetWarShipUpgradeReq(ship, levels);
  };
  return look::button(getLang(levels == Levels::One ? "warship_merge" : "warship_merge_all"), merge,
                      {.kind = look::ButtonKind::Blue});
}

// After the first merger the depot has a match for a second one.
NodeRef depotRow(const WarShipInfo& ship) {
  const auto& manager = the<BattleShipManager>();
  auto raised = ship;
  ++raised.lv;
  // For a ship of level 2 this needs another like it and also one of level 3. The button for a
  // single merger asks for the first of these alone, and warshipRow adds it by itself.
  const bool goesOn = manager.getWarehouseShipCountByShipInfo(ship) > 0 &&
                      manager.getWarehouseShipCountByShipInfo(raised) > 0;
  return warshipRow(ship, goesOn ? mergeButton(ship, Levels::All) : nullptr);
}

NodeRef depotHead() {
  auto apart = look::button(getLang("warship_apart"), [] { open(BattleShipDecomposeMod{}); },
                            {.kind = look::ButtonKind::Red});
  // With an empty depot there is nothing to take apart, and the button is gray.
  apart->setGray(inDepot().empty());
  return row({.gap = 12, .padding = {20, 14, 14, 6}, .width = 640},
             {grow(make<Label>(getLang("warship_depot_text"), look::quietText())), apart});
}

// Everything in the depot of the qualities that the player ticks.
class BattleShipDecomposeModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("warship_apart"));
    return _body;
  }
  void registerAll() override {
    refreshOn<ShipFleetWarShipNotify>();
    on<ShipFleetWarShipDecomposeRsp>(ifAskedHere([this] { close(); }));
  }
  void doRefresh() override {
    // The map leaves one entry for each quality and sorts them from low to high. If several kinds
    // share a quality, the last one found lends its icon to the choice.
    std::map<std::int32_t, const ZhanjianCfg*> qualities;
    for (const auto& ship : inDepot())
      if (const auto* kind = BattleShipManager::getZhanJianCfg(ship.id))
        qualities[kind->pinzhi] = kind;
    std::vector<NodeRef> choices;
    for (const auto& [quality, kind] : qualities) choices.push_back(choice(*kind));

    Properties left;
    // The same id can come up more than once in the yield, so the counts are added: 5 and 7 of one
    // id show as 12.
    for (const auto& [id, count] :
         the<BattleShipManager>().getDecomposeData(_qualities, allTypes()))
      left[id] += count;
    auto button =
        wideButton("warship_apart", [this] { askFor(_qualities); }, look::ButtonKind::Red);
    // Gray while nothing is ticked, and also when the depot has run out of ships of the ticked
    // qualities.
    button->setGray(countOf(_qualities) == 0);
    // The content is thrown away and made again, while _body itself stays, since initUI has handed
    // it out as the window's root.
    _body->removeChildren();
    _body->add(note(getLang("warship_apart_text")));
    _body->add(row({.gap = 28}, std::move(choices)));
    _body->add(look::sectionHead(getLang("ship_left")));
    _body->add(row({.height = look::measure::itemInRow},
                   {left.empty() ? note(getLang("warship_apart_none")) : rewards(listed(left))}));
    _body->add(row({button}));
  }

  NodeRef choice(const ZhanjianCfg& kind) {
    const auto quality = kind.pinzhi;
    auto icon = warshipIcon(&kind);
    icon->setCount(std::to_string(countOf({quality})));
    auto box = look::checkBox("", std::ranges::count(_qualities, quality) > 0, [=, this](bool on) {
      // The quality is removed before it is added, so it can't be in the list twice. With 1
      // ticked, ticking 3 gives {1, 3}. The refresh then draws new boxes that take their state
      // from this list.
      std::erase(_qualities, quality);
      if (on) _qualities.push_back(quality);
      refresh();
    });
    box->setName("quality" + std::to_string(quality));
    return column({.gap = 6}, {icon, box});
  }

  static Numbers allTypes() { return {1, 2, 3, 4, 5, 6}; }
  // Ships without a config have no known quality and are not counted.
  static std::int64_t countOf(const Numbers& qualities) {
    return std::ranges::count_if(inDepot(), [&](auto& ship) {
      const auto* kind = BattleShipManager::getZhanJianCfg(ship.id);
      return kind && std::ranges::count(qualities, kind->pinzhi) > 0;
    });
  }
  // The count is taken once, for the question, and still compares it with the depot as it is
  // later. A question about 5 ships no longer holds when only 4 are left, so the player doesn't
  // agree to a number that has changed. The functions hold their own copy of the qualities, so
  // later ticks don't alter what was asked.
  static void askFor(const Numbers& qualities) {
    const auto count = countOf(qualities);
    ask({.name = "BattleShipDecomposeModule:askFor",
         .text = getLang("warship_apart_ask", count),
         .still = [=] { return countOf(qualities) == count; },
         .yes =
             [=] {
               the<BattleShipManager>().reqShipFleetWarShipDecomposeReq(0, qualities, allTypes());
             }});
  }

  const BoxRef _body = column({.gap = 14, .padding = 20, .across = Align::Fill}, {});
  Numbers _qualities;
};
const ModuleRow<BattleShipDecomposeModule, BattleShipDecomposeMod> decomposing;

}  // namespace

// A ship without a config gives an empty node. The caller's button may be null, as depotRow passes
// it, and then stands for no button.
NodeRef warshipRow(const WarShipInfo& ship, NodeRef button) {
  const auto* kind = BattleShipManager::getZhanJianCfg(ship.id);
  if (!kind) return make<Node>();
  // The fleet tab passes kinds that are not built yet, with a carrier index below depot. They have
  // no ship to show, so a tap on them does nothing.
  const bool isBuilt = ship.shipIdx >= BattleShipManager::depot;
  // A single merger needs a like ship in the depot, wherever this one is. The button can therefore
  // appear on a ship that sails with a carrier too.
  const bool hasLike = the<BattleShipManager>().getWarehouseShipCountByShipInfo(ship) > 0;
  return infoRow({.left = warshipIcon(kind, ship.lv),
                  .title = warshipName(*kind),
                  .text = warshipEffect(*kind, ship.lv),
                  .right = row({.gap = 8}, {hasLike ? mergeButton(ship, Levels::One) : nullptr,
                                            std::move(button)}),
                  .tapped = isBuilt ? [ship] { showWarship(ship); } : std::function<void()>()});
}

Tab depotTab() {
  // The page gets the functions and not their results, so it can ask for the ships again.
  return {"warship_tab_depot", listPage(inDepot, depotRow, "warship_depot_empty",
                                        {.gap = 8, .padding = {14, 8}}, depotHead)};
}

}  // namespace kite
