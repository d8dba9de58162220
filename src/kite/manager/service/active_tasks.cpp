/*
 * Keeps the server's records of the daily tasks and the groups already claimed, and works out from
 * them the lists, the state of each group's reward and the count on the task window. RenWuCfg says
 * which tasks exist, the records only how far they are. Handlers change the session first and
 * recount last, so that the count told is the new one.
 */
#include "kite/manager/service/active_tasks.h"

#include "kite/event/event_name.h"
#include "kite/event/service/task.h"
#include "kite/kit/screen/gain.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/helper_manager.h"

namespace kite {

// The id must have a row in RenWuCfg, since the result of find() is used unchecked. Ids from
// getActiveTasks() come from that table.
static bool isOpenTask(const TaskRecord& task) {
  return ActiveTasks::checkTaskOpen(*config<RenWuCfg>().find(task.id));
}

void ActiveTasks::registerAll() {
  const auto recount = [this] {
    if (the<RoleManager>().getLevel() >= activeTasksLevel) tellCount();
  };
  on<TaskActiveInfoRsp>(
      merge(_session->tasks, &TaskActiveInfoRsp::taskActiveList),
      [this](auto& list) {
        _session->claimedGroups.insert(list.rewardList.begin(), list.rewardList.end());
      },
      recount);
  on<TaskActiveInfoNotify>(merge(_session->tasks, &TaskActiveInfoNotify::info), recount);
  on<TaskActiveRewardRsp>(received(), insert(_session->claimedGroups, &TaskActiveRewardRsp::key),
                          recount, tip("common_10009"));
  on<TaskActiveOneTaskRewardRsp>(received(),
                                 patch(_session->tasks, &TaskActiveOneTaskRewardRsp::taskId,
                                       [](auto& task, auto&) { task.state = TaskRecord::claimed; }),
                                 recount, tip("common_10009"));
  // The answers are merged into what is there, so without a fresh session yesterday's claimed
  // groups would still count as claimed. The request at midnight fills it again.
  on<TimeTriggerNotify>([this](auto& time) {
    if (time.hours == 0) _session.renew();
  });
  askAt(When::Entry, TaskActiveInfoReq{});
  askAt(When::Midnight, TaskActiveInfoReq{});
}

bool ActiveTasks::checkTaskOpen(const RenWuCfg& task) {
  return the<RoleManager>().getLevel() >= task.zhujue_lv;
}

std::vector<TaskRecord> ActiveTasks::getActiveTasks(std::int32_t group) const {
  std::vector<TaskRecord> tasks;
  for (const auto& row : config<RenWuCfg>()) {
    if (row.task_type != TaskType::Active || (group != 0 && row.huoyue_style != group)) continue;
    const auto* record = getActiveTaskInfo(row.id);
    // A task that the server has not mentioned is listed with a default record, so the window can
    // show it.
    tasks.push_back(record ? *record : TaskRecord{row.id});
  }
  // The ranks are 1 claimable, 2 in progress, 3 claimed and 4 locked; within a rank the order of
  // the table stays. A task with a record is ranked by its state, whatever the player's level.
  std::ranges::stable_sort(tasks, {}, [this](const TaskRecord& task) {
    if (!getActiveTaskInfo(task.id) && !isOpenTask(task)) return 4;
    return task.state == TaskRecord::claimable ? 1 : task.state == TaskRecord::claimed ? 3 : 2;
  });
  return tasks;
}

Claim ActiveTasks::checkActiveRewardState(std::int32_t group) const {
  if (_session->claimedGroups.contains(group)) return Claim::Done;
  // Tasks above the player's level don't hold the group back, and the others need not be claimed
  // yet: of five tasks with one locked, four claimable ones are enough.
  const bool allDone = std::ranges::all_of(getActiveTasks(group), [](const TaskRecord& task) {
    return !isOpenTask(task) || task.state == TaskRecord::claimable ||
           task.state == TaskRecord::claimed;
  });
  return allDone ? Claim::Ready : Claim::Unmet;
}

int ActiveTasks::getActiveRewardsNum() const {
  if (the<RoleManager>().getLevel() < activeTasksLevel) return 0;
  // Two claimable tasks and one group that is ready make 3.
  const auto tasks = std::ranges::count_if(getActiveTasks(), [](const TaskRecord& task) {
    return task.state == TaskRecord::claimable && isOpenTask(task);
  });
  int groups = 0;
  for (const auto& group : config<RWhuoyueCfg>())
    groups += checkActiveRewardState(group.id) == Claim::Ready;
  return int(tasks) + groups;
}

void ActiveTasks::tellCount() const {
  dispatchEvent(EventName::TAB_MODULE_SET_UNREAD{
      typeName<TaskMod>(), 2,
      getActiveRewardsNum() + the<HelperManager>().getDevelopRewardCount()});
}

}  // namespace kite
