#include "kite/event/service/helper.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/jump.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/service/helper_manager.h"
#include "kite/module/dialog_module.h"
#include "look/widgets/button.h"
#include "look/widgets/item.h"

namespace kite {

using namespace engine;

// What can be done to get something, with the ways there.
class HelperModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("helper_title"));
    std::vector<NodeRef> rows;
    const auto& asked = loadData<HelperMod>();
    for (const auto* advice : the<HelperManager>().getAdvice(asked.funType))
      rows.push_back(adviceRow(*advice));
    if (rows.empty()) rows.push_back(make<Label>(getLang("helper_none"), look::quietText()));
    if (asked.itemId != 0) rows.insert(rows.begin(), shortage({asked.itemId, asked.needed}));
    return column({.gap = 8, .padding = 16, .across = Lie::Fill}, std::move(rows));
  }
  NodeRef adviceRow(const newxiaozhushouCfg& advice) {
    const Jump jump{.building = advice.building,
                    .level = advice.level,
                    .module = advice.module,
                    .loadData = {{"index", advice.index}}};
    const auto leave = [this, jump] {
      if (go(jump)) close();
    };
    return infoRow({.left = look::item(1, advice.icon),
                    .title = getLang(advice.name),
                    .text = getLang(advice.text),
                    .right = advice.module == 0
                                 ? nullptr
                                 : look::button(getLang("kit_go"), leave,
                                                {.kind = look::ButtonKind::Blue, .width = 96})});
  }
};
const ModuleRow<HelperModule, HelperMod> row{{.number = 18}};

}  // namespace kite
