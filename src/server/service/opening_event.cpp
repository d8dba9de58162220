/*
 * Runs the event of the server's first days: goals that open day by day, a reward for each, and a
 * final reward that depends on how many were claimed. The goals are ordinary tasks whose progress
 * is translated into the event's own states by goals, which the list, the notices and the claims
 * share. Taking the final reward sets isOver, after which goals returns nothing. Waiting goals
 * must therefore be claimed before it.
 */
#include "kite/config/service/vip.h"
#include "kite/message/service/vip.h"
#include "server/answer.h"
#include "server/as_of.h"
#include "server/claims.h"
#include "server/open_days.h"
#include "server/service/task_progress.h"
#include "server/service/unclaimed.h"

// The goals of the server's first days, and the gold for how many of them were reached.
namespace server {
namespace {

constexpr std::int32_t daysToCollect = 7;  // after the final reward has become due

struct OpeningGoals {
  std::vector<std::int32_t> claimed;
  bool isOver = false;  // the final reward has been taken
};

// The last row of the table sets the day; an empty table gives 0.
std::int32_t finalDay() {
  const auto* highest = config<ZZjiangliCfg>().last();
  return highest ? highest->day : 0;
}

// With a final day of 7 the event runs while openDays is below 14.
bool isRunning(const Player& p) {
  return !p.read<OpeningGoals>().isOver && openDays(p.world) < finalDay() + daysToCollect;
}

TaskRecords goals(Player& p) {
  TaskRecords tasks;
  if (!isRunning(p)) return tasks;
  const auto day = openDays(p.world);
  for (const auto& goal : config<KfsjbCfg>()) {
    TaskRecord task = progressOf(p, taskConfig(goal.renwu));
    // A claim outranks progress. A finished task whose day hasn't come yet still shows as unmet.
    task.state = contains(p.read<OpeningGoals>().claimed, task.id)        ? OpeningState::Claimed
                 : task.state == TaskRecord::claimable && goal.day <= day ? OpeningState::Claimable
                                                                          : OpeningState::Unmet;
    tasks.push_back(task);
  }
  return tasks;
}

OpenSrvJinBiInfoRsp eventInfo(Player& p) {
  const auto day = openDays(p.world);
  // Moves from today to the final day: if today is day 100 and the third of the event, a final day
  // of 7 falls on day 104. Once that has passed, the seconds stay at 0.
  const double due = timeOn(dayOf(p.world) + finalDay() - day);
  return {.taskList = tellWhole(p, TaskList::Opening, goals(p)),
          .completedAmount = std::int32_t(p.read<OpeningGoals>().claimed.size()),
          .days = isRunning(p) ? day : 0,
          .finalRewardState = p.read<OpeningGoals>().isOver,
          .finalRewardSecs = {std::int64_t(std::max(0.0, std::ceil(due - p.world.now)))}};
}

OpenSrvReceiveRewardRsp claimGoal(Player& p, std::int32_t id) {
  const auto tasks = goals(p);
  const auto task = std::ranges::find(tasks, id, &TaskRecord::id);
  // Goals already claimed get past this check; claimOnce deals with them.
  if (task == tasks.end() || task->state == OpeningState::Unmet) refuse(Code::TaskNotDone);
  claimOnce(p.get<OpeningGoals>().claimed, id);
  for (const auto& goal : config<KfsjbCfg>())
    if (goal.renwu == id) giveAll(p, goal.reward);
  return {id};
}

// The final reward ends the event.
void claimFinalReward(Player& p) {
  const ZZjiangliCfg* best = nullptr;
  for (const auto& tier : config<ZZjiangliCfg>())
    if (tier.id <= std::ssize(p.read<OpeningGoals>().claimed)) best = &tier;
  if (!best) refuse(Code::RewardNotReached);
  p.get<OpeningGoals>().isOver = true;
  giveAll(p, best->reward);
}

const Feature openingEvent([] {
  answer<OpenSrvJinBiInfoReq>([](Player& p, auto&) { return eventInfo(p); });
  keepsTold(TaskList::Opening, goals,
            [](Player& p, auto changes) { p.push(OpenSrvTaskNotify{changes}); });
  answer<OpenSrvReceiveRewardReq>([](Player& p, auto& m) { return claimGoal(p, m.taskId); });
  answer<OpenSrvFinalRewardReq>([](Player& p, auto&) {
    if (p.read<OpeningGoals>().isOver) refuse(Code::RewardTaken);
    if (!isRunning(p) || openDays(p.world) < finalDay()) refuse(Code::RewardNotReached);
    // What still waits is claimed first, and counts.
    for (const auto& task : goals(p))
      if (task.state == OpeningState::Claimable) p.push(claimGoal(p, task.id));
    claimFinalReward(p);
    return OpenSrvFinalRewardRsp{};
  });
  lastsUntil(Lasting::Day, [](Player& p, double now) {
    if (p.read<OpeningGoals>().isOver) return;
    {
      // Looks at the event as of now, and only within this block. The goals below are judged by
      // the handler's own time again, as they would be empty for an event that has ended.
      const AsOf present(p.world, now);
      if (isRunning(p)) return;
    }
    // These claims come first because they count towards the final reward.
    for (const auto& task : goals(p))
      if (task.state == OpeningState::Claimable) claimGoal(p, task.id);
    wasGranted([&] { claimFinalReward(p); });
  });
});

}  // namespace
}  // namespace server
