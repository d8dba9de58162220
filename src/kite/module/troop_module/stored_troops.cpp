#include "kite/module/troop_module/stored_troops.h"

#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/tab_host.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "kite/module/troop_module/banner_view.h"
#include "look/widgets/tabs.h"

namespace kite {

using namespace engine;

namespace {

class DefenceView final : public BannerView {
 public:
  explicit DefenceView(ArmySettingPage& editor) : BannerView(editor) {}

 private:
  // The troop that was stored may have grown since the client last asked, and grows while it is
  // shown.
  void registerAll() override {
    const auto askForIt = [this] {
      request(WeaponDefInfoReq{_editor.loadData().mapId == 0 ? 0 : 1});
    };
    on<WeaponDefInfoRsp>([this] { _editor.follow(); });
    // In place of an empty troop that was set, the strongest is shown.
    on<SetDefWeaponRsp>(
        [this] { _editor.getTroopInfo().unitList.empty() ? _editor.reload() : _editor.follow(); });
    on<WeaponInfoNotify>(askForIt);
    askForIt();
  }
  NodeRef initTop() override { return banner("ocean city checked-shield", "army_defence_hint"); }
  std::vector<NodeRef> initButtons() override {
    return storeButton("army_41", "shield", [this] { onSetDefence(); });
  }
  void doRefresh() override {
    const auto& shown = _editor.loadData();
    const bool staysBehind = !answerTo(EventName::MAP_WAR_TROOPS{shown.mapId}).setAside.empty();
    show(getLang(mapId() == WorldMap ? "army_defence" : "army_defence_war"), defenceOfMap(shown),
         staysBehind ? "army_saved_behind" : "army_saved");
  }

  // Who fights in the peak war sets the defense of that battle while its map is shown.
  std::int32_t mapId() const {
    if (_editor.loadData().mapId == 0) return WorldMap;
    const auto battle = answerTo<EventName::PEAK_WAR_FACTS>().ownBattle;
    return the<SceneManager>().getSceneId() == DFDJ_SCENE && battle != 0 ? battle : CrossServerMap;
  }

  void onSetDefence() {
    const auto troop = _editor.getTroopInfo();
    requestOnce<SetDefWeaponRsp>(SetDefWeaponReq{mapId(), troop.unitList, troop.generalUnitList,
                                                 troop.shipIndex, troop.ammoInfo, troop.growth});
  }
};

// A plan stays as it was saved, also one that was auto-filled.
WeaponFormation planOf(std::int32_t index) {
  const auto* saved = the<ArmoryManager>().getFangAn(index);
  auto plan = saved ? *saved : WeaponFormation{};
  plan.growth = PlacedByHand;
  return plan;
}

// A tab for each plan. Saving writes the one that is shown.
class PlansView final : public BannerView {
 public:
  explicit PlansView(ArmySettingPage& editor) : BannerView(editor) {}

 private:
  std::int32_t index() const { return _editor.getCurFangAnIndex(); }

  // The other editors save plans too, and units of the plan come home.
  void registerAll() override {
    on<WeaponInfoNotify>([this] { _editor.follow(); });
    on<FormatWeaponRsp>([this](auto& saved) {
      if (saved.formation.id == index()) _editor.follow();
    });
  }

  NodeRef initTop() override {
    static_assert(savedPlans == 5);
    const auto use = [this](int chosen) {
      if (chosen != index()) _editor.showFangAn(chosen);
    };
    _tabs = look::tabs({"I", "II", "III", "IV", "V"}, use, {.height = 48});
    return banner("jade peaks treasure-map", "army_30", tabBar(_tabs));
  }
  std::vector<NodeRef> initButtons() override {
    return storeButton("troop_1007", "save", [this] { save(); });
  }
  void save() {
    const auto store = [this] { _editor.saveFangAn(index(), planOf(index()).name); };
    if (_editor.troop().canAttack() || _editor.isRemnant() || isEmptyPlan(index())) return store();
    ask({.name = "PlansView:save",
         .text = getLang("troop_plan_empty_ask", planName(index())),
         .still = [this, life = life()] { return !life.expired() && isLoaded(); },
         .yes = store});
  }
  void doRefresh() override {
    _tabs->setSelectedIndex(index());
    show(planName(index()), planOf(index()));
  }

  Ref<look::Tabs> _tabs;
};

const FormationModeRow plansMode{
    {.enemyType = SavedPlans,
     .page = PageType::Stored,
     .view = makeView<PlansView>,
     .stored = [](const ArmyMod& shown) { return planOf(shown.plan); }}};
const FormationModeRow defenceMode{{.enemyType = HomeDefence,
                                    .page = PageType::Defence,
                                    .carrier = AttackType::March,  // only one at home defends it
                                    .officers = Formation::HomeDefence,
                                    .view = defenceView,
                                    .stored = defenceOfMap}};

}  // namespace

std::unique_ptr<ModeView> defenceView(ArmySettingPage& editor) {
  return makeView<DefenceView>(editor);
}

WeaponFormation defenceOfMap(const ArmyMod& loadData) {
  const auto& armory = the<ArmoryManager>();
  const auto& defence = loadData.mapId == 0 ? armory.getDefenceInfo() : armory.getKfDefenceInfo();
  return {.unitList = defence.unitList,
          .shipIndex = defence.shipIndex,
          .generalUnitList = defence.generalUnitList,
          .ammoInfo = defence.ammoInfo,
          .growth = defence.growth};
}

bool isEmptyPlan(std::int32_t index) { return planOf(index).unitList.empty(); }

static std::string usualName(std::int32_t index) {
  return getLang("troop_1009") + " " + std::to_string(index);
}

// Plans that nobody has named are saved under the wording that was shown for them.
std::string givenName(std::int32_t index) {
  const auto name = planOf(index).name, usual = usualName(index);
  return name == usual || name == getLang("army_18", usual) ? "" : name;
}

std::string planName(std::int32_t index) {
  if (const auto name = givenName(index); !name.empty()) return name;
  return isEmptyPlan(index) ? getLang("army_18", usualName(index)) : usualName(index);
}

}  // namespace kite
