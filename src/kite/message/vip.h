/*
 * Pairs an empty request with an answer of two counts, days and weeks, both zero until filled.
 */
#pragma once
#include <cstdint>

namespace kite {

struct OpenDaysReq {};

struct OpenDaysRsp {
  std::int32_t days = 0;
  std::int32_t weeks = 0;
};

}  // namespace kite
