#pragma once
#include "kite/rule/common.h"

namespace kite {

// How many others a player can follow.
inline std::int64_t followLimit(bool isInstructor) {
  constexpr std::int64_t ofInstructors = 500;
  return isInstructor ? ofInstructors : commonCfg("follow_max");
}

}  // namespace kite
