/*
 * Draws the technology window and redraws it as the server's answers arrive. Choosing a tab runs
 * through selectPage and selectType to a refresh, and doRefresh rebuilds both lists from _page,
 * _type, _openTree and _reforms, so a handler sets those fields first and refreshes afterwards.
 * Taps inside the panels and sheets come back as events, which registerAll turns into popups. The
 * two popups that an answer can change keep their box in _upgrade and _slots, so they are refilled
 * in place instead of being opened again.
 */
#include "kite/event/armory/add_ons.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/build/build_manager.h"
#include "kite/message/armory/armory.h"
#include "kite/message/bag/bag.h"
#include "kite/message/role/role.h"
#include "kite/module/armory_module/tech/tech_panels.h"
#include "kite/module/base_window.h"
#include "kite/module/tab_host.h"
#include "kite/rule/common.h"

namespace kite {
namespace {

using namespace engine;
using namespace EventName;

constexpr auto upgradeAlert = "ArmyTechUpgradePanel", slotsAlert = "ArmyTechEquipAlert";
constexpr auto pickerAlert = "SelectedEquipAlert", targetAlert = "ArmyTechTargetAlert";

ArmyTechManager& manager() { return the<ArmyTechManager>(); }

void askToReset() {
  // The levels are copied when the question is put, and `still` compares that copy with the
  // current ones, so a yes refers to the same levels the player was asked about.
  const auto levels = manager().state().levels;
  // The refund is configured in hundredths of the number shown: 8000 reads as 80.
  ask({.name = "ArmyTechModule:onResetClick",
       .text = getLang("army_tech_reset_ask", commonCfg("army_tech_reset_refund") / 100),
       .still = [=] { return manager().state().levels == levels; },
       .yes = [] { manager().reqResetArmyTech(); }});
}

// War-industry technology. Both tabs list the weapon types at the left and the trees of the chosen
// type beside them; a tree's row expands into its skills or into its reform.
class ArmyTechModule final : public BaseWindow {
  enum Page { Tech = 1, Reform };

  NodeRef initUI() override {
    setTitle(getLang("army_tech_1"));
    return column({.across = Align::Fill},
                  {tabBar(_tabs),
                   grow(row({.across = Align::Fill}, {column({.across = Align::Fill, .width = 120},
                                                             {grow(make<Scroll>(_types))}),
                                                      grow(_scroll)}))});
  }
  void registerAll() override {
    refreshOn<WarIndustryInfoRsp, WeaponInfoNotify, BagChangeNotify, PlayerAttrNotify>();
    on<WarIndustryReformRsp>(tip("army_tech_reformed"), [this] {
      // A reform changes the stocks, so the earlier choice may no longer be payable. Zero makes
      // the panel start from the largest payable number again.
      _reforms = 0;
      refresh();
    });
    on<WarIndustryTechUpgradeRsp>([this] {
      refresh();
      // _upgrade is null until the first such alert is shown, so it is only dereferenced while the
      // alert is open. The sheet is rebuilt for the skill remembered in _upgraded, not for one
      // named by the answer.
      if (the<Popups>().isOpen(upgradeAlert)) refill(*_upgrade, techUpgradeSheet(_upgraded));
    });
    // The answer closes the picker and leaves the slots alert beneath it, which is redrawn with
    // the answer's category as the tree id.
    on<WarIndustryTechOnOffRsp>(closesPopup(pickerAlert), [this](auto& slot) {
      if (the<Popups>().isOpen(slotsAlert)) refill(*_slots, techSlotsSheet(slot.category));
    });
    on<ARMY_TECH_SHOW_UPGRADE>([this](auto& event) {
      _upgraded = event.skillId;
      _upgrade = show(upgradeAlert, "common_upgrade_text", techUpgradeSheet(event.skillId));
    });
    on<OPEN_ARMYEQUIP_ALERT>([this](auto& event) {
      _slots = show(slotsAlert, "army_tech_3", techSlotsSheet(event.treeId));
    });
    on<OPEN_SELECTED_ARMYEQUIP_ALERT>(
        [this](auto& event) { show(pickerAlert, "army_tech_3", techPickerSheet(event)); });
    on<OPEN_TARGET_ALERT>([this](auto& event) {
      show(targetAlert, "army_tech_achievements", techTargetSheet(event));
    });
  }
  void doLoad() override {
    // Without the building the window closes before the base class loads anything.
    if (!the<BuildManager>().isBuilt(Lab)) {
      the<BuildManager>().showNotOpenTip(Lab);
      return close();
    }
    BaseWindow::doLoad();
    // Any index other than Reform, which is 2, opens the Tech tab.
    _tabs->setSelectedIndex(loadData<ArmyTechMod>().index == Reform ? Reform : Tech);
  }
  void doUnLoad(Reopen reopen) override {
    the<Popups>().closeAll(*this);
    BaseWindow::doUnLoad(reopen);
  }

  // Empties the box but keeps the box itself, because the dialog around it holds on to it. With
  // null content the box stays empty.
  static void refill(Box& room, NodeRef content) {
    room.removeChildren();
    if (content) room.add(std::move(content));
  }
  // Returns the box inside the dialog, for callers that refill it later. The close handler keeps
  // the pointer and not a copy of the text, so `name` must outlive the popup, as the constants at
  // the top do.
  BoxRef show(const char* name, const char* title, NodeRef content) {
    auto room = column({.across = Align::Fill}, {std::move(content)});
    popup(*this, name,
          look::dialog({.title = getLang(title), .closed = [name] { closePopup(name); }}, room));
    return room;
  }

