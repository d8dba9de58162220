/*
 * Fills the two tabs of the task window. The campaign tab holds five inner lists, one with main
 * and branch tasks together and four by type; the daily tab shows the development panel, then each
 * group's reward followed by its tasks. Records come from TaskManager, the daily ones from its
 * active part, and claims return the same way. The row functions turn a record into a status and a
 * claim callback, and the messages listed at the window redraw it all.
 */
#include "kite/event/service/helper.h"
#include "kite/event/service/task.h"
#include "kite/kit/screen/main_icon.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/task_manager.h"
#include "kite/message/service/assistant.h"
#include "kite/module/data_window.h"
#include "kite/module/node_page.h"
#include "kite/module/service_module/tasks/development.h"
#include "kite/module/service_module/tasks/task_row.h"

namespace kite {
namespace {

using namespace engine;

TaskManager& tasks() { return the<TaskManager>(); }

// A task without a configured row is still shown, tagged as a main task.
NodeRef chainRow(const TaskRecord& task) {
  const auto* config = TaskManager::getTaskCfg(task.id);
  return taskRow({.id = task.id,
                  .progress = task.curVal,
                  .status = task.state == TaskRecord::claimable ? Claim::Ready : Claim::Unmet,
                  .claim = [id = task.id] { tasks().reqTaskComplete(id); },
                  .tag = config && isBranchTask(*config) ? "task_branch" : "task_main"});
}

// Puts claimable tasks first and otherwise keeps the order, main before branch. With main tasks A
// and B and branch task C, of which B and C are claimable, the result is B, C, A. It sorts its own
// copy, so the manager's lists stay untouched.
std::vector<TaskRecord> mainAndBranchTasks() {
  auto all = tasks().getTaskInfoArr();
  std::ranges::copy(tasks().getBranchTaskList(), std::back_inserter(all));
  std::ranges::stable_partition(all,
                                [](auto& task) { return task.state == TaskRecord::claimable; });
  return all;
}

std::unique_ptr<BasePage> chainPage() {
  std::vector<Tab> lists{{"task_all", listPage(mainAndBranchTasks, chainRow, "task_none")}};
  int index = 0;
  for (const char* label : {"task_build", "task_role", "task_resource", "task_search"}) {
    // The index goes up inside the capture, so each list keeps its own number, from 1 for
    // "task_build" to 4 for "task_search". The order of the labels is therefore tied to the types
    // getTaskViewInfo expects.
    const auto ofType = [index = ++index] { return tasks().getTaskViewInfo(index); };
    lists.push_back({label, listPage(ofType, chainRow, "task_none")});
  }
  return std::make_unique<TabHost>(std::move(lists), look::TabsStyle{.height = 44});
}

NodeRef dailyRow(const TaskRecord& task) {
  const RenWuCfg& config = *TaskManager::getTaskCfg(task.id);
  // Stays null for a task that is open. Otherwise it becomes a padlock with the level from
  // zhujue_lv, handed to the row as its button.
  NodeRef locked;
  if (!ActiveTasks::checkTaskOpen(config)) {
    locked = column({.gap = 4, .width = 116},
                    {brassIcon("padlock", 30),
                     make<Label>(getLang("task_fromLevel", config.zhujue_lv), look::quietText())});
  }
  return taskRow({.id = task.id,
                  .progress = task.curVal,
                  .status = task.state == TaskRecord::claimable ? Claim::Ready
                            : task.state == TaskRecord::claimed ? Claim::Done
                                                                : Claim::Unmet,
                  .claim = [id = task.id] { tasks().active.reqTaskActiveOneTaskRewardReq(id); },
                  .button = locked});
}

NodeRef groupReward(const RWhuoyueCfg& group) {
  // Below activeTasksLevel the group's reward counts as unmet, and its state is not asked for at
  // all.
  const bool isOpen = the<RoleManager>().getLevel() >= activeTasksLevel;
  const Claim status = isOpen ? tasks().active.checkActiveRewardState(group.id) : Claim::Unmet;
  return look::listRow(
      {grow(row({.padding = {8, 0}, .along = Align::Start},
                {make<Label>(getLang("task_groupReward"), look::bodyText(18, COLOR_5))})),
       rewards(group.award, {.side = 56, .gap = 6, .got = status == Claim::Done}),
       claimButton(status, [id = group.id] { tasks().active.reqTaskActiveRewardReq(id); })},
      status == Claim::Ready ? look::picture::RowKind::New : look::picture::RowKind::Normal, 76);
}

// Groups follow the order of their table. One without active tasks still shows its heading and
// reward.
NodeRef dailyContent() {
  Nodes parts;
  for (const auto& group : config<RWhuoyueCfg>()) {
    parts.push_back(look::sectionHead(getLang(group.name)));
    parts.push_back(groupReward(group));
    for (const auto& task : tasks().active.getActiveTasks(group.id))
      parts.push_back(dailyRow(task));
  }
  return column({.along = Align::Start, .across = Align::Fill},
                {developmentPanel(), section(std::move(parts))});
}

// ActivityPaceNotify is listed for the sake of developmentPanel, which sits in the daily tab and
// has no refresh of its own.
const auto window = dataWindow<TaskMod>(
    {.title = "task_title",
     .tabs = {{"task_tabCampaign", chainPage}, {"task_tabDaily", scrollPage(dailyContent)}},
     .refreshOn = messages<EventName::UPDATE_MAIN_TASK_INFO, TaskActiveInfoRsp,
                           TaskActiveInfoNotify, TaskActiveRewardRsp, TaskActiveOneTaskRewardRsp,
                           ActivityPaceNotify, EventName::TASK_UPDATE_STACK>()},
    {.number = 701});
const MainEntry<TaskMod> entry{{.name = "task_title",
                                .icon = "checklist",
                                .place = MainPlace::Side,
                                .order = 30,
                                .light = Color::hex(0x9BE58B)}};

}  // namespace
}  // namespace kite
