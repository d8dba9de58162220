#pragma once
#include <cstdint>

namespace kite {

// How many days the servers of a cross-server event have been open. Its rewards depend on that.
struct KfActOpenDayReq {
  std::int32_t id = 0;  // KfzEvent
};
struct KfActOpenDayRsp {
  std::int32_t id = 0;
  std::int32_t day = 0;
};

}  // namespace kite