  void selectPage(int page) {
    // std::exchange stores the new page and returns the old one, so choosing the current tab again
    // keeps the chosen type and the expanded tree. A real change starts over at type 1.
    if (std::exchange(_page, page) != page) selectType(1);
  }
  void selectType(std::int32_t type) {
    // The open tree and the number of reforms belong to the type that is being left, so they go
    // back to none before the redraw.
    _type = type, _openTree = 0, _reforms = 0;
    _scroll->scrollTo({0, 0});
    refresh();
  }

  void doRefresh() override {
    _types->removeChildren();
    addTypes("army_tech_ordinary", ArmyTechManager::Group::Ordinary);
    addTypes("army_tech_special", ArmyTechManager::Group::Special);
    auto reset = look::button(getLang("refit_reset"), askToReset,
                              {.kind = look::ButtonKind::Blue, .height = 44, .width = 100});
    // Gray while the state holds no levels, when there is nothing to reset.
    reset->setGray(manager().state().levels.empty());
    _types->add(reset);

    _trees->removeChildren();
    const auto* type = config<KejiLeibieCfg>().find(_type);
    // With an unknown type the type list is already drawn and the tree list stays empty.
    if (!type) return;
    for (const auto id : type->kejishu) {
      const auto* tree = config<JG_kejishuCfg>().find(id);
      if (!tree) continue;
      _trees->add(treeRow(*tree));
      // The panel stands directly below its row, and only while the tree is open on the current
      // page.
      if (id != _openTree || !isOpen(*tree)) continue;
      // techReformPanel keeps a reference to _reforms and writes the player's choice there, so it
      // has to be a member and not a local. A null panel adds nothing below the row.
      if (auto panel = _page == Tech ? techSkillPanel(*tree) : techReformPanel(*tree, _reforms))
        _trees->add(std::move(panel));
    }
  }
  void addTypes(const char* heading, ArmyTechManager::Group group) {
    _types->add(make<Label>(getLang(heading), look::bodyText(17, COLOR_5)));
    for (const auto* type : manager().getTechTypeCfg(group)) {
      auto button = itemIcon({type->icon, 0}, 92);
      button->setName("type" + std::to_string(type->id));
      button->setSelected(type->id == _type);
      button->onIconClickCallBack([this, id = type->id] {
        // Tapping the selected type does nothing; selectType would collapse the open tree and
        // scroll to the top.
        if (id != _type) selectType(id);
      });
      _types->add(button);
    }
  }

  bool isOpen(const JG_kejishuCfg& tree) const {
    return _page == Tech ? manager().state().isOpen(tree)
                         : manager().state().hasReached(tree.gaizhuang.count);
  }
  std::string description(const JG_kejishuCfg& tree) const {
    if (_page == Reform)
      return isOpen(tree) ? ""
                          : colored(getLang("army_tech_last", getLang("army_tech_6")), COLOR_6);
    // With 3 of 20 points the line ends in 3/20.
    const auto [current, most] = manager().state().pointsOf(tree.id);
    if (isOpen(tree))
      return getLang("army_tech_4") + getLang("common_10022") + formatText(" %d/%d", current, most);
    // A closed tree names the skill that opens it. Only the name is needed, so the row of level 1
    // will do.
    const auto* opener = techLevelRow(tree.qianzhi, 1);
    return opener ? colored(getLang("army_tech_5", getLang(opener->name)), COLOR_6) : "";
  }
  NodeRef treeRow(const JG_kejishuCfg& tree) {
    auto arrow = brassIcon("play-button", 28);
    arrow->setRotation(tree.id == _openTree && isOpen(tree) ? 90 : 0);
    const auto toggle = [this, id = tree.id, opens = isOpen(tree)] {
      if (!opens) return showTip("army_tech_7");
      // One id is kept, so at most one tree is expanded and 0 means none. With tree 7 open, a tap
      // on 7 gives 0, and a tap on 9 gives 9, which collapses 7.
      _openTree = _openTree == id ? 0 : id;
      _reforms = 0;
      refresh();
    };
    return infoRow({.left = treeIcon(tree, look::measure::itemInRow),
                    .title = _page == Tech && isOpen(tree)
                                 ? manager().getTreeName(tree)
                                 : getQualityRGB(tree.pinzhi) + getLang(tree.name),
                    .text = description(tree),
                    .right = arrow,
                    .tapped = toggle});
  }

  // 0 is neither page, so the first selection counts as a change and fills the lists.
  int _page = 0;
  std::int32_t _type = 1, _openTree = 0;
  std::int32_t _upgraded = 0;  // the skill in the upgrade alert
  int _reforms = 0;            // as chosen; 0: all that can be paid
  const Ref<look::Tabs> _tabs = look::tabs({getLang("army_tech_1"), getLang("army_tech_2")},
                                           [this](int page) { selectPage(page); });
  const BoxRef _types = column({.gap = 12, .padding = {8, 14}, .along = Align::Start}, {});
  const BoxRef _trees = column(
      {.gap = 8, .padding = {0, 14, 14, 14}, .along = Align::Start, .across = Align::Fill}, {});
  // Members are initialised in the order they are declared, so this has to follow _trees, which it
  // wraps.
  const Ref<Scroll> _scroll = make<Scroll>(_trees);
  BoxRef _upgrade, _slots;  // the contents of the alerts that answers redraw
};
const ModuleRow<ArmyTechModule, ArmyTechMod> armyTech{{.number = 406, .aliveTime = 60000}};

}  // namespace
}  // namespace kite
