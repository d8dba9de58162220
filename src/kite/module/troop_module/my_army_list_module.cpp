/*
 * Builds the window of the player's stock: two tabs of units and, where the language has it, one
 * of ammunition. The mode and the unconfirmed choice live in ShownWeapons rather than in the
 * panels, so both unit tabs share them. In View, a tap tells about a unit; in Choose, it adds the
 * unit to the temporary list or removes it, and only the confirming button saves that list. A push
 * about weapons or ammunition refreshes the window.
 */
#include "kite/event/troop/army.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/card_grid.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/main_icon.h"
#include "kite/manager/armory/ammo_manager.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/armory/shown_weapons.h"
#include "kite/module/tab_ui_module.h"
#include "kite/module/troop_module/army_cells.h"

// Every unit and ammunition type with what the player owns of it, and which units the base shows.
namespace kite {
namespace {

using namespace engine;
using Mode = ShownWeapons::Mode;
using Grid = CardGrid<WeaponRecord>;

constexpr int columns = 4;

ShownWeapons& shown() { return the<ShownWeapons>(); }
bool isChoosing() { return shown().getMyArmyMode() == Mode::Choose; }

// An amount of 0 shows no number and turns the card grey, unless it is marked: a chosen unit that
// has run out keeps its colour, so the choice stays visible.
NodeRef stockCard(const WeaponRecord& stock, bool isMarked, std::function<void()> tapped) {
  auto card = pickerCard(stock.id, stock.amount > 0 ? "×" + grouped(stock.amount) : "", isMarked);
  if (stock.amount <= 0 && !isMarked) setGray(*card, true);
  card->setName("stock" + std::to_string(stock.id));
  onTap(*card, std::move(tapped));
  return row({card});
}

class MyArmyPanel final : public BasePage {
 public:
  explicit MyArmyPanel(int order) : _order(order) {}

 private:
  NodeRef initUI() override { return grow(column({.across = Align::Fill}, {grow(_grid), _foot})); }

  // The manager delivers the units in lines; they are joined into one list in the same order. The
  // foot is rebuilt too, since its buttons depend on the mode.
  void doRefresh() override {
    std::vector<WeaponRecord> units;
    for (const auto& line : the<ArmoryManager>().getWeaponDataByOrder(_order))
      units.insert(units.end(), line.begin(), line.end());
    _grid->showCards({{.title = "my_army_home", .none = "my_army_none", .cards = units}});
    _foot->removeChildren();
    _foot->add(look::bottomBar(controls()));
  }

  // act is a plain function pointer, so the actions capture nothing and reach their state through
  // shown(). The button narrows from 300 to 170 in Choose, where two of them and the count share
  // the bar.
  Nodes controls() {
    const auto button = [this](const char* textKey, look::ButtonKind kind, void (*act)()) {
      return wideButton(
          textKey,
          [this, act] {
            // The change comes first, because refresh reads the mode and the list to draw cards
            // and buttons.
            act();
            refresh();
          },
          kind, isChoosing() ? 170 : 300);
    };
    if (!isChoosing())
      return {
          button("army_16", look::ButtonKind::Yellow, [] { shown().setMyArmyMode(Mode::Choose); })};
    const auto count =
        getLang("my_army_chosen", shown().countTempShowWeaponList(), ShownWeapons::most);
    return {grow(make<Label>(count, look::bodyText())),
            button("mail_btnLabel_remove", look::ButtonKind::Blue,
                   [] { shown().setTempShowWeaponList({}); }),
            button("common_sure", look::ButtonKind::Yellow, [] {
              // The list is saved before the event goes out, so that listeners find the new
              // choice.
              shown().setMyArmyMode(Mode::View);
              shown().saveTempShowWeaponList();
              dispatchEvent(EventName::REFRESH_ALL_WEAPON{});
            })};
  }

  void tapped(std::int32_t id) {
    // The unit's leixing is added to this: a leixing of 2 plays sound 3078. A unit without a
    // configuration plays none, but its details still open.
    constexpr int soundBeforeKinds = 3076;
    if (!isChoosing()) {
      if (const auto* unit = ArmoryManager::getWeaponCfgById(id))
        the<AudioManager>().playAudio(soundBeforeKinds + unit->leixing);
      return the<AlertManager>().showThingTipsAlert(NeedKind::Weapon, id);
    }
    const bool isShown = shown().isTempWeaponShow(id);
    // The limit holds only for adding. With the list full, a tap on a chosen unit still removes
    // it.
    if (!isShown && shown().countTempShowWeaponList() >= ShownWeapons::most)
      return showTip("army_15");
    shown().setTempShowWeaponListById(id, !isShown);
    refresh();
  }

  const int _order;
  const BoxRef _foot = column({.across = Align::Fill}, {});
  const Ref<Grid> _grid = make<Grid>(columns, [this](const WeaponRecord& unit) {
    return stockCard(unit, isChoosing() && shown().isTempWeaponShow(unit.id),
                     [this, id = unit.id] { tapped(id); });
  });
};

class AmmoDepotPanel final : public BasePage {
  NodeRef initUI() override { return grow(_grid); }

  // Goes through the configured types, not the stock, so ammunition of which the player has none
  // appears as well, in grey.
  void doRefresh() override {
    std::vector<WeaponRecord> stock;
    for (const auto* ammo : the<AmmoManager>().getAllAmmoListCfg())
      stock.push_back({ammo->id, the<AmmoManager>().getAmmoAmount(ammo->id)});
    _grid->showCards({{.cards = stock}});
  }

  const Ref<Grid> _grid = make<Grid>(columns, [](const WeaponRecord& ammo) {
    return stockCard(ammo, false, [ammo] {
      the<AlertManager>().showThingTipsAlert(NeedKind::Weapon, ammo.id, ammo.amount);
    });
  });
};

class MyArmyListModule final : public TabUIModule {
  std::vector<Tab> getTabs() override {
    setTitle(getLang("my_army_title"));
    std::vector<Tab> tabs{{"troop_1001", [] { return std::make_unique<MyArmyPanel>(1); }},
                          {"troop_1004", [] { return std::make_unique<MyArmyPanel>(2); }}};
    if (hasAmmunition(languageCode()))
      tabs.push_back({"ammunition_13", [] { return std::make_unique<AmmoDepotPanel>(); }});
    return tabs;
  }

  int firstTab() const override { return loadData<MyArmyListMod>().tabId; }
  void registerAll() override { refreshOn<WeaponInfoNotify, AmmoInfoNotify>(); }

  // Mode and list are set before the base class loads, so that whatever it draws starts from them.
  // A choice that was left unconfirmed earlier is dropped here in favour of the saved one.
  void doLoad() override {
    shown().setMyArmyMode(Mode::View);
    shown().setTempShowWeaponList(shown().getShowWeaponList());
    TabUIModule::doLoad();
  }
};

const ModuleRow<MyArmyListModule, MyArmyListMod> table;
const MainEntry<MyArmyListMod> entry{{.name = "my_army_title", .icon = "barracks", .order = 32}};

}  // namespace
}  // namespace kite
