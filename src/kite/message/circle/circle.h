/*
 * Port and ticket of the circle server come first, because the registration has to carry that
 * ticket.
 */
#pragma once
#include <cstdint>

namespace kite {

struct CircleServerInfoReq {};

struct CircleServerInfoRsp {
  std::int32_t port = 0;
  std::int64_t ticket = 0;  // for the registration
};

struct CircleRegisterReq {
  std::int64_t roleId = 0;
  std::int32_t isFirst = 0;
  std::int64_t ticket = 0;
};

}  // namespace kite
