#include "kite/event/commander.h"
#include "kite/event/role.h"
#include "kite/kit/edition.h"
#include "kite/kit/lang.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/tips_word_manager.h"
#include "kite/manager/commander_equip_manager.h"
#include "kite/manager/role_manager.h"
#include "kite/message/bag.h"
#include "kite/module/commander_module/details_panel.h"
#include "kite/module/commander_module/equip_panel.h"
#include "kite/module/tab_ui_module.h"

namespace kite {

// The player's own commander, in tabs.
class CommanderModule final : public TabUIModule {
 public:
  CommanderModule() { setTitle(getLang("commander_title_text")); }

 private:
  std::vector<Tab> getTabs() override {
    return {{"commander_menuTab_text1", [] { return std::make_unique<DetailsPanel>(); }},
            {.label = "commander_menuTab_text5",
             .page = [] { return std::make_unique<CommanderEquipPanel>(); },
             .gate = mayWear,
             .badge = [] { return int(the<CommanderEquipManager>().isBetterEquipOfAllPart()); }}};
  }
  static bool mayWear() {
    const int level = isFantiGloal() ? 15 : 30;
    if (the<RoleManager>().getLevel() >= level) return true;
    the<TipsWordManager>().showKey("commander_10176", level);
    return false;
  }
  void registerAll() override {
    refreshOn<CmderEquipBagNotify, BagChangeNotify, EventName::MAIN_ROLELEVEL_CHANGE>();
  }
  int firstTab() const override { return loadData<CommanderMod>().index; }
};
const ModuleRow<CommanderModule, CommanderMod> row;

}  // namespace kite
