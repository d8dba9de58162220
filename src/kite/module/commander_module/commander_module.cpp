#include "kite/event/commander.h"
#include "kite/kit/lang.h"
#include "kite/kit/module_manager.h"
#include "kite/module/commander_module/details_panel.h"
#include "kite/module/tab_ui_module.h"

namespace kite {

// The player's own commander, in tabs.
class CommanderModule final : public TabUIModule {
 public:
  CommanderModule() { setTitle(getLang("commander_title_text")); }

 private:
  std::vector<Tab> getTabs() override {
    return {{"commander_menuTab_text1", [] { return std::make_unique<DetailsPanel>(); }}};
  }
  int firstTab() const override { return loadData<CommanderMod>().index; }
};
const ModuleRow<CommanderModule, CommanderMod> row;

}  // namespace kite
