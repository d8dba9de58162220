#pragma once

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// Speeds of loading are amounts a minute. Columns that begin with "myr" hold on a trade day.
namespace kite {

struct GoodsKucunCfg {
  std::int32_t id = 0, itemId = 0;
  std::int32_t type = 1;        // numbers its columns in MYGshengjiCfg
  std::int32_t xuke_kucun = 0;  // 0: a refill only fills the store; otherwise it adds as much
  std::int64_t speed = 0, myr_speed = 0;
  std::int64_t value = 1;  // at trading posts, compared with iron
  void check(TableCheck& check) const { check.exists("DaoJbiaoCfg", itemId); }
};

// A harbor by level: its stock, what one convoy may take, and its bonus for loading in 1/10000.
struct MYGshengjiCfg {
  std::int32_t id = 0;
  std::vector<std::int64_t> kucun, laqu, myrlaqu, zzspeed;
};

// The goods of trade cities.
struct MYCityCfg {
  std::int32_t id = 0, itemId = 0;
  std::int64_t kucun = 0, laqu = 0, myr_laqu = 0, zz_speed = 0, myr_zzspeed = 0;
  void check(TableCheck& check) const { check.exists("DaoJbiaoCfg", itemId); }
};

// How long it takes to reach a convoy that is further away than so many tiles.
struct LveduoTimeCfg {
  std::int32_t id = 0, distence = 0, lveduotime = 0;
};

struct TradeShopCfg {
  std::int32_t id = 0;
  ItemCount item, price;
  std::int32_t limit = 0;  // a day
  void check(TableCheck& check) const { check.exists("DaoJbiaoCfg", item.id); }
};

// Rates are in 1/10000.
struct MaoYiCfg {
  std::int32_t id = 0;
  std::int32_t trades = 0, attacks = 0, refills = 0;  // a day
  std::int32_t firstTax = 0, highestTax = 0, plunderRate = 0;
  std::int64_t refillPrice = 0;            // gold, times the number of the refill
  ItemCount bonus;                         // for a full load
  std::int32_t goldDeals = 0;              // a day, as seller and as buyer
  std::int64_t goldAtOnce = 0;             // the most in one offer
  std::int64_t goldLow = 0, goldHigh = 0;  // what one gold may cost, in iron
};

}  // namespace kite
