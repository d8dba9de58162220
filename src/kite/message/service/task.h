#pragma once
#include <cstdint>
#include <vector>

#include "kite/message/records.h"

namespace kite {

namespace Code {
constexpr std::int32_t TaskNotDone = 22350;
constexpr std::int32_t RewardTaken = 22351;
constexpr std::int32_t RewardNotReached = 22352;
}  // namespace Code

// A task of any kind. Only the tasks of the opening event number their states otherwise.
struct TaskRecord {
  static constexpr std::int32_t open = 0, claimable = 1, claimed = 2;

  std::int32_t id = 0;
  std::int32_t state = open;
  std::int64_t curVal = 0;
};

// Main and branch tasks.
struct TaskInfoReq {};

struct TaskInfoRsp {
  std::vector<TaskRecord> taskList;
  std::int32_t jungongReward = 0;  // the last merit tier that was claimed today
};

struct TaskInfoNotify {
  std::vector<TaskRecord> taskList;
};

struct TaskCompleteReq {
  std::int32_t id = 0;
};

struct TaskCompleteRsp {
  std::int32_t id = 0;
};

struct TaskCheckCompleteReq {
  std::int32_t id = 0;
};

struct TaskCheckCompleteRsp {
  std::int32_t state = 0;
};

// The tasks of each day, in groups with a reward each.
struct TaskActiveInfoReq {};

struct TaskActiveInfoRsp {
  std::vector<std::int32_t> rewardList;  // groups whose reward is claimed
  std::vector<TaskRecord> taskActiveList;
};

struct TaskActiveInfoNotify {
  std::vector<TaskRecord> info;
};

struct TaskActiveRewardReq {
  std::int32_t key = 0;
};

struct TaskActiveRewardRsp {
  std::int32_t key = 0;
};

struct TaskActiveOneTaskRewardReq {
  std::int32_t taskId = 0;
};

struct TaskActiveOneTaskRewardRsp {
  std::int32_t taskId = 0;
};

// The chapters of tasks for new players.
struct ChapterTaskInfoReq {};

struct ChapterTaskInfoRsp {
  std::vector<TaskRecord> list;
  std::int32_t index = 0;        // the present chapter
  std::int32_t state = 0;        // 1: it has been activated
  std::int32_t rewardState = 0;  // 2: its own reward is claimed
  std::int32_t open = 0;         // 0: the last chapter is over
};

struct ChapterTaskInfoNotify {
  std::vector<TaskRecord> list;
};

struct ChapterTaskActiveReq {
  std::int32_t index = 0;
};

struct ChapterTaskActiveRsp {
  std::int32_t index = 0;
  std::int32_t state = 0;
};

struct ChapterTaskCollectReq {
  std::int32_t type = 0;  // 0: the id is a task; else a chapter
  std::int32_t id = 0;
};

struct ChapterTaskCollectRsp {
  std::int32_t type = 0;
  std::int32_t id = 0;
};

}  // namespace kite
