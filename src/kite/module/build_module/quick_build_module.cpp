#include "kite/event/build.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/rows.h"
#include "kite/manager/build_manager.h"
#include "kite/message/bag.h"
#include "kite/message/role.h"
#include "kite/module/build_module/timed_row.h"
#include "kite/module/data_window.h"
#include "look/widgets/button.h"
#include "look/widgets/item.h"

namespace kite {
namespace {

using namespace engine;

NodeRef buildingRow(const BuildingRecord& building) {
  const auto* type = BuildManager::getBuildingTypeCfg(building.type);
  auto icon = look::item(building.lv > 0 ? 3 : 1, type ? type->icon : "");
  const std::string name =
      the<BuildManager>().getBuildName(building.id) + " " + getLang("codeWord_132", building.lv);
  if (building.leftTime.left() > 0) {
    return timedRow({.timer = timerOf(building),
                     .asker = "BuildQueueCell:onBtnClickHandler",
                     .left = icon,
                     .title = name});
  }
  const auto step = nextStep(building);
  const auto missing = step ? the<BuildManager>().canBuild(*step) : Needs{};
  std::string text = getLang(building.type == EmptyLot ? "build_lot_text" : "build_ready");
  if (!missing.empty()) text = BuildManager::textOf(missing.front());
  const bool ready = missing.empty() && step;
  auto go = look::button(
      getLang(building.lv > 0 ? "common_upgrade_text" : "build_build"),
      [building] {
        if (building.type != EmptyLot) return open(BuildMod{building.id});
        closeModule<QuickBuildMod>();
        the<BuildManager>().jumpToEmptyResource();
      },
      {.kind = ready ? look::ButtonKind::Yellow : look::ButtonKind::Blue, .width = 116});
  return infoRow({.left = icon, .title = name, .text = text, .right = go, .isNew = ready});
}

Tab tab(std::string label, QuickList list) {
  return {std::move(label),
          listPage([=] { return the<BuildManager>().getQuickBuildInfo(list); }, buildingRow)};
}

// What to build next, the most urgent first.
const auto quickBuild = dataWindow<QuickBuildMod>(
    {.title = "build_quick",
     .tabs = {tab("build_tab_all", QuickList::All), tab("build_tab_base", QuickList::Base),
              tab("build_tab_resources", QuickList::Resources)},
     .refreshOn =
         messages<BuildUpgrateRes, BuildUpgrateNotify, BagChangeNotify, PlayerAttrNotify>()},
    {.number = 30});

}  // namespace
}  // namespace kite
