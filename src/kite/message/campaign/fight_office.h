/*
 * Lists tasks and boxes with their states, counts the rewards that wait, and takes the reward of
 * one task or one box at a time.
 */
#pragma once
#include <vector>

#include "kite/message/records.h"

namespace kite {

enum OfficeTaskState : std::int32_t { OfficeTaskActive = 1, OfficeTaskDone, OfficeTaskTaken };
// Starts at 0 where the task states start at 1, so 2 is a taken box but a task merely done.
enum OfficeBoxState : std::int32_t { OfficeBoxLocked, OfficeBoxReady, OfficeBoxTaken };

struct OfficeTakeTaskRewardReq {
  std::int32_t id = 0;
};
struct OfficeTakeTaskRewardRsp {
  std::int32_t id = 0;
};
struct OfficeTakeBoxRewardReq {
  std::int32_t boxId = 0;
};
struct OfficeTakeBoxRewardRsp {
  std::int32_t boxId = 0;
};
struct OfficeIconReq {};
struct OfficeIconRsp {
  std::int32_t num = 0;  // rewards that wait
};

struct OfficeInfoReq {};

struct OfficeInfoRsp {
  std::vector<KeyInt32> taskList;  // 1 active, 3 reward taken
  std::vector<KeyInt32> boxList;   // 2 reward taken
};

}  // namespace kite
