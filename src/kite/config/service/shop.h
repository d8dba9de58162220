#pragma once
#include "kite/config/table_check.h"

namespace kite {

// Items that the mall sells.
struct ShopCfg {
  std::int32_t id = 0;     // of the item
  std::int64_t price = 0;  // gold for one

  void check(TableCheck& check) const {
    check.exists("DaoJbiaoCfg", id);
    check.that(price > 0, "it costs nothing");
  }
};

}  // namespace kite
