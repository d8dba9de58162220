#pragma once
#include <set>

#include "kite/game/base_manager.h"
#include "kite/kit/parts/rewards.h"
#include "kite/message/service/task.h"
#include "kite/rule/service/task.h"

namespace kite {

// The daily tasks, which come in groups with a reward each.
class ActiveTasks final : public BaseManager {
 public:
  // The tasks of one group, or of all, in this order: claimable, in progress, claimed, locked.
  std::vector<TaskRecord> getActiveTasks(std::int32_t group = 0) const;
  const TaskRecord* getActiveTaskInfo(std::int32_t id) const { return _session->tasks.find(id); }
  static bool checkTaskOpen(const RenWuCfg& task);
  Claim checkActiveRewardState(std::int32_t group) const;
  int getActiveRewardsNum() const;  // of tasks and of whole groups
  // Tells the count of the task window's second tab, which includes the development milestones.
  void tellCount() const;

  void reqTaskActiveInfoReq() { request(TaskActiveInfoReq{}); }
  void reqTaskActiveRewardReq(std::int32_t group) {
    requestOnce<TaskActiveRewardRsp>(TaskActiveRewardReq{group}, group);
  }
  void reqTaskActiveOneTaskRewardReq(std::int32_t id) {
    requestOnce<TaskActiveOneTaskRewardRsp>(TaskActiveOneTaskRewardReq{id}, id);
  }

 private:
  struct Session {
    KeyedList<TaskRecord> tasks{{.key = &TaskRecord::id}};
    std::set<std::int32_t> claimedGroups;
  };
  void registerAll() override;

  PerLogin<Session> _session{this};
};

}  // namespace kite
