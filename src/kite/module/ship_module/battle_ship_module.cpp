/*
 * Shows the warships of one carrier and lets the player fit, move and remove them, next to tabs
 * for building, the depot and squadrons. The window keeps two choices, the carrier and the slot;
 * each page reads them when it is drawn, so a tap sets one of them and refreshes. Ships and slots
 * come from the managers each time and are not stored here. Buttons send requests, and the
 * server's messages registered in registerAll bring the new state back to the screen. A carrier in
 * battle can't be changed, which each button checks when it is pressed.
 */
#include "engine/sprite.h"
#include "kite/event/role/role.h"
#include "kite/event/ship/ship.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/ship/battle_ship_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/module/data_window.h"
#include "kite/module/ship_module/battle_ship_tabs.h"
#include "kite/module/ship_module/ship_cards.h"
#include "kite/module/showcase.h"
#include "look/scenery/units.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

constexpr int docksIndex = 2;         // of the tab
// It must stay below BattleShipManager::depot, because warshipRow takes an index from depot
// upwards for a ship that exists.
constexpr std::int32_t unbuilt = -1;  // in place of a carrier

// The highest slot number in the table is the number of slots: kinds for slots 1, 2 and 4 give 4.
// An empty table gives 0, and then no slots are drawn.
std::int32_t slotCount() {
  std::int32_t kinds = 0;
  for (const auto& row : config<ZhanjianCfg>()) kinds = std::max(kinds, row.caowei);
  return kinds;
}

std::vector<std::int32_t> squadrons() {
  std::vector<std::int32_t> ids;
  for (const auto& row : config<JianduiCfg>()) ids.push_back(row.id);
  return ids;
}

// Something to take off, or a warship in the depot for a slot that is empty.
bool changesSlots(std::int32_t index, AllSlots what) {
  const auto& manager = the<BattleShipManager>();
  if (what == AllSlots::TakeOff) return !manager.getShipIndexInfos(index).empty();
  return std::ranges::any_of(manager.getStoreListByType(0), [&](const WarShipInfo& ship) {
    const auto* kind = BattleShipManager::getZhanJianCfg(ship.id);
    return kind && !manager.getBattleShipBodyInfo(index, kind->caowei);
  });
}

NodeRef allSlotsButton(std::int32_t index, AllSlots what) {
  const bool fills = what == AllSlots::Fill;
  auto button = sideButton(
      fills ? "anchor" : "cancel", fills ? "warship_fill" : "warship_clear",
      [=] {
        auto& manager = the<BattleShipManager>();
        // The checks run again at the press, since the fleet may have changed after the button was
        // drawn. The battle comes first, so neither a request nor the tip about the slots follows
        // while the carrier fights.
        if (manager.getIsShipFighting(index)) return;
        if (changesSlots(index, what)) return manager.reqShipFleetQuickTakeOffReq(index, what);
        showTip(fills ? "warship_fill_none" : "warship_clear_none");
      },
      fills ? look::ButtonKind::Green : look::ButtonKind::Blue);
  setGray(*button, !changesSlots(index, what));
  return button;
}

