#include "engine/storage.h"
#include "kite/event/commander/commander.h"
#include "kite/event/main/guide.h"
#include "kite/event/role/role.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/commander/commander_tupo_manager.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/commander_module/details_panel.h"
#include "kite/module/equip_module/equip_panel.h"
#include "kite/module/tab_ui_module.h"
#include "kite/rule/commander/commander.h"

namespace kite {

// The player's own commander, in tabs.
class CommanderModule final : public TabUIModule {
 public:
  CommanderModule() { setTitle(getLang("commander_title_text")); }

 private:
  static constexpr int equipmentTab = 2;
  static constexpr int windowGuide = 101001, equipmentGuide = 16811;
  static int equipmentLevel() { return isFantiGloal() ? 15 : 30; }
  static bool mayWear() { return the<RoleManager>().getLevel() >= equipmentLevel(); }

  std::vector<Tab> getTabs() override {
    return {{.label = "commander_menuTab_text1",
             .page = [] { return std::make_unique<DetailsPanel>(); },
             .chosen = [] { the<CommanderTuPoManager>().reqCommandTuPoTaskListReq(); }},
            {.label = "commander_menuTab_text5",
             .page = [] { return std::make_unique<CommanderEquipPanel>(); },
             .gate =
                 [] {
                   if (!mayWear())
                     the<TipsWordManager>().showKey("commander_10176", equipmentLevel());
                   return mayWear();
                 },
             .chosen = [this] { onEquipmentChosen(); }}};
  }
  int firstTab() const override { return loadData<CommanderMod>().index; }
  void registerAll() override {
    const auto mark = [this] { markEquipment(); };
    addEvent<CmderEquipBagNotify>(mark);
    addEvent<CmderEquipCollNotify>(mark);
    addEvent<BagChangeNotify>(mark);
    addEvent<EventName::MAIN_ROLELEVEL_CHANGE>(mark);
  }

  void doLoad() override {
    _isNew = false;
    TabUIModule::doLoad();
    if (the<RoleManager>().getLevel() >= guideLevel && !the<GuideManager>().isCreateRole())
      dispatchEvent(EventName::ADD_GUIDE{.id = windowGuide, .checkComplete = true});
    markEquipment();
  }

  void onEquipmentChosen() {
    the<CommanderEquipManager>().reqCmderEquipFormationListReq();
    dispatchEvent(EventName::ADD_GUIDE{.id = equipmentGuide, .checkComplete = true});
    markEquipment();
  }

  // The tab is new once for each role; afterwards it tells whether something better waits.
  void markEquipment() {
    auto& storage = the<engine::Storage>();
    const auto key = "CommanderModule" + std::to_string(the<RoleManager>().getRoleId());
    if (mayWear() && storage.number(key) == 0) {
      storage.setNumber(key, 1);
      _isNew = true;
    }
    if (tabs().getSelectedIndex() == equipmentTab) _isNew = false;
    auto& badge = tabs().getButtonAtIndex(equipmentTab)->badge();
    if (_isNew) return badge.setText(getLang("kit_new"));
    badge.setDot(the<CommanderEquipManager>().isBetterEquipOfAllPart());
  }

  bool _isNew = false;
};
const ModuleRow<CommanderModule, CommanderMod> row{{.number = 8}};

}  // namespace kite
