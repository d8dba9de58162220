#pragma once
#include <cstdint>
#include <string>

#include "kite/config/table.h"

namespace kite {

// Faces that players can choose for their commander.
struct TouXiangCfg {
  std::int32_t id = 0;
  std::string kind;  // text key of its name
};

}  // namespace kite
