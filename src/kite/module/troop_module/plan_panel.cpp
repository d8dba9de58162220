#include "kite/kit/colors.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/name_box.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/module/troop_module/army_cells.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "kite/module/troop_module/side_page.h"
#include "kite/module/troop_module/stored_troops.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

// The saved plans: each takes the editor's troop, or gives its own to the editor.
class ArmyFangAnPanel final : public SidePage {
 public:
  explicit ArmyFangAnPanel(ArmySettingPage& editor)
      : SidePage(editor, "ArmyFangAnPanel", getLang("army_29")) {}

 private:
  NodeRef initUI() override { return _cells; }
  void doRefresh() override {
    _cells->removeChildren();
    for (std::int32_t index = 1; index <= savedPlans; ++index) _cells->add(cell(index));
  }

  NodeRef cell(std::int32_t index) {
    const auto* plan = the<ArmoryManager>().getFangAn(index);
    auto title =
        make<Label>(planName(index), look::bodyText(19, isEmptyPlan(index) ? COLOR_7 : COLOR_2));
    auto units = row({.gap = 4}, {});
    if (plan) {
      for (const auto& unit : plan->unitList) units->add(figureOf(unit.id, 38));
    }
    units->setVisible(!isEmptyPlan(index));

    // Only what the server keeps has a name.
    auto rename = look::roundButton("quill-ink", [index] {
      open(ArmyFangAnChangeMod{index, planName(index)});
    });
    rename->setName("rename")->setVisible(plan != nullptr);
    const auto use = [this, index] {
      unload();
      _editor.useFangAn(index);
    };
    return look::listRow(
        {grow(column({.gap = 2, .padding = {8, 0}, .across = Lie::Start}, {title, units})), rename,
         look::button(getLang("troop_1007"), [this, index] { onSaveBtnClick(index); },
                      {.kind = ButtonKind::Blue, .width = 96}),
         look::button(getLang("troop_1008"), use, {.width = 96})});
  }

  void onSaveBtnClick(std::int32_t index) {
    const auto save = [this, index] {
      unload();
      _editor.saveFangAn(index, planName(index));
    };
    if (isEmptyPlan(index)) return save();
    ask({.name = "ArmyFangAnCell.onSaveBtnClick",
         .text = getLang("troop_1010", planName(index)),
         .still = [this, life = life()] { return !life.expired() && isLoaded(); },
         .yes = save,
         .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
  }

  const BoxRef _cells = column({.gap = 8, .padding = 16, .across = Lie::Fill}, {});
};

class ArmyFangAnChangeModule final : public NameBox {
  void registerAll() override { closeOn<FormationRenameRsp>("ship_25"); }
  NameQuestion question() override {
    const auto& [index, name] = loadData<ArmyFangAnChangeMod>();
    return {.title = getLang("troop_1018"),
            .prompt = getLang("troop_1019"),
            .name = name,
            .send = [index = index](const std::string& typed) {
              the<ArmoryManager>().reqFormationRename(index, typed);
            }};
  }
};
const ModuleRow<ArmyFangAnChangeModule, ArmyFangAnChangeMod> table;

}  // namespace

std::unique_ptr<SidePage> planPanel(ArmySettingPage& editor) {
  return std::make_unique<ArmyFangAnPanel>(editor);
}

}  // namespace kite
