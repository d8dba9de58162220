#pragma once
#include <cstdint>

#include "kite/config/table_check.h"

namespace kite {

// Stones that are set into the commander's equipment.
struct EquipStoneCfg {
  std::int32_t id = 0;

  void check(TableCheck& check) const { check.exists("DaoJbiaoCfg", id); }
};

}  // namespace kite
