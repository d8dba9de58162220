/*
 * Builds the commander window from tabs, some behind a level, and marks those where something
 * waits. Most of the logic is in the marks: notifications, loading and the choice of some tabs end
 * in markTabs, which reads the managers afresh and sets the badges. The same checks feed the mark
 * for the window as a whole. The titles tab exists in some editions only, which shifts the tab
 * after it.
 */
#include "engine/storage.h"
#include "kite/event/commander/commander.h"
#include "kite/event/main/guide.h"
#include "kite/event/role/role.h"
#include "kite/game/role_key.h"
#include "kite/kit/colors.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/dialog_parts.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/badges.h"
#include "kite/kit/things.h"
#include "kite/manager/commander/achievement_manager.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/commander/commander_tupo_manager.h"
#include "kite/manager/commander/title_manager.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/commander_module/details_panel.h"
#include "kite/module/commander_module/honors/pages.h"
#include "kite/module/equip_module/equip_panel.h"
#include "kite/module/tab_ui_module.h"
#include "look/widgets/badge.h"
#include "look/widgets/bar.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

bool hasTitles() { return !isAbroad() || isJapan(); }

// What waits in the tabs.
bool equipmentWaits() {
  // The level is tested first; below it the equipment is not compared at all.
  return the<RoleManager>().getLevel() >= CommanderEquipManager::getFirstLevel() &&
         the<CommanderEquipManager>().isBetterEquipOfAllPart();
}
// The Japanese edition has titles, too, but no dot on their tab.
bool titlesWait() { return !isAbroad() && the<TitleManager>().getNewChengHaoNum() > 0; }
bool achievementsWait() {
  const auto& achievements = the<AchievementManager>();
  return achievements.getAchieveRedNum() + achievements.getAchievePointRedNum() > 0;
}

// The player's own commander, in tabs.
class CommanderModule final : public TabUIModule {
 public:
  CommanderModule() { setTitle(getLang("commander_title_text")); }

 private:
  // Must match the order in getTabs. Without titles, achievements take index 3.
  static constexpr int equipmentTab = 2, titlesTab = 3;
  static constexpr int windowGuide = 101001, equipmentGuide = 16811, achievementGuide = 25001;

  static void guide(int id) {
    dispatchEvent(EventName::ADD_GUIDE{.id = id, .checkComplete = true});
  }

  static std::function<bool()> fromLevel(int level, const char* tip) {
    // The returned gate reads the level on each call, so a tab opens as soon as the level is
    // reached, and it shows the tip when it refuses.
    return [=] {
      const bool isReached = the<RoleManager>().getLevel() >= level;
      if (!isReached) showTip(tip, level);
      return isReached;
    };
  }

  std::vector<Tab> getTabs() override {
    std::vector<Tab> tabs{
        {.label = "commander_menuTab_text1",
         .page = [] { return std::make_unique<DetailsPanel>(); },
         .chosen = [] { the<CommanderTuPoManager>().reqCommandTuPoTaskListReq(); }},
        {.label = "commander_menuTab_text5",
         .page = [] { return std::make_unique<CommanderEquipPanel>(); },
         .gate = fromLevel(CommanderEquipManager::getFirstLevel(), "commander_10176"),
         .chosen = [this] { onEquipmentChosen(); }}};
    if (hasTitles())
      tabs.push_back({.label = "commander_menuTab_text4",
                      .page = titlePage,
                      .gate = fromLevel(TitleManager::titleLevel, "commander_10216"),
                      .chosen = [this] { markTabs(); }});
    tabs.push_back({.label = "commander_menuTab_text6",
                    .page = [this] { return achievementPage(loadData<CommanderMod>().subIndex); },
                    .chosen = [] { guide(achievementGuide); }});
    return tabs;
  }

  int firstTab() const override { return loadData<CommanderMod>().index; }

  void registerAll() override {
    const auto mark = [this] { markTabs(); };
    addEvent<CmderEquipBagNotify>(mark);
    addEvent<CmderEquipCollNotify>(mark);
    addEvent<BagChangeNotify>(mark);
    addEvent<EventName::MAIN_ROLELEVEL_CHANGE>(mark);
    addEvent<ChengHaoRedPointNotify>(mark);
    addEvent<AchieveHintNotify>(mark);
  }

  void doLoad() override {
    // Cleared before the base loads, since marking the tabs may set it again.
    _isNew = false;
    TabUIModule::doLoad();
    if (the<RoleManager>().getLevel() >= guideLevel && !the<GuideManager>().isCreateRole())
      guide(windowGuide);
    // Comes after the base has loaded, because the buttons must exist before they can carry a
    // badge.
    markTabs();
  }

  void onEquipmentChosen() {
    the<CommanderEquipManager>().reqCmderEquipFormationListReq();
    guide(equipmentGuide);
    markTabs();
  }

  look::Badge& badgeOf(int tab) { return tabs().getButtonAtIndex(tab)->badge(); }

  void markTabs() {
    markEquipment();
    // The titles tab gets no dot while it is selected, as the player is looking at it.
    if (hasTitles())
      badgeOf(titlesTab).setDot(tabs().getSelectedIndex() != titlesTab && titlesWait());
    // hasTitles() counts as 0 or 1, so this is tab 4 with titles and tab 3 without.
    badgeOf(titlesTab + hasTitles()).setDot(achievementsWait());
  }

  // The tab is new once for each role; afterwards it tells whether something better waits.
  void markEquipment() {
    auto& storage = the<engine::Storage>();
    const auto key = keyOfRole("CommanderModule");
    // Entered once per role, since the stored 1 shuts it out afterwards. _isNew carries the label
    // on until the tab is chosen or the window is loaded again.
    if (the<RoleManager>().getLevel() >= CommanderEquipManager::getFirstLevel() &&
        storage.number(key) == 0) {
      storage.setNumber(key, 1);
      _isNew = true;
    }
    // Choosing the tab ends the newness at once, and the code then goes on to the dot.
    if (tabs().getSelectedIndex() == equipmentTab) _isNew = false;
    if (_isNew) return badgeOf(equipmentTab).setText(getLang("kit_new"));
    badgeOf(equipmentTab).setDot(equipmentWaits());
  }

  bool _isNew = false;
};

const ModuleRow<CommanderModule, CommanderMod> row{{.number = 8}};
// The sum is above 0 as soon as one of them waits. The label of a new equipment tab is not
// counted, nor are new titles in the Japanese edition.
const Waits<CommanderMod> waits{[] {
  return DetailsPanel::hasWaiting() + equipmentWaits() + titlesWait() + achievementsWait();
}};

}  // namespace
}  // namespace kite
