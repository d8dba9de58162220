/*
 * Lists the saved plans for saving, using and renaming, and holds the name box that does the
 * renaming. The rename button opens the box, send() passes the typed name to the matching manager,
 * and the FormationRenameRsp that answers closes the box and reaches the panel, which keeps the
 * name and redraws. The same box also renames loadouts and crystal presets, told apart by
 * fangAnType.
 */
#include "kite/kit/colors.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/name_box.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/equip/commander_equip_manager.h"
#include "kite/manager/ship/yuan_jing_factory_manager.h"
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
      : SidePage(editor, "ArmyFangAnPanel", getLang("army_29"), Close::OutsideTap) {}

 private:
  void registerAll() override {
    on<FormationRenameRsp>([this](auto& named) { _renamed[named.idx] = named.name; },
                           [this] { refresh(); });
  }

  // The server keeps no name for an empty slot, so the panel does until the slot is saved.
  std::string shownName(std::int32_t index) const {
    return _renamed.contains(index) ? _renamed.at(index) : planName(index);
  }

  NodeRef initUI() override { return _cells; }
  void doRefresh() override {
    // The rows are made anew on each refresh; without this the new ones would be added below the
    // old.
    _cells->removeChildren();
    for (std::int32_t index = 1; index <= savedPlans; ++index) _cells->add(cell(index));
  }

  NodeRef cell(std::int32_t index) {
    const auto* plan = the<ArmoryManager>().getFangAn(index);
    auto title =
        make<Label>(shownName(index), look::bodyText(19, isEmptyPlan(index) ? COLOR_7 : COLOR_2));
    auto units = row({.gap = 4}, {});
    // The plan may be null. The title copes with that, since isEmptyPlan() and planName() then go
    // by a blank plan.
    if (plan) {
      for (const auto& unit : plan->unitList) units->add(figureOf(unit.id, 38));
    }
    units->setVisible(!isEmptyPlan(index));

    // Starts from the name kept here or given by the player and not from shownName(), so a plan
    // that nobody has named offers an empty field instead of the default wording.
    auto rename = look::roundButton("quill-ink", [this, index] {
      open(ArmyFangAnChangeMod{index,
                               _renamed.contains(index) ? _renamed.at(index) : givenName(index)});
    });
    rename->setName("rename");
    // The panel closes first, so that the editor has had its sideClosed() before the plan is put
    // to use.
    const auto use = [this, index] {
      unload();
      _editor.useFangAn(index);
    };
    return look::listRow(
        {grow(column({.gap = 2, .padding = {8, 0}, .across = Align::Start}, {title, units})),
         rename,
         look::button(getLang("troop_1007"), [this, index] { onSaveBtnClick(index); },
                      {.kind = ButtonKind::Blue, .width = 96}),
         look::button(getLang("troop_1008"), use, {.width = 96})});
  }

  // An empty plan has no troop to lose and is overwritten at once; for others the player is asked.
  // The troop is saved under shownName(), so a name kept in _renamed goes with it.
  void onSaveBtnClick(std::int32_t index) {
    const auto save = [this, index] {
      unload();
      _editor.saveFangAn(index, shownName(index));
    };
    if (isEmptyPlan(index)) return save();
    // The question is silenced for each plan by itself, since "Save" stands beside "Use". The one
    // about an empty troop always comes.
    const bool isAnyPlaced = _editor.troop().canAttack();
    // The still test looks at life before isLoaded(), because the panel must not be touched once
    // life has expired.
    ask({.name = "ArmyFangAnCell.onSaveBtnClick/" + std::to_string(index),
         .text = getLang(isAnyPlaced ? "troop_1010" : "troop_plan_empty_ask", shownName(index)),
         .still = [this, life = life()] { return !life.expired() && isLoaded(); },
         .yes = save,
         .noShowTip = isAnyPlaced ? AlertNoShowTips::NO_TIP_TODAY : AlertNoShowTips::NONE});
  }

  std::map<std::int32_t, std::string> _renamed;
  const BoxRef _cells = column({.gap = 8, .padding = 16, .across = Align::Fill}, {});
};

class ArmyFangAnChangeModule final : public NameBox {
  using Mod = ArmyFangAnChangeMod;

  void registerAll() override {
    closeOn<FormationRenameRsp, CmderEquipFormationRenameRsp, CrystalRenameRsp>("ship_25");
  }

  // Loadouts and crystal presets share the commander wording, while a length limit is set here for
  // loadouts alone. bind_front copies wanted, so send() has its data without referring to the
  // module.
  NameQuestion question() override {
    const auto& wanted = loadData<Mod>();
    const bool isPlan = wanted.fangAnType == Mod::Plan;
    NameQuestion asked{.title = getLang(isPlan ? "troop_1018" : "commander_10132"),
                       .prompt = getLang(isPlan ? "troop_1019" : "commander_10161"),
                       .name = wanted.name,
                       .send = std::bind_front(send, wanted)};
    if (wanted.fangAnType == Mod::Loadout) asked.longest = longestLoadoutName;
    return asked;
  }

  // An unchanged name gets a tip and no request. Whatever is neither a loadout nor a crystal
  // preset goes to the armory as a plan.
  static void send(const Mod& wanted, const std::string& typed) {
    if (typed == wanted.name) return showTip("guide_10");
    if (wanted.fangAnType == Mod::Loadout)
      return the<CommanderEquipManager>().reqCmderEquipFormationRenameReq(wanted.index, typed);
    if (wanted.fangAnType == Mod::CrystalPreset)
      return the<YuanJingFactoryManager>().reqCrystalRenameReq(wanted.index, typed);
    the<ArmoryManager>().reqFormationRename(wanted.index, typed);
  }
};
const ModuleRow<ArmyFangAnChangeModule, ArmyFangAnChangeMod> table;

}  // namespace

std::unique_ptr<SidePage> planPanel(ArmySettingPage& editor) {
  return std::make_unique<ArmyFangAnPanel>(editor);
}

}  // namespace kite
