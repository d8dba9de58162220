#pragma once
#include <set>

#include "kite/game/base_manager.h"
#include "kite/kit/parts/rewards.h"
#include "kite/message/service/military_task.h"
#include "kite/rule/chests.h"
#include "kite/rule/service/task.h"

namespace kite {

// The military tasks of the day with the chests of the week, and the day's merit tiers.
class MilitaryTasks final : public BaseManager {
 public:
  std::vector<TaskRecord> getArmyTaskList() const;  // claimable, open, claimed
  const TaskRecord* getArmyTask(std::int32_t id) const { return _session->tasks.find(id); }
  static Claim claimOf(const TaskRecord& task);
  ChestTrack getWeekChests() const;  // its value is the week's count
  bool hasArmyTaskReward() const;
  void reqDailyMTaskList() { request(DailyMTaskListReq{}); }
  void reqGetArmyTaskReward(std::int32_t id) {
    requestOnce<DailyMTaskRewardRsp>(DailyMTaskRewardReq{id}, id);
  }
  void reqGetArmyTaskWeekReward(std::int32_t chest) {
    requestOnce<WeekMTaskRewardRsp>(WeekMTaskRewardReq{chest}, chest);
  }

  ChestTrack getMeritTiers() const;  // its value is today's merit
  std::int32_t lastMeritTier() const { return _session->lastMeritTier; }
  void claimMeritTier(std::int32_t threshold) {
    requestOnce<JungongRewardRsp>(JungongRewardReq{threshold}, threshold);
  }

 private:
  struct Session {
    KeyedList<TaskRecord> tasks{{.key = &TaskRecord::id}};
    std::int32_t weekNum = 0;
    std::set<std::int32_t> claimedChests;
    std::int32_t lastMeritTier = 0;
  };
  void registerAll() override;
  void onChange(DailyMTaskNotify& push);

  PerLogin<Session> _session{this};
};

}  // namespace kite
