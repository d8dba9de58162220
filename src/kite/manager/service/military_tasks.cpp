/*
 * Tracks the daily military tasks, the weekly chests and the daily merit tiers from the server's
 * messages. Full answers replace the session's data, while pushes and claim answers change single
 * entries and then announce that the rewards may have changed. What can be claimed is not stored:
 * claimOf and the chest tracks work it out from the session and the config tables at each call.
 */
#include "kite/manager/service/military_tasks.h"

#include "kite/event/service/task.h"
#include "kite/kit/screen/gain.h"
#include "kite/manager/role/role_manager.h"

namespace kite {

void MilitaryTasks::registerAll() {
  const auto tellChange = [] { dispatchEvent(EventName::ARMY_TASK_REWARD_CHANGE{}); };
  on<DailyMTaskListRsp>(replace(_session->tasks, &DailyMTaskListRsp::taskList),
                        set(_session->weekNum, &DailyMTaskListRsp::weekNum), [this](auto& list) {
                          // The answer lists the chests anew, so those of an earlier week must not
                          // stay in the set.
                          _session->claimedChests.clear();
                          for (const auto& chest : list.weekStatusList)
                            _session->claimedChests.insert(chest.key);
                        });
  on<DailyMTaskRewardRsp>(received(), set(_session->weekNum, &DailyMTaskRewardRsp::weekNum),
                          patch(_session->tasks, &DailyMTaskRewardRsp::id,
                                [](auto& task, auto&) { task.state = TaskRecord::claimed; }),
                          tellChange);
  on<DailyMTaskNotify>(&MilitaryTasks::onChange, tellChange);
  on<WeekMTaskRewardRsp>(
      received(), [this](auto& claim) { _session->claimedChests.insert(claim.changeData.key); },
      tellChange);

  on<TaskInfoRsp>(set(_session->lastMeritTier, &TaskInfoRsp::jungongReward));
  on<JungongRewardRsp>(received(), tip("militaryExploit_1002"),
                       set(_session->lastMeritTier, &JungongRewardRsp::rewardVal));
  // Merit is counted by the day. At hour 0 the last claimed tier goes back to 0, or yesterday's
  // claims would still mark today's tiers.
  on<TimeTriggerNotify>([this](auto& time) {
    if (time.hours == 0) _session->lastMeritTier = 0;
  });
  askAt(When::Entry, DailyMTaskListReq{});
  askAt(When::Midnight, DailyMTaskListReq{});
}

void MilitaryTasks::onChange(DailyMTaskNotify& push) {
  if (push.type == DailyMTaskNotify::added) return _session->tasks.merge(push.changeList);
  for (const auto& change : push.changeList) {
    // After a removal the search below finds nothing, so the loop goes on to the next change.
    if (push.type == DailyMTaskNotify::removed) _session->tasks.erase(change.id);
    auto* task = _session->tasks.find(change.id);
    // Only the count is taken over; the stored state stays. Progress for a task that is not in the
    // list is ignored.
    if (task && push.type == DailyMTaskNotify::progress) task->curVal = change.curVal;
  }
}

Claim MilitaryTasks::claimOf(const TaskRecord& task) {
  // Comes first, as a claimed task still has its full count and would otherwise be Ready again.
  if (task.state == TaskRecord::claimed) return Claim::Done;
  const auto* row = config<RenWuCfg>().find(task.id);
  // Reaching the target is enough: with a target of 5, a count of 5 is Ready and 4 is Unmet. A
  // task without a config row is Unmet.
  return row && task.curVal >= row->target_value ? Claim::Ready : Claim::Unmet;
}

std::vector<TaskRecord> MilitaryTasks::getArmyTaskList() const {
  // Tasks without a config row are left out. In the sort key false comes before true, which puts
  // Ready first; the rest follow in the order of Claim, then by id.
  return _session->tasks.view(
      [](auto& task) { return config<RenWuCfg>().find(task.id) != nullptr; },
      [](const TaskRecord& task) {
        const Claim claim = claimOf(task);
        return std::tuple(claim != Claim::Ready, claim, task.id);
      });
}

ChestTrack MilitaryTasks::getWeekChests() const {
  ChestTrack track{.value = _session->weekNum};
  for (const auto& row : config<weekjiangliCfg>())
    track.marks.push_back({row.week, _session->claimedChests.contains(row.id)});
  return track;
}

bool MilitaryTasks::hasArmyTaskReward() const {
  return getWeekChests().waiting() > 0 ||
         std::ranges::count(_session->tasks.rows(), Claim::Ready, claimOf) > 0;
}

ChestTrack MilitaryTasks::getMeritTiers() const {
  ChestTrack track{.value = role().junGongNow};
  for (const auto& row : config<meirijungongCfg>())
    track.marks.push_back({row.id, row.id <= _session->lastMeritTier});
  return track;
}

}  // namespace kite
