#pragma once
#include <cstdint>
#include <vector>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

namespace kite {

// What a player gets for the level of the command center that is the row's id.
struct ZHZXjiangliCfg {
  std::int32_t id = 0;
  std::vector<ItemCount> jiangli;

  void check(TableCheck& check) const {
    for (const auto& item : jiangli) check.exists("DaoJbiaoCfg", item.id);
  }
};

}  // namespace kite
