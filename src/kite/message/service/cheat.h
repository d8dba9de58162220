#pragma once
#include <cstdint>
#include <string>

namespace kite {

// A line typed into the developer console.
struct CheatReq {
  std::string content;
};

struct CheatNotify {
  std::int32_t type = 0;     // 1 remote log, 2 developer console
  std::int32_t switch_ = 0;  // 0: off
};

struct CheatScriptNotify {
  std::string script;
};

}  // namespace kite
