#pragma once
#include <cstdint>
#include <string>

namespace kite {

struct ErrCodeNotify {
  std::int32_t code = 0;
};

struct ErrCodeArgNotify {
  std::int32_t code = 0;
  std::string arg1;  // the arguments, separated by "#"
};

struct ErrTextNotify {
  std::string errText;
};

}  // namespace kite