// A squadron's warships are in color if the player has them, and its bonuses are green while they
// work.
NodeRef squadronRow(const JianduiCfg& squadron, const Carrier& ship) {
  const auto index = ship.data.index;
  const bool isKnown = std::ranges::count(ship.row->zuhe, squadron.id) > 0;
  // Two different questions: sailing is judged by the warships aboard this carrier and decides
  // which bonuses work, while possible comes from the manager and decides whether the squadron can
  // be gathered.
  const auto sailing = getCombinateIsActivity(squadron.zucheng, ship.warships);
  const auto possible = the<BattleShipManager>().getCombinateIsActivity1(squadron.zucheng, index);

  std::vector<NodeRef> members;
  for (const auto id : squadron.zucheng) {
    const auto* kind = BattleShipManager::getZhanJianCfg(id);
    // A member that was not found is drawn at level 0 and gray; one that was found shows the level
    // of that very ship.
    const auto own = std::ranges::find(possible.members, id, &WarShipInfo::id);
    auto icon = warshipIcon(kind, own == possible.members.end() ? 0 : own->lv, 96);
    setGray(*icon, own == possible.members.end());
    members.push_back(captioned(icon, kind ? getLang(kind->name) : ""));
  }
  auto gather = look::button(getLang("warship_gather"), [=] {
    auto& manager = the<BattleShipManager>();
    // Each shift names the place where a member is now, by carrier and slot, and the request adds
    // the carrier they are to gather on.
    std::vector<WarShipShift> shifts;
    for (const auto& member : possible.members) shifts.push_back({member.shipIdx, member.index});
    if (!manager.getIsShipFighting(index)) manager.reqShipFleetUseFormulaReq(index, shifts);
  });
  // Gathering takes both a carrier that knows the squadron and the members for it; one alone
  // leaves the button gray.
  gather->setGray(!isKnown || !possible.active);
  members.insert(members.end(), {space(), gather});

  std::vector<NodeRef> lines{look::sectionHead(getLang(squadron.name)),
                             row({.gap = 12}, std::move(members))};
  for (const auto& bonus : squadron.skill) {
    // Each bonus is tested by itself, in a list of one: if anything comes back, the warships
    // aboard have earned it. With the whole list at once it would be harder to tell which line to
    // color.
    const bool works = isKnown && !parseCombinateProp({bonus}, sailing).empty();
    const auto text =
        getLang("warship_bonus", bonus.level, propertyText({{bonus.id, bonus.value}}));
    lines.push_back(make<Label>(text, look::bodyText(18, works ? COLOR_2 : COLOR_7)));
  }
  if (!isKnown)
    lines.push_back(make<Label>(getLang("warship_foreign"), look::bodyText(18, COLOR_6)));
  return look::panel({.gap = 10, .padding = 16, .across = Align::Fill}, std::move(lines));
}

}  // namespace

// Warships: which sail with a carrier, alone and as squadrons; the docks, and the depot.
class BattleShipDetailModule final : public TabUIModule {
 public:
  BattleShipDetailModule() { setTitle(getLang("ship_warships")); }

 private:
  std::vector<Tab> getTabs() override {
    // The carrier is looked up for each cell, so the cells follow a new choice in the cards.
    // Without the squadron or the carrier the cell is an empty node.
    const auto squadronCell = [this](std::int32_t id) {
      const auto* squadron = config<JianduiCfg>().find(id);
      const auto ship = the<ShipManager>().carrier(_ship);
      return squadron && ship ? squadronRow(*squadron, *ship) : make<Node>();
    };
    // The pages hold functions that capture this, so they read the chosen carrier and slot at each
    // drawing instead of the values from the time the tabs were made.
    return {{"warship_tab_fleet", listPage([this] { return fitting(); },
                                           [this](auto& ship) { return warshipCell(ship); }, {},
                                           {.gap = 8, .padding = 14}, [this] { return escort(); })},
            docksTab(),
            depotTab(),
            {"warship_tab_squadrons",
             listPage(squadrons, squadronCell, {},
                      {.heights = ListStyle::Heights::Own, .gap = 12, .padding = {14, 4}},
                      [this] { return cards(); })}};
  }
  int firstTab() const override { return loadData<BattleShipDetailMod>().index; }
  void registerAll() override {
    // Anything that alters ships, slots, building places or resources has to be listed here, or
    // the pages go on showing the old state until the next tap.
    refreshOn<ShipFleetDepotInfoRsp, ShipFleetWarShipNotify, ShipFleetWarShipQueueRsp,
              ShipFleetWarShipSpeedRsp, ShipFleetWarShipFinishRsp, ShipFleetOwnIdRsp, ShipBuyRsp,
              ShipInfoNotify, EventName::BASE_RESOURCE_CHANGE>();
  }
  void doLoad() override {
    // The carrier is settled before the base class loads, because the pages it makes depend on it.
    // If the requested carrier doesn't exist, the strongest one is chosen.
    if (!the<BattleShipManager>().isOpen()) return close();
    const auto wanted = loadData<BattleShipDetailMod>().ship;
    auto& ships = the<ShipManager>();
    _ship = ships.getShipDataByIndex(wanted) ? wanted : ships.getMaxPowerShipIndex();
    TabUIModule::doLoad();
  }

