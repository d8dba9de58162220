/*
 * Keeps the server's task records for one login and derives everything else from them: the sorted
 * lists, the badge and the task on the main screen. Each change of the records ends in recount(),
 * which sends the badge and redraws the main screen. Records without a config row never get in, so
 * the texts and the sorting can rely on one. Tapping the shown task either claims it or jumps to
 * where it is done.
 */
#include "kite/manager/service/task_manager.h"

#include "kite/event/event_name.h"
#include "kite/event/main/guide.h"
#include "kite/event/role/settings.h"
#include "kite/event/service/task.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/screen/gain.h"
#include "kite/manager/main/main_manager.h"
#include "kite/manager/role/install_manager.h"
#include "kite/manager/service/task_jump.h"
#include "kite/message/role/option.h"
#include "kite/rule/common.h"

namespace kite {

constexpr std::int32_t quickTaskId = 40011106, quickTaskGuide = 1090;
constexpr std::int32_t claimSound = 3051;

// With an `about` text, that text fills the first gap of the name and the target the second;
// without one the target comes first.
std::string taskText(const RenWuCfg& task) {
  const auto target = formatNumber(double(task.target_value));
  return task.about.empty() ? getLang(task.name, target)
                            : getLang(task.name, getLang(task.about), target);
}

void TaskManager::registerAll() {
  on<TaskInfoRsp>([this](auto& list) { store(list.taskList); });
  on<TaskInfoNotify>([this](auto& push) {
    for (const auto& task : push.taskList) {
      // Only a push starts this guide, not the full list, and only while the task is unfinished
      // and quick tasks are switched on.
      if (task.id == quickTaskId && task.state != TaskRecord::claimable && getQuickTaskOpen())
        dispatchEvent(EventName::ADD_GUIDE{quickTaskGuide});
    }
    store(push.taskList);
  });
  on<TaskCompleteRsp>(received(), [this](auto& done) {
    // The task has to go before recount(), or the badge and the main screen would still show it as
    // claimable.
    _session->tasks.erase(done.id);
    // Or-ing keeps a flag that is already set when some other task is completed later.
    _session->worldTask |= done.id == GameDef::GOTO_WORLD_TASK_ID;
    _session->branchTask |= done.id == commonCfg("zhixiankaiqi");
    recount();
  });
  on<TaskCheckCompleteRsp>(
      [this](auto& answer) { _session->worldTask = _session->branchTask = answer.state != 0; });
  on<SystemOptionInfoRsp>([this] { showOnMainScreen(); });
  on<EventName::SHOW_QUICK_TASK>([this] { showOnMainScreen(); });
  askAt(When::Midnight, TaskInfoReq{});
}

bool TaskManager::getQuickTaskOpen() { return the<InstallManager>().isOn(PlayerOption::QuickTask); }

void TaskManager::store(const std::vector<TaskRecord>& records) {
  // Records are checked one by one, so an unknown id is logged and skipped while the others still
  // get in.
  for (const auto& record : records) {
    if (getTaskCfg(record.id))
      _session->tasks.merge({record});
    else
      engine::logLine("There is no task " + std::to_string(record.id));
  }
  recount();
}

void TaskManager::recount() {
  dispatchEvent(EventName::TAB_MODULE_SET_UNREAD{typeName<TaskMod>(), 1, getRewardsNum()});
  dispatchEvent(EventName::UPDATE_MAIN_TASK_INFO{});
  showOnMainScreen();
}

void TaskManager::showOnMainScreen() {
  auto tasks = getTaskInfoArr();
  // Branch tasks get their turn only when no main task is left. An empty MainTask is passed on
  // when there is nothing to show or the option is off.
  if (tasks.empty()) tasks = getBranchTaskList();
  if (tasks.empty() || !getQuickTaskOpen()) return the<MainManager>().showTask({});
  const TaskRecord task = tasks.front();
  // Copied because the tap handler keeps the row and runs later, after the local lists are gone.
  const RenWuCfg row = *getTaskCfg(task.id);
  const bool isDone = task.state == TaskRecord::claimable;
  MainTask shown{
      .text = colored(taskText(row), isDone ? COLOR_2 : COLOR_1),
      .done = std::min(task.curVal, row.target_value),
      .total = row.target_value,
      .button = getLang(isDone ? "common_10001" : "kit_go"),
      .tapped = [this, row, isDone] { isDone ? reqTaskComplete(row.id) : gotoHandler(row); }};
  if (!row.award.empty()) shown.reward = row.award.front();
  the<MainManager>().showTask(std::move(shown));
}

std::vector<TaskRecord> TaskManager::tasksWhere(
    const std::function<bool(const RenWuCfg&)>& fits) const {
  return _session->tasks.view(
      [&](const TaskRecord& task) {
        const auto* row = getTaskCfg(task.id);
        return row && fits(*row);
      },
      [](const TaskRecord& task) {
        // False sorts before true, so claimable tasks lead; then come taskOrder and the id, which
        // settles ties. The row may be dereferenced because the filter above has already found it.
        return std::tuple(task.state != TaskRecord::claimable, taskOrder(*getTaskCfg(task.id)),
                          task.id);
      });
}

std::vector<TaskRecord> TaskManager::getTaskInfoArr() const {
  return tasksWhere(std::not_fn(isBranchTask));
}

std::vector<TaskRecord> TaskManager::getBranchTaskList() const { return tasksWhere(isBranchTask); }

std::vector<TaskRecord> TaskManager::getTaskViewInfo(int index) const {
  // An index outside 1 to 3 falls back to the search tasks.
  const std::int32_t type = index >= 1 && index <= 3 ? index : TaskType::Search;
  return tasksWhere([type](const RenWuCfg& row) { return row.task_type == type; });
}

// Counts over main and branch tasks alike, leaving out the type that is marked as uncounted.
int TaskManager::getRewardsNum() const {
  const auto counted = tasksWhere([](auto& row) { return row.task_type != TaskType::Uncounted; });
  return int(std::ranges::count(counted, TaskRecord::claimable, &TaskRecord::state));
}

void TaskManager::reqTaskComplete(std::int32_t id) {
  // The sound belongs to a request that requestOnce() accepted; a refused one stays silent.
  if (requestOnce<TaskCompleteRsp>(TaskCompleteReq{id}, id))
    the<AudioManager>().playAudio(claimSound);
}

const ManagerRow<TaskManager> taskManagerRow;

}  // namespace kite
