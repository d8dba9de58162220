#pragma once
#include <cstdint>

namespace kite {

struct SaveGuideStepReq {
  std::int32_t guideId = 0;
  std::int32_t guideIndex = 0;
  std::int32_t operateId = 0;
};

struct GuideRewardReq {};
struct GuideRewardRsp {};

struct GuideOutVillageReq {
  std::int32_t type = 0;  // 1 left the newbie area, 2 answered the first question
  std::int32_t value = 0;
};

struct GuideStuckDeathReq {
  std::int64_t roleId = 0;
  std::int32_t guideId = 0;
};

}  // namespace kite
