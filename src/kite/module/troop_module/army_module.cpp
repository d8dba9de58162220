/*
 * Defines the troops window and enters it in the module table and among the main entries. The load
 * data decide which formation the first tab edits and which tab opens. doLoad() builds a new
 * TabHost for each opening and loads it after the base window; doUnLoad() takes the two down in
 * reverse order. The messages named in registerAll() refresh the window, which passes this on to
 * the tabs.
 */
#include "engine/sprite.h"
#include "kite/event/event_name.h"
#include "kite/event/main/guide.h"
#include "kite/kit/screen/main_icon.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/module/base_window.h"
#include "kite/module/tab_host.h"
#include "kite/module/troop_module/army_repair_page.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "kite/module/troop_module/march/army_action_page.h"

namespace kite {
namespace {

using namespace engine;

int injuredKinds() { return int(the<ArmoryManager>().getInjureWeaponData().size()); }
int weakDefence() { return the<ArmoryManager>().getDefenceInfo().growth == Outgrown; }

// The troops screen: the formation for what it was opened for, marches, repairs and saved plans.
class ArmyModule final : public BaseWindow {
 public:
  ArmyModule() { setTitle(getLang("army_12")); }

 private:
  void registerAll() override {
    refreshOn<WeaponInjuredNotify, FixInjuredRsp, SweepFixInjuredRsp, SetDefWeaponRsp,
              WeaponDefInfoRsp>();
  }
  NodeRef initUI() override { return _room; }
  void doRefresh() override { _tabs->refresh(); }

  // Each opening has editors of its own.
  void doLoad() override {
    const auto& wanted = loadData<ArmyMod>();
    // An enemyType below HomeDefence is raised to it, so load data without a target open the home
    // defence.
    const auto* mode = formationMode(std::max<std::int32_t>(wanted.enemyType, HomeDefence));
    if (!mode) {
      showTip("common_not_open");
      return close();
    }
    // Pages are made when their tab is first chosen, perhaps long after doLoad() has returned, so
    // the load data are copied into the factory.
    const auto editor = [wanted](const FormationMode* of) {
      return [=] { return std::make_unique<ArmySettingPage>(*of, wanted); };
    };
    const auto repairs = [from = wanted.fromType] {
      return std::make_unique<ArmyRepairPage>(from);
    };
    the<FightManager>().setIsCanFight(true);
    // Only the home defence has a badge on its formation tab, shown as a dot while weakDefence()
    // gives 1.
    _tabs = std::make_unique<TabHost>(
        std::vector<Tab>{{.label = "codeWord_110",
                          .page = editor(mode),
                          .badge = mode->enemyType == HomeDefence ? weakDefence : nullptr,
                          .dotOnly = true},
                         {"codeWord_111", armyActionPage},
                         {.label = "codeWord_112", .page = repairs, .badge = injuredKinds},
                         {"army_plans", editor(formationMode(SavedPlans))}});
    _tabs->setContainer(_room);
    _tabs->setFirst(wanted.tabId);
    BaseWindow::doLoad();
    _tabs->load();
  }
  void doUnLoad(Reopen reopen) override {
    // Without a formation mode doLoad() closes the window before any tabs are built, so this can
    // be null.
    if (_tabs) _tabs->unload();
    BaseWindow::doUnLoad(reopen);
    if (const auto guide = the<GuideManager>().getBattleGuideId()) {
      // Cleared before the event goes out, so that a handler that opens and closes this window
      // again does not start the same guide twice.
      the<GuideManager>().saveBattleGuideId({});
      dispatchEvent(EventName::ADD_GUIDE{*guide});
    }
  }

  const BoxRef _room = stack({});
  std::unique_ptr<TabHost> _tabs;
};
const ModuleRow<ArmyModule, ArmyMod> table{{.number = 24}};
// Three injured kinds and an outgrown defence make a badge of 3 + 1 = 4.
const MainEntry<ArmyMod> entry{
    {.name = "army_troops", .icon = "battle-tank", .order = 1, .badge = [] {
       return injuredKinds() + weakDefence();
     }}};

}  // namespace
}  // namespace kite
