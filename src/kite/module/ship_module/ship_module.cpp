/*
 * Runs the window of the player's carriers: a line of cards, a stage with the chosen carrier, and
 * four tabs below. The shared state is _index, the chosen carrier, and _slot, the equipment slot
 * that the next piece goes into. choose sets both together, and the pages look the carrier up by
 * _index whenever they are built, so no pointer to it is kept. Buttons send requests or open other
 * windows; the messages in registerAll bring the results back through a refresh. doRefresh settles
 * the choice first and rebuilds cards, stage and tab after that.
 */
#include "engine/sprite.h"
#include "kite/event/role/role.h"
#include "kite/event/ship/ship.h"
#include "kite/game/answers.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/main_icon.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/ship/battle_ship_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/data_window.h"
#include "kite/module/node_page.h"
#include "kite/module/ship_module/ship_cards.h"
#include "kite/module/ship_module/ship_pages.h"
#include "kite/module/showcase.h"
#include "kite/module/tab_ui_module.h"
#include "kite/rule/bag/item.h"
#include "look/scenery/units.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

// Tabs count from 1, in the order of the list in getTabs. Moving a tab there means changing these
// numbers too.
constexpr int equipmentTab = 2, qualityTab = 3;

bool isQualityOpen() { return the<RoleManager>().getLevel() >= GameDef::SHIP_QUALITY_LIMIT; }

// Every kind of equipment; what lies in the bag comes first.
std::vector<ItemCount> pieces() {
  std::vector<ItemCount> all;
  for (const auto& piece : config<HangMuSkillCfg>())
    all.push_back({piece.id, the<BagManager>().getBaseItemAmount(piece.id)});
  // The partition is stable, so both groups keep the order of the table: amounts 0, 2, 0, 1 become
  // 2, 1, 0, 0.
  std::ranges::stable_partition(all, [](auto& piece) { return piece.count > 0; });
  return all;
}

NodeRef warshipsOf(const Carrier& ship) {
  auto icon = look::item(3, "battleship", std::to_string(ship.warships.size()), 58);
  return captioned(icon, getLang("ship_escort"),
                   [index = ship.data.index] { open(BattleShipDetailMod{.ship = index}); });
}

// A transfer needs two carriers at leisure, so those that are away do not count here. One that is
// fighting ends the call before the tip is reached.
void transfer(std::int32_t index) {
  if (the<BattleShipManager>().getIsShipFighting(index)) return;
  if (the<ShipManager>().getLeisureShipDatas().size() < 2) return showTip("ship_transfer_alone");
  open(ShipTransferMod{index});
}

// Unlike transfer, this counts carriers that are away as well. With just one left the tip appears,
// so the window cannot be used to give up the last carrier.
void dismantle(std::int32_t index) {
  if (the<BattleShipManager>().getIsShipFighting(index)) return;
  if (the<ShipManager>().getShipDatas().size() < 2) return showTip("error_21902");
  open(ShipDismantleMod{index});
}

NodeRef stageOf(const Carrier& ship) {
  const auto index = ship.data.index;
  const int quality = ship.row->color;
  // Status 0 leaves the label out altogether.
  auto state = ship.data.status == 0 ? nullptr
                                     : make<Label>(getLang("ship_away"),
                                                   look::outlinedText(18, look::palette::amber));
  auto swap = sideButton("cycle", "ship_transfer", [=] { transfer(index); });
  auto scrap =
      sideButton("demolish", "ship_dismantle", [=] { dismantle(index); }, look::ButtonKind::Red);
  // The same limits stand in transfer and dismantle, which explain them with a tip. Change them in
  // both places, or the look of a button will not match what it does.
  setGray(*swap, the<ShipManager>().getLeisureShipDatas().size() < 2);
  setGray(*scrap, the<ShipManager>().getShipDatas().size() < 2);
  auto tools = column(
      {.gap = 2},
      {sideButton("quill-ink", "ship_4", [=] { open(ShipNameChangeMod{index}); }), swap, scrap});
  auto corners =
      row({.gap = 12, .padding = {12, 6}, .across = Align::Start},
          {column({.gap = 8}, {shipSkillButton(ship), warshipsOf(ship)}), space(), state, tools});
  const Size stage = heroSize(262);
  // The width follows the height of the stage up to a limit: a height of 300 gives 402, while 400
  // would give 536 and is held to 480.
  auto picture = make<Sprite>(
      look::shipPicture(look::UnitKind::Carrier, quality, std::min(stage.height * 1.34f, 480.f)));
  auto name = column({.padding = {12, 6}, .along = Align::End, .across = Align::Fill},
                     {nameAndPower(look::honour(shipName(ship), quality), shipStrength(ship))});
  return showcase(
      quality, stage,
      column({.padding = {0, stage.height / 4 - 67, 0, 0}, .along = Align::Start}, {picture}),
      {corners, name});
}

}  // namespace