  // Used on two tabs; both set the same _ship, so the choice carries over from one to the other.
  NodeRef cards() {
    return shipCards(_ship, [this](auto& chosen) {
      _ship = chosen.index;
      refresh();
    });
  }
  // The chosen carrier above its slots, and what their ships give together.
  NodeRef escort() {
    const auto ship = the<ShipManager>().carrier(_ship);
    // Without a carrier there are no slots to draw, and the cards stand alone.
    if (!ship) return cards();
    std::vector<NodeRef> slots;
    for (std::int32_t slot = 1; slot <= slotCount(); ++slot) slots.push_back(slotIcon(slot));
    const int quality = ship->row->color;
    const Size size = heroSize(350);
    auto stage = showcase(
        quality, size,
        column({.padding = 10, .along = Align::Start},
               {make<Sprite>(
                   look::shipPicture(look::UnitKind::Carrier, quality, size.height * 0.92f))}),
        {column({.padding = 10, .along = Align::End}, {row({.gap = 24}, std::move(slots))}),
         row({.padding = 14, .across = Align::Start},
             {allSlotsButton(_ship, AllSlots::Fill), space(),
              allSlotsButton(_ship, AllSlots::TakeOff)})});
    // The sum takes the carrier's zuhe along with its warships, so bonuses of squadrons that it
    // knows can count. If nothing comes of it, a text of guidance takes the place of the numbers.
    const auto total = propertyText(listed(getTotalPropArr(ship->warships, ship->row->zuhe)));
    return column(
        {.across = Align::Fill},
        {cards(), stage,
         row({.padding = {0, 8, 0, 0}},
             {note(total.empty() ? getLang("warship_escort_text") : colored(total, COLOR_2))})});
  }
  // An empty slot gets the icon without a kind and can be chosen as well, which is how a first
  // ship gets into it. The choice decides what the list below offers.
  NodeRef slotIcon(std::int32_t slot) {
    const auto* ship = the<BattleShipManager>().getBattleShipBodyInfo(_ship, slot);
    auto icon = warshipIcon(ship ? BattleShipManager::getZhanJianCfg(ship->id) : nullptr,
                            ship ? ship->lv : 0, 96);
    icon->setSelected(slot == _slot);
    return captioned(icon, getLang("warship_slot_" + std::to_string(slot)), [=, this] {
      _slot = slot;
      refresh();
    });
  }

  // What is in the chosen slot, what could be, and then the kinds that would have to be built.
  WarShips fitting() {
    auto& manager = the<BattleShipManager>();
    const auto* now = manager.getBattleShipBodyInfo(_ship, _slot);
    auto ships = manager.getBattleShipInfoBySlotType(_slot, _ship, now);
    // The ship in the slot goes to the front, so it can be taken off without a search.
    if (now) ships.insert(ships.begin(), *now);
    for (const auto* kind : BattleShipManager::getCaiWeiCfg(_slot)) {
      // A kind gets a placeholder only if no ship of it is in the list yet. With kind 5 in the
      // slot, a kind 6 to fit and kinds 5, 6 and 7 for the slot, the list is 5, 6 and then 7 as
      // unbuilt.
      if (std::ranges::count(ships, kind->id, &WarShipInfo::id) == 0)
        ships.push_back({.shipIdx = unbuilt, .id = kind->id});
    }
    return ships;
  }
  NodeRef warshipCell(const WarShipInfo& ship) {
    // Placeholders are sorted out first: they have no ship that could be moved, so they get a
    // button of another sort and are drawn fainter.
    if (ship.shipIdx == unbuilt) {
      const auto toDocks = [this] { tabs().setSelectedIndex(docksIndex); };
      auto row = warshipRow(ship, look::button(getLang("warship_tab_build"), toDocks,
                                               {.kind = look::ButtonKind::Blue}));
      row->setOpacity(170);
      return row;
    }
    const bool isHere = ship.shipIdx == _ship;
    const auto move = [=, this] {
      auto& manager = the<BattleShipManager>();
      // A move can take the ship from another carrier, so neither that one nor the chosen one may
      // be in battle.
      if (manager.getIsShipFighting(_ship) || manager.getIsShipFighting(ship.shipIdx)) return;
      // The cell has its own copy of the ship, but the carrier and the slot are read from the
      // window at the press.
      isHere ? manager.takeOff(_ship, _slot) : manager.mount(ship, _ship, _slot);
    };
    // The label follows from where the ship is: on this carrier it is taken off, from the depot it
    // is fitted, and from another carrier it is moved.
    const char* label = isHere                                     ? "warship_take_off"
                        : ship.shipIdx == BattleShipManager::depot ? "ship_fit"
                                                                   : "warship_move";
    return warshipRow(
        ship, look::button(getLang(label), move,
                           {.kind = isHere ? look::ButtonKind::Blue : look::ButtonKind::Yellow}));
  }

  std::int32_t _ship = 0;
  // Slots count from 1, as in escort, so the first one is chosen at the start.
  std::int32_t _slot = 1;
};
const ModuleRow<BattleShipDetailModule, BattleShipDetailMod> table{{.number = 209}};

}  // namespace kite
