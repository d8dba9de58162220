/*
 * Lists chains of tasks, shows one chain with its tasks, and celebrates the completion of the
 * commander's own. How a chain looks follows from whether it is open, begun and complete. A row in
 * the list opens the sheet of its chain, whose button sends the request to begin or to finish it.
 * The list and the sheet hold no state of their own: answers and changes to the player or the bag
 * refresh both, and their content is built anew from the manager.
 */
#include "engine/sprite.h"
#include "kite/config/table_index.h"
#include "kite/event/commander/commander.h"
#include "kite/event/main/guide.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/parts/window_parts.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/commander/commander_tupo_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/module/celebration.h"
#include "kite/module/data_window.h"
#include "kite/module/node_page.h"
#include "kite/module/sheet_window.h"
#include "kite/module/showcase.h"
#include "kite/module/step_window.h"
#include "look/scenery/officer.h"
#include "look/widgets/bar.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

// The chains of tasks beyond the highest level.
namespace kite {
namespace {

using namespace engine;

// Without a positive openlv there is no level to name, so a general text takes its place.
std::string whatOpens(const TupoOpenCfg& chain) {
  return chain.openlv > 0 ? getLang("commander_10252", chain.openlv)
                          : getLang("breakthrough_atTop");
}

NodeRef chainRow(const TupoOpenCfg& row) {
  const auto& manager = the<CommanderTuPoManager>();
  const auto chain = Chain(row.id);
  const bool isOpen = isChainOpen(chain, role());
  auto icon = look::item(5, row.icon);
  setGray(*icon, !isOpen);
  auto go = look::button(getLang("bag_btn_goto"), [id = row.id] { open(TuPoTaskMod{id}); },
                         {.kind = look::ButtonKind::Blue, .width = 110});
  // The dot calls the player when there is something to press on the sheet: begin or finish.
  go->badge().setDot(manager.canBegin(chain) || manager.isCanFinishByTaskType(chain));
  NodeRef right = isOpen ? NodeRef(go) : brassIcon("padlock", 36);
  // Comes after the choice above, as a complete chain shows its text in place of button or
  // padlock.
  if (manager.getTaskStateByType(chain))
    right = make<Label>(getLang("breakthrough_complete"), look::bodyText(18, COLOR_2));
  return infoRow({.left = icon,
                  .title = getLang(row.name),
                  .text = isOpen ? getLang(row.text) : colored(whatOpens(row), COLOR_6),
                  .right = right});
}

// Once his own chain is complete, the commander rises again and again.
NodeRef ownBreakthrough() {
  const auto level = role().SilingDengJi;
  // The row of the next level holds the cost: at level 3, row 4 is looked up and the line shows 3
  // and 4. No such row means the last level is reached.
  const auto* next = config<RenwuTupoCfg>().find(level + 1);
  if (!the<CommanderTuPoManager>().getTaskStateByType(Chain::Commander)) return nullptr;
  if (!next) return note(getLang("breakthrough_last"));
  const Step step{.lines = {attributeLine(getLang("breakthrough_level"), std::to_string(level),
                                          std::to_string(level + 1), {}, "star-medal"),
                            note(getLang(CommanderTuPoManager::hasChain(Chain::Talents)
                                             ? "breakthrough_gives"
                                             : "breakthrough_counts"))},
                  .needs = needsOf(next->cost)};
  return look::panel({.padding = 16, .across = Align::Fill},
                     {stepPart(step, "breakthrough_rise",
                               [] { the<CommanderTuPoManager>().reqCommandTuPoUpgradeReq(); })},
                     look::picture::PanelKind::Brackets);
}

NodeRef allChains() {
  // Static, so the index is made once and not on each refresh. Hidden rows are left out and the
  // rest run by openlv.
  static TableIndex<TupoOpenCfg> listed{
      {.order = &TupoOpenCfg::openlv, .only = [](auto& row) { return row.hide != 1; }}};
  // May begin with an empty entry, as ownBreakthrough returns null until its chain is complete.
  Nodes rows{ownBreakthrough()};
  for (const auto* chain : listed[0])
    if (CommanderTuPoManager::hasChain(Chain(chain->id))) rows.push_back(chainRow(*chain));
  return section(std::move(rows));
}

// Tasks before the present one are done, those after it not begun.
NodeRef taskRow(const TupoTaskCfg& task) {
  const auto* deed = deedOf(task.id);
  if (!deed) return nullptr;
  const auto& manager = the<CommanderTuPoManager>();
  const auto* progress = manager.getTaskProInfo(Chain(task.type));
  // Stays null while the manager has no progress for the chain, so that no task counts as present.
  const auto* present = progress ? config<TupoTaskCfg>().find(progress->keyId) : nullptr;
  // A complete chain marks all its tasks as done, even if no progress is left to compare with. In
  // a running one with task 3 present, 1 and 2 are done.
  const bool isDone =
      manager.getTaskStateByType(Chain(task.type)) || (present && task.num < present->num);
  // Progress may overshoot: 14 of 10 is shown as 10 of 10. The comparison is by address, so task
  // must be the table's own row; a copy would never be the present one.
  const auto value = isDone             ? deed->canshu
                     : present == &task ? std::min(progress->curVal, deed->canshu)
                                        : 0;
  auto lines =
      column({.gap = 6, .across = Align::Fill},
             {richText(getLang(deed->renwudesc, deed->canshu), look::bodyText()),
              look::bar({}, double(value), double(deed->canshu), outOf(value, deed->canshu))});
  // A present task that has reached its goal keeps the bullseye but loses the button.
  const bool isOpen = present == &task && value < deed->canshu;
  return look::listRow(
      {brassIcon(isDone             ? "check-mark"
                 : present == &task ? "bullseye"
                                    : "padlock",
                 40),
       grow(lines), isOpen ? activity::wayButton(activity::wayOf(*deed), 110) : nullptr},
      present == &task ? look::picture::RowKind::New : look::picture::RowKind::Normal, 84);
}

NodeRef nextStep(const TupoOpenCfg& row) {
  const auto& manager = the<CommanderTuPoManager>();
  const auto chain = Chain(row.id);
  // Four cases in order: complete gives nothing, not begun and closed gives the condition, not
  // begun and open the begin button, and a running chain the finish button, grey until it can be
  // finished.
  if (manager.getTaskStateByType(chain)) return nullptr;
  if (!manager.getTaskIsActivityByType(chain)) {
    if (!isChainOpen(chain, role())) return condition(whatOpens(row), false);
    return wideButton("breakthrough_begin",
                      [chain] { the<CommanderTuPoManager>().reqCommandTuPoActiveTaskReq(chain); });
  }
  auto finish = wideButton("breakthrough_finish", [chain] {
    the<CommanderTuPoManager>().reqCommandTuPoTaskCompletedReq(chain);
  });
  finish->setGray(!manager.isCanFinishByTaskType(chain));
  return finish;
}

NodeRef chainSheet(const TuPoTaskMod& mod) {
  const auto* chain = config<TupoOpenCfg>().find(mod.index);
  if (!chain) return nullptr;
  Nodes parts{presented(5, look::item(5, chain->icon, {}, 120), getLang(chain->name)),
              note(getLang(chain->text))};
  for (const auto* task : tasksOf(Chain(mod.index))) parts.push_back(taskRow(*task));
  parts.push_back(row({nextStep(*chain)}));
  return sheet(std::move(parts));
}

void askForTask(const TuPoTaskMod& mod) {
  auto& manager = the<CommanderTuPoManager>();
  const auto chain = Chain(mod.index);
  // Only a chain that has begun and is not complete has a present task to ask about.
  if (manager.getTaskIsActivityByType(chain) && !manager.getTaskStateByType(chain))
    manager.reqCommandTuPoTaskReq(chain);
}

// Used by both windows, so it must stay above them: constants of a file are initialised in the
// order they stand.
const auto changes = messages<CommandTuPoTaskListRsp, CommandTuPoTaskRsp,
                              CommandTuPoTaskCompletedRsp, PlayerAttrNotify, BagChangeNotify>();

const auto overview = dataWindow<TuPoDetailTaskMod>(
    {.title = "breakthrough_title",
     .tabs = {{.label = "breakthrough_title",
               .page = scrollPage(allChains),
               .chosen = [] { the<CommanderTuPoManager>().reqCommandTuPoTaskListReq(); }}},
     .refreshOn = changes});
const auto tasks = sheetWindow<TuPoTaskMod>({.title = "breakthrough_chain",
                                             .content = chainSheet,
                                             .refreshOn = changes,
                                             .opened = askForTask});

}  // namespace

// The commander's own chain is complete. Its guide follows when the player has seen it.
class RoleTuPoSuccessModule final : public CelebrationModule {
  std::optional<Celebration> celebration() const override {
    return Celebration{.quality = 6,
                       .picture = make<Sprite>(look::officerBust(int(role().touXiang), 420)),
                       .title = getLang("breakthrough_done"),
                       .name = role().jueSeMing,
                       .text = getLang("breakthrough_commander_text")};
  }
  void doUnLoad(Reopen reopen) override {
    // The window unloads first and the guide is started after it. A guideId of 0 starts none.
    CelebrationModule::doUnLoad(reopen);
    if (const auto guide = loadData<RoleTuPoSuccessMod>().guideId)
      dispatchEvent(EventName::ADD_GUIDE{.id = guide, .checkComplete = true});
  }
};
const ModuleRow<RoleTuPoSuccessModule, RoleTuPoSuccessMod> success{
    {.onLayer = ALERT_LAYER, .audioId = 3073}};

}  // namespace kite
