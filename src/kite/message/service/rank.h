#pragma once
#include <cstdint>
#include <string>

namespace kite {

// A row of any ranking. What the values mean is up to the ranking.
struct RankData {
  std::int64_t id = 0;    // a role, a corps or a robot
  std::int32_t rank = 0;  // 0: not ranked; -1: the marker that ends a list with further pages
  std::string name;
  std::int64_t value = 0;
  std::int64_t value1 = 0;
  std::string value2;
  std::int64_t value3 = 0;
  std::string value4;
  std::int32_t level = 0;
};

}  // namespace kite
