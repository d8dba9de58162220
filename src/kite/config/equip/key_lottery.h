#pragma once
#include <cstdint>
#include <string>
#include <vector>
#include "kite/config/table.h"
#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

namespace kite {

namespace GameDef {
constexpr std::int32_t ITEM_LOTTERY_KEY = 70800001;
}

// Two prizes are no items; they multiply the next one: by 2, by 5, and by 7 if both come in a row.
constexpr std::int32_t doublePrize = 26000102, fivefoldPrize = 26000103;
constexpr int prizeMultiplier(std::int32_t lastPrize, std::int32_t prizeBefore) {
  const auto of = [](std::int32_t id) {
    return id == doublePrize ? 2 : id == fivefoldPrize ? 5 : 0;
  };
  return of(lastPrize) == 0 ? 1 : of(prizeBefore) == 0 ? of(lastPrize) : 7;
}

// Keys for gold.
struct KeyPurchaseCfg {
  std::int32_t id = 0;
  std::int64_t keys = 0, gold = 0;
};

// The price of the first, second ... chest of a board: keys, or gold in their place.
struct BaoxiangCfg {
  std::int32_t id = 0;
  std::int64_t keys = 0, gold = 0;
};

inline const BaoxiangCfg* chestPrice(std::int32_t number) {
  const auto* row = config<BaoxiangCfg>().find(number);
  return row ? row : config<BaoxiangCfg>().last();
}

// The prizes from which a board is dealt. Each group gives one.
struct KeyLotteryPrizeCfg {
  std::int32_t id = 0;
  std::int32_t group = 0;
  ItemCount item;
  std::int32_t weight = 1;

  void check(TableCheck& check) const {
    if (prizeMultiplier(item.id, 0) == 1) check.exists("DaoJbiaoCfg", item.id);
  }
};

}  // namespace kite