// The player's carriers: a card for each, and what can be done with the chosen one.
class ShipModule final : public TabUIModule {
 public:
  ShipModule() { setTitle(getLang("ship_title")); }

 private:
  std::vector<Tab> getTabs() override {
    // Wraps a function that draws a carrier into a page. The carrier is looked up when the page is
    // drawn, not when the tabs are made, so the page follows the choice. Without a carrier the
    // page is null.
    const auto page = [this](auto make) {
      return nodePage([=, this]() -> NodeRef {
        const auto ship = the<ShipManager>().carrier(_index);
        return ship ? make(*ship) : nullptr;
      });
    };
    // Returning false keeps the tab shut, and the tip names the level it needs.
    const auto gate = [] {
      if (!isQualityOpen()) showTip("army_49", GameDef::SHIP_QUALITY_LIMIT);
      return isQualityOpen();
    };
    const auto upgradePage = [this] {
      // The step is worked out from the present carrier each time it is asked for, so after an
      // upgrade it shows the next level. An empty result stands for a carrier that is gone.
      const auto next = [this]() -> std::optional<Step> {
        const auto ship = the<ShipManager>().carrier(_index);
        return ship ? std::optional(shipUpgrade(*ship)) : std::nullopt;
      };
      return std::make_unique<StepPage>(next, "ship_upgrade",
                                        [this] { the<ShipManager>().reqUpgradeShip(_index); });
    };
    return {{"ship_tab_upgrade", upgradePage},
            {"ship_tab_equip", listPage(
                                   pieces, [this](auto& piece) { return pieceCell(piece); }, {},
                                   {.gap = 8, .padding = {14, 4}}, [this] { return slots(); })},
            {.label = "ship_tab_quality", .page = page(shipQualityPage), .gate = gate},
            {"ship_tab_refit", page(shipRefitPage)}};
  }
  int firstTab() const override {
    const auto& mod = loadData<ShipMod>();
    // An item that is a known piece of equipment leads to its tab, whatever param1 says. Otherwise
    // param1 is the tab: 3 opens the quality tab, or the first one while the player's level is too
    // low.
    const int wanted = config<HangMuSkillCfg>().find(mod.itemId) ? equipmentTab : mod.param1;
    return wanted == qualityTab && !isQualityOpen() ? 1 : wanted;
  }
  void registerAll() override {
    refreshOn<ShipInfoRsp, ShipDataNotify, ShipInfoNotify, ShipBuyRsp, ShipUpgradeRsp,
              ShipDismantleRsp, ShipRenameRsp, ShipQualityRecoverRsp, ShipGaiZaoRsp,
              ShipChangeGenerationRsp, ShipFleetWarShipNotify, BagChangeNotify,
              EventName::BASE_RESOURCE_CHANGE>();
    // Apart from the refresh, the answer to a reroll leads on to the result window, where the
    // offer is decided.
    on<ShipQualityChangeRsp>(
        &View::refresh, ifAskedHere([](auto& offer) { open(ShipQualityResultMod{offer.index}); }));
    // Kept out of the list above because the slot must move on before the refresh draws it. After
    // the second of 4 pieces, choose sets slot 3; without it the next piece would go into the slot
    // just filled.
    on<ShipAddWeaponRsp>([this] {
      if (const auto* ship = the<ShipManager>().getShipDataByIndex(_index)) choose(*ship);
      refresh();
    });
  }

  NodeRef initUI() override {
    return column({.across = Align::Fill}, {_cards, _stage, grow(TabUIModule::initUI())});
  }
  void doLoad() override {
    const auto ships = the<ShipManager>().getShipDatasInOrder(ShipManager::Order::Power);
    // The wanted index is a position in the order of power, counted from 1, and not the ShipData
    // index that _index holds. 2 becomes 1, the second strongest. 0 wraps round to a huge number,
    // fails the range check below and so gives the strongest.
    const auto wanted = std::size_t(loadData<ShipMod>().index) - 1;
    if (ships.empty()) {  // nothing to show but what is on sale
      open(ShipBuildMod{});
      return close();
    }
    // The choice must be made before the base class loads, as the pages depend on _index.
    choose(ships[wanted < ships.size() ? wanted : 0]);
    TabUIModule::doLoad();
  }
  void doRefresh() override {
    auto& ships = the<ShipManager>();
    if (!ships.getShipDataByIndex(_index) && ships.hasShip())  // it was dismantled
      choose(ships.getShipDatasInOrder(ShipManager::Order::Power).front());
    // Without any carrier left the window closes, before anything is taken down or drawn.
    const auto ship = ships.carrier(_index);
    if (!ship) return close();
    _cards->removeChildren();
    _cards->add(shipCards(_index, [this](auto& chosen) {
      choose(chosen);
      refresh();
    }));
    _stage->removeChildren();
    _stage->add(stageOf(*ship));
    // Comes last, so that the tab is refreshed with the choice settled above.
    TabUIModule::doRefresh();
  }

