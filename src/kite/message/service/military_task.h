#pragma once
#include "kite/message/service/task.h"

// The military tasks of each day, the chests of the week, and the merit tiers.
namespace kite {

struct DailyMTaskListReq {};

struct DailyMTaskListRsp {
  std::vector<TaskRecord> taskList;
  std::int32_t weekNum = 0;              // tasks claimed this week
  std::vector<KeyInt32> weekStatusList;  // the keys are the claimed chests
};

struct DailyMTaskNotify {
  static constexpr std::int32_t removed = 0, added = 1, progress = 2;

  std::int32_t type = removed;
  std::vector<TaskRecord> changeList;
};

struct DailyMTaskRewardReq {
  std::int32_t taskId = 0;
};

struct DailyMTaskRewardRsp {
  std::int32_t id = 0;
  std::int32_t weekNum = 0;
};

struct WeekMTaskRewardReq {
  std::int32_t xuhao = 0;  // row of weekjiangliCfg
};

struct WeekMTaskRewardRsp {
  KeyInt32 changeData;
};

struct JungongRewardReq {
  std::int32_t rewardVal = 0;  // the tier's threshold
};

struct JungongRewardRsp {
  std::int32_t rewardVal = 0;
};

}  // namespace kite
