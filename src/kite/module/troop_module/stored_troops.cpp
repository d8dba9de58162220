#include "kite/module/troop_module/stored_troops.h"

#include "kite/core/number.h"
#include "kite/kit/colors.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/module/showcase.h"
#include "kite/module/tab_host.h"
#include "kite/module/troop_module/army_cells.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "look/formation.h"
#include "look/widgets/tabs.h"

namespace kite {

using namespace engine;

namespace {

// Above a troop that has no enemy: what it is for, its power, and whether the server has it so.
class BannerView : public ModeView {
 protected:
  using ModeView::ModeView;

  NodeRef banner(const char* icon, const char* textKey, NodeRef below = nullptr) {
    auto power = row({.gap = 6},
                     {brassIcon("power-lightning", 26),
                      make<Label>(getLang("army_45"), look::quietText()), _power, space(), _state});
    auto words = column({.gap = 8, .across = Lie::Fill},
                        {_title, make<Label>(getLang(textKey), look::quietText()), power});
    auto emblem = make<Sprite>(look::icon(icon, 120, {look::brassShades, 2, 4}));
    return stack(
        {.along = Lie::Fill, .across = Lie::Fill},
        {grow(make<Sprite>(look::formation::zone(look::palette::steel4))),
         column({.across = Lie::Fill},
                {grow(row({.gap = 20, .padding = {24, 8}}, {emblem, grow(words)})), below})});
  }

  std::vector<NodeRef> storeButton(const char* textKey, const char* icon,
                                   std::function<void()> store) {
    _store = barButton(textKey, look::ButtonKind::Yellow, icon, std::move(store));
    return {_store};
  }

  void show(std::string title, const WeaponFormation& stored) {
    const auto now = _editor.getTroopInfo();
    const bool isSaved = sameFields(now.unitList, stored.unitList) &&
                         sameFields(now.generalUnitList, stored.generalUnitList) &&
                         now.shipIndex == stored.shipIndex &&
                         sameFields(now.ammoInfo, stored.ammoInfo);
    // An empty troop can be stored too, but the main step is to fill it.
    _store->setKind(now.unitList.empty() ? look::ButtonKind::Blue : look::ButtonKind::Yellow);
    _title->setText(std::move(title));
    _power->setText(grouped(_editor.getPower()));
    _state->setVisible(!now.unitList.empty() || !stored.unitList.empty());
    _state->setRich(isSaved ? colored(getLang("army_saved"), COLOR_2)
                            : colored(getLang("army_not_saved"), look::palette::amber));
  }

 private:
  const Ref<Label> _title = make<Label>("", look::titleText(look::type::windowTitle));
  const Ref<Label> _power = make<Label>("", look::titleText(24));
  const Ref<Label> _state = make<Label>("", look::bodyText());
  Ref<look::Button> _store;
};

class DefenceView final : public BannerView {
 public:
  explicit DefenceView(ArmySettingPage& editor) : BannerView(editor) {}

 private:
  NodeRef initTop() override { return banner("checked-shield", "army_defence_hint"); }
  std::vector<NodeRef> initButtons() override {
    return storeButton("army_41", "shield", [this] { onSetDefence(); });
  }
  void doRefresh() override { show(getLang("army_defence"), defenceOfMap(_editor.loadData())); }

  void onSetDefence() {
    const auto troop = _editor.getTroopInfo();
    requestOnce<SetDefWeaponRsp>(SetDefWeaponReq{_editor.loadData().mapId == 0 ? 0 : 1,
                                                 troop.unitList, troop.generalUnitList,
                                                 troop.shipIndex, troop.ammoInfo});
  }
};

WeaponFormation planOf(std::int32_t index) {
  const auto* plan = the<ArmoryManager>().getFangAn(index);
  return plan ? *plan : WeaponFormation{};
}

// A tab for each plan. Saving writes the one that is shown.
class PlansView final : public BannerView {
 public:
  explicit PlansView(ArmySettingPage& editor) : BannerView(editor) {}

 private:
  std::int32_t index() const { return _editor.getCurFangAnIndex(); }

  NodeRef initTop() override {
    static_assert(savedPlans == 5);
    const auto use = [this](int chosen) {
      if (chosen != index()) _editor.useFangAn(chosen);
    };
    _tabs = look::tabs({"I", "II", "III", "IV", "V"}, use, {.height = 48});
    return banner("treasure-map", "army_30", tabBar(_tabs));
  }
  std::vector<NodeRef> initButtons() override {
    const auto save = [this] { _editor.saveFangAn(index(), planOf(index()).name); };
    return storeButton("troop_1007", "save", save);
  }
  void doRefresh() override {
    _tabs->setSelectedIndex(index());
    show(planName(index()), planOf(index()));
  }

  Ref<look::Tabs> _tabs;
};

}  // namespace

std::unique_ptr<ModeView> defenceView(ArmySettingPage& editor) {
  return std::make_unique<DefenceView>(editor);
}

WeaponFormation defenceOfMap(const ArmyMod& loadData) {
  const auto& armory = the<ArmoryManager>();
  const auto& defence = loadData.mapId == 0 ? armory.getDefenceInfo() : armory.getKfDefenceInfo();
  return {.unitList = defence.unitList,
          .shipIndex = defence.shipIndex,
          .generalUnitList = defence.generalUnitList,
          .ammoInfo = defence.ammoInfo};
}

std::unique_ptr<ModeView> plansView(ArmySettingPage& editor) {
  return std::make_unique<PlansView>(editor);
}

WeaponFormation firstPlan(const ArmyMod&) { return planOf(1); }

bool isEmptyPlan(std::int32_t index) { return planOf(index).unitList.empty(); }

// A plan that was saved under the wording for empty ones does not keep it once it has units.
std::string planName(std::int32_t index) {
  const auto usual = getLang("troop_1009") + " " + std::to_string(index);
  const auto empty = getLang("army_18", usual);
  const auto name = planOf(index).name;
  if (!name.empty() && name != empty) return name;
  return isEmptyPlan(index) ? empty : usual;
}

}  // namespace kite
