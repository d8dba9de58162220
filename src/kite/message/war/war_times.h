#pragma once
#include <cstdint>
#include <vector>

namespace kite {

// Where an event of the server's calendar stands.
struct WarTime {
  std::int32_t event = 0;
  std::int32_t state = 0;  // 0: it does not run
  std::int64_t until = 0;  // the end of that state; 0: it does not end
};

struct WarTimesReq {
  std::vector<std::int32_t> events;
};
struct WarTimesRsp {
  std::vector<WarTime> list;
};

}  // namespace kite
