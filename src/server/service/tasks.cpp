#include <set>

#include "kite/config/table_index.h"
#include "kite/rule/common.h"
#include "kite/rule/role/edition.h"
#include "kite/rule/role/role.h"
#include "kite/rule/service/task.h"
#include "server/answer.h"
#include "server/claims.h"
#include "server/login/language.h"
#include "server/service/assistant.h"
#include "server/service/merit.h"
#include "server/service/task_progress.h"
#include "server/service/unclaimed.h"

// The main chain with its branches, and the daily tasks.
namespace server {
namespace {

constexpr std::size_t mainTasksAtOnce = 3;

bool canBeDone(const Player& p, const RenWuCfg& task) {  // in the player's edition
  return hasDeed(languageOf(p.state()), task.deed, task.subject);
}

// A task that has been handed out stays open until it is claimed, whatever is added to the table.
struct TaskChain {
  std::vector<std::int32_t> open, claimed;
  std::vector<std::int32_t> reached;  // open ones whose goal may have been lost again since
};
struct DailyTasksDone {
  std::int32_t day = 0;
  std::vector<std::int32_t> tasks = {}, groups = {};
};

enum TaskGroup { MainChain, Branches, Daily, Other };

const TableIndex<RenWuCfg>::Rows& tasksOf(TaskGroup group) {
  static TableIndex<RenWuCfg> index{{.group =
                                         [](const RenWuCfg& task) {
                                           if (task.task_type == TaskType::Active)
                                             return Keys(Daily);
                                           return Keys(task.task_type == TaskType::Military ? Other
                                                       : isBranchTask(task) ? Branches
                                                                            : MainChain);
                                         },
                                     .order = taskOrder}};
  return index[Keys(group)];
}

// The chain goes on in its order as far as the player's level allows. Tasks that count the same
// thing come one after the other, and so do branch tasks with one text, such as those for chapters.
std::vector<std::int32_t> tasksToHandOut(const Player& p) {
  const auto& chain = p.read<TaskChain>();
  const std::set<std::int32_t> claimed(chain.claimed.begin(), chain.claimed.end());
  std::vector<std::int32_t> fresh;
  std::set<std::pair<std::string_view, std::int32_t>> mainLines;
  for (const auto* task : tasksOf(MainChain)) {
    if (claimed.contains(task->id) || !canBeDone(p, *task)) continue;
    if (mainLines.size() == mainTasksAtOnce || task->zhujue_lv > levelOf(p.role)) break;
    if (mainLines.emplace(task->deed, task->subject).second && !contains(chain.open, task->id))
      fresh.push_back(task->id);
  }
  if (!claimed.contains(std::int32_t(commonCfg("zhixiankaiqi")))) return fresh;
  std::set<std::string_view> lines;
  for (const auto* task : tasksOf(Branches)) {
    if (claimed.contains(task->id) || !canBeDone(p, *task) || !lines.insert(task->name).second)
      continue;
    if (task->zhujue_lv <= levelOf(p.role) && !contains(chain.open, task->id))
      fresh.push_back(task->id);
  }
  return fresh;
}

// Power falls with every lost battle, and a corps can be left. What was reached stays claimable.
TaskRecord recordOf(Player& p, const RenWuCfg& task) {
  if (contains(p.read<TaskChain>().reached, task.id))
    return {task.id, TaskRecord::claimable, task.target_value};
  const auto record = progressOf(p, task);
  if (record.state == TaskRecord::claimable && isReadFromState(task.deed))
    p.get<TaskChain>().reached.push_back(task.id);
  return record;
}

TaskRecords openTasks(Player& p) {
  for (const auto id : tasksToHandOut(p)) p.get<TaskChain>().open.push_back(id);
  TaskRecords tasks;
  for (const auto id : std::vector(p.read<TaskChain>().open))
    if (const auto* task = config<RenWuCfg>().find(id); task && canBeDone(p, *task))
      tasks.push_back(recordOf(p, *task));
  return tasks;
}

TaskCompleteRsp finish(Player& p, std::int32_t id) {
  auto& chain = p.get<TaskChain>();
  std::erase(chain.open, id);
  std::erase(chain.reached, id);
  claimOnce(chain.claimed, id);
  return {id};
}

TaskCompleteRsp claimTask(Player& p, std::int32_t id) {
  const auto& task = taskConfig(id);
  const bool isDone =
      contains(p.read<TaskChain>().open, id) && recordOf(p, task).state == TaskRecord::claimable;
  finish(p, id);
  if (!isDone) refuse(Code::TaskNotDone);
  giveAll(p, task.award);
  did(p, Deed::TaskDone, 1, task.task_type);
  return {id};
}

TaskRecords dailyTasks(Player& p) {
  const auto done = readToday<DailyTasksDone>(p);
  TaskRecords tasks;
  for (const auto* task : tasksOf(Daily)) {
    if (task->zhujue_lv > levelOf(p.role)) continue;
    auto& record = tasks.emplace_back(progressOf(p, *task, today(p.world)));
    // What can't be done any more is ticked off, so that the rest of its group earns the reward.
    if (contains(done.tasks, task->id) ||
        (record.state == TaskRecord::open && !hasWorkLeft(p, *task)))
      record.state = TaskRecord::claimed;
  }
  return tasks;
}

TaskActiveOneTaskRewardRsp claimDailyTask(Player& p, std::int32_t id) {
  const auto tasks = dailyTasks(p);
  const auto task = std::ranges::find(tasks, id, &TaskRecord::id);
  claimOnce(ofToday<DailyTasksDone>(p).tasks, id);
  if (task == tasks.end() || task->state != TaskRecord::claimable) refuse(Code::TaskNotDone);
  giveAll(p, taskConfig(id).award);
  did(p, Deed::TaskDone, 1, TaskType::Active);
  return {id};
}

TaskActiveRewardRsp claimGroup(Player& p, const TaskActiveRewardReq& request) {
  const auto* group = config<RWhuoyueCfg>().find(request.key);
  if (!group || levelOf(p.role) < activeTasksLevel) refuse(Code::RewardNotReached);
  for (const auto& task : dailyTasks(p)) {
    if (taskConfig(task.id).huoyue_style == group->id && task.state == TaskRecord::open)
      refuse(Code::RewardNotReached);
  }
  claimOnce(ofToday<DailyTasksDone>(p).groups, group->id);
  giveAll(p, group->award);
  return {group->id};
}

const Feature chain([] {
  answer<TaskInfoReq>([](Player& p, auto&) {
    return TaskInfoRsp{tellWhole(p, TaskList::Chain, openTasks(p)), lastMeritTier(p)};
  });
  keepsTold(TaskList::Chain, openTasks,
            [](Player& p, auto changes) { p.push(TaskInfoNotify{changes}); });
  answer<TaskCompleteReq>([](Player& p, auto& m) { return claimTask(p, m.id); });
  answer<TaskCheckCompleteReq>([](Player& p, auto& m) {
    return TaskCheckCompleteRsp{contains(p.read<TaskChain>().claimed, m.id)};
  });
  doesChore(Chore::Tasks, [](Player& p) {
    // A claimed task can hand out another one that is finished already.
    for (;;) {
      const auto tasks = openTasks(p);
      const auto next = std::ranges::find(tasks, TaskRecord::claimable, &TaskRecord::state);
      if (next == tasks.end()) return;
      p.push(claimTask(p, next->id));
    }
  });
  // task2 [ID]: passes over the main tasks before that one, or over all, without their rewards.
  command("task2", [](Player& p, const Words& words) {
    for (const auto* task : tasksOf(MainChain)) {
      if (task->id == words.numberOr(0, 0)) break;
      if (!contains(p.read<TaskChain>().claimed, task->id)) p.push(finish(p, task->id));
    }
  });
});

const Feature daily([] {
  answer<TaskActiveInfoReq>([](Player& p, auto&) {
    return TaskActiveInfoRsp{readToday<DailyTasksDone>(p).groups,
                             tellWhole(p, TaskList::Daily, dailyTasks(p))};
  });
  keepsTold(TaskList::Daily, dailyTasks,
            [](Player& p, auto changes) { p.push(TaskActiveInfoNotify{changes}); });
  answer<TaskActiveOneTaskRewardReq>(
      [](Player& p, auto& m) { return claimDailyTask(p, m.taskId); });
  answer<TaskActiveRewardReq>(claimGroup);
  doesChore(Chore::DailyTasks, [](Player& p) {
    for (const auto& task : dailyTasks(p))
      if (task.state == TaskRecord::claimable) p.push(claimDailyTask(p, task.id));
  });
  lastsUntil(Lasting::Day, [](Player& p, auto) {
    for (const auto& task : dailyTasks(p))
      if (task.state == TaskRecord::claimable) claimDailyTask(p, task.id);
    for (const auto& group : config<RWhuoyueCfg>()) wasGranted([&] { claimGroup(p, {group.id}); });
  });
});

}  // namespace
}  // namespace server
