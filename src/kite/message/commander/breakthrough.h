#pragma once
#include <cstdint>
#include <vector>

#include "kite/message/records.h"

namespace kite {

namespace Code {
constexpr std::int32_t ExperienceFull = 21701;
}

struct CommandTuPoTaskListReq {};

struct CommandTuPoTaskListRsp {
  std::vector<KeyInt32> taskList;      // chain, above 0 when it is complete
  std::vector<KeyInt32> activityList;  // chain, above 0 when it has begun
};

struct CommandTuPoTaskReq {
  std::int32_t taskType = 0;  // chain
};

// The task of a chain that has begun.
struct CommandTuPoTaskRsp {
  std::int32_t taskType = 0;
  std::int32_t keyId = 0;
  std::int64_t curVal = 0;
};

struct CommandTuPoActiveTaskReq {
  std::int32_t taskType = 0;
  std::int32_t keyId = 0;
};

struct CommandTuPoTaskCompletedReq {
  std::int32_t taskType = 0;
  std::int32_t keyId = 0;
};

struct CommandTuPoTaskCompletedRsp {
  std::int32_t taskType = 0;
  std::int32_t keyId = 0;
};

struct CommandTuPoUpgradeReq {};

}  // namespace kite
