#pragma once
#include <cstdint>
#include <vector>

namespace kite {

struct TaskRecord {
  std::int32_t id = 0;
  std::int32_t state = 0;  // 1: its reward can be claimed
};

struct TaskInfoReq {};

struct TaskInfoRsp {
  std::vector<TaskRecord> taskList;
  std::int32_t jungongReward = 0;
};

struct TaskCheckCompleteReq {
  std::int32_t id = 0;
};

struct TaskCheckCompleteRsp {
  std::int32_t state = 0;
};

struct ChapterTaskInfoReq {};

struct ChapterTaskInfoRsp {
  std::vector<TaskRecord> list;  // here 2: claimed
  std::int32_t index = 0;
  std::int32_t state = 0;
  std::int32_t rewardState = 0;  // 2: claimed
  std::int32_t open = 0;
};

}  // namespace kite
