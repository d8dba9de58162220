#pragma once
#include <vector>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

namespace kite {

// Items that the mall sells.
struct ShopCfg {
  struct LevelPrice {
    std::int32_t level = 0;
    std::int64_t price = 0;
  };
  std::int32_t id = 0;     // of the item
  std::int64_t price = 0;  // gold for one
  std::int32_t type = 0;   // tab: 1 resources, 2 boosts, 3 growth, 4 special; else none
  std::int32_t paixu = 0;  // order
  std::vector<LevelPrice> level_price;  // in place of the price, from these levels on

  void check(TableCheck& check) const {
    check.exists("DaoJbiaoCfg", id);
    check.that(price > 0, "it costs nothing");
  }
};

// Offers that can be bought a few times each week.
struct ShopWeekLimitCfg {
  std::int32_t id = 0;
  ItemCount item;
  std::int64_t price = 0;  // gold
  std::int32_t limit = 1;
  std::int32_t level = 0, kaifu_day = 0;  // from which level and day of the server on
  std::int32_t pingtai = 0;               // 1: only in the edition with shops of its own
  std::int32_t paixu = 0;

  void check(TableCheck& check) const {
    check.exists("DaoJbiaoCfg", item.id);
    check.that(price > 0, "it costs nothing");
  }
};

// What the black market may offer, once each.
struct HSshangpinCfg {
  std::int32_t id = 0;
  ItemCount item, price;
  std::int32_t quality = 1;  // 1 ordinary, 2 premium
  std::int32_t paixu = 0;

  void check(TableCheck& check) const {
    check.exists("DaoJbiaoCfg", item.id);
    check.exists("DaoJbiaoCfg", price.id);
  }
};

}  // namespace kite
