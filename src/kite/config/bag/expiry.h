#pragma once
#include <cstdint>

#include "kite/config/table_check.h"

namespace kite {

// Items that keep for a while only.
struct DaoJuXianShiCfg {
  std::int32_t id = 0;  // of the item
  std::int64_t seconds = 0;

  void check(TableCheck& check) const { check.exists("DaoJbiaoCfg", id); }
};

}  // namespace kite