  // New equipment goes into the first free slot unless the player chooses another.
  void choose(const ShipData& ship) {
    _index = ship.index;
    const auto* row = config<HangMuCfg>().find(ship.id);
    // Slots count from 1. With 2 pieces and 4 slots this is 3; with all 4 filled it stays at 4, so
    // the next piece takes the place of the last one. Without a table row it is 1.
    _slot = std::min(int(ship.weaponList.size()) + 1, row ? row->jinengshangxian : 1);
  }
  NodeRef slots() {
    const auto ship = the<ShipManager>().carrier(_index);
    if (!ship) return nullptr;
    const auto& pieces = ship->data.weaponList;
    std::vector<NodeRef> icons;
    for (int slot = 1; slot <= ship->row->jinengshangxian; ++slot) {
      // Slots count from 1 and pieces from 0, hence the step back by one when a piece is read.
      const bool isFree = std::size_t(slot) > pieces.size();
      Ref<look::ItemFrame> icon =
          isFree ? look::freePlace() : itemIcon({pieces[std::size_t(slot) - 1], 0});
      icon->setSelected(slot == _slot);
      // With 2 pieces, a tap on slot 4 chooses slot 3.
      onTap(*icon, [this, chosen = std::min(slot, int(pieces.size()) + 1)] {
        _slot = chosen;  // slots are filled without gaps
        refresh();
      });
      icons.push_back(icon);
    }
    const auto active = propertyText(equipmentBonuses(*ship));
    return column({.gap = 4, .padding = {14, 12, 14, 4}, .across = Align::Fill},
                  {row({.gap = 12}, std::move(icons)),
                   active.empty() ? nullptr : note(colored(active, COLOR_2)),
                   note(getLang("ship_equip_text")), look::sectionHead(getLang("ship_pieces"))});
  }
  NodeRef pieceCell(const ItemCount& piece) {
    const auto* kind = config<HangMuSkillCfg>().find(piece.id);
    if (!kind) return make<Node>();
    auto info = itemRow(piece);
    info.text = propertyText(kind->shuxing);
    auto compose =
        look::button(getLang("ship_compose"), [id = piece.id] { open(ShipEquipComposeMod{id}); },
                     {.kind = look::ButtonKind::Blue});
    // Pieces whose table row gives no amount for composing have no such button.
    compose->setVisible(kind->hecheng.count > 0);
    // The local button hides the method of the same name, so the call needs `this->`.
    auto fit =
        look::button(getLang("ship_fit"), [this, id = piece.id] { this->fit(id); }, {.width = 90});
    fit->setGray(piece.count == 0);
    info.right = row({.gap = 8}, {compose, fit});
    return infoRow(std::move(info));
  }
  // Puts the piece into the chosen slot; all others keep what they have.
  void fit(std::int32_t piece) {
    const auto ship = the<ShipManager>().carrier(_index);
    std::vector<std::int32_t> others;
    // With 4 slots and slot 2 chosen, the list is 1, 3, 4.
    for (int slot = 1; ship && slot <= ship->row->jinengshangxian; ++slot)
      if (slot != _slot) others.push_back(slot);
    the<ShipManager>().reqAddShipWeapon(_index, piece, std::move(others));
  }

  const BoxRef _cards = stack({});
  const BoxRef _stage = stack({});
  // The ShipData index of the chosen carrier, which stays the same when the order of power
  // changes. It is 0 until doLoad has chosen.
  std::int32_t _index = 0;
  int _slot = 1;
};
const ModuleRow<ShipModule, ShipMod> table{{.number = 50}};
// The badge is 1 while a better carrier can be bought and there is a berth for it, otherwise 0.
const MainEntry<ShipMod> entry{{.name = "main_fleet", .icon = "carrier", .order = 3, .badge = [] {
                                  return int(canBuyBetterShip());
                                }}};

}  // namespace kite
