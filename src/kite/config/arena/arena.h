#pragma once
#include "kite/config/rank_band.h"
#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

namespace kite {

// The arena's settings, in row 1.
struct JJCTongYongCfg {
  std::int32_t id = 0;
  std::int32_t free = 0;                // challenges a day
  std::int64_t cost_1 = 0, cost_2 = 0;  // gold for the first extra one, and the step to the next
  std::int32_t cooldown = 0;            // seconds after a defeat
  std::int64_t winScore = 0, lossScore = 0;
  std::int64_t streakScore = 0;  // more for each win in a row, up to `longestStreak`
  std::int32_t longestStreak = 0;
  std::vector<ItemCount> winAward;  // for each level of the winner
};

// The daily reward of a band of ranks.
struct JJCJiangLiCfg {
  std::int32_t id = 0;
  RankBand rank;
  std::vector<ItemCount> award;

  void check(TableCheck& check) const {
    for (const auto& item : award) check.exists("DaoJbiaoCfg", item.id);
  }
};

// The arena shop.
struct JJCDuiHuanCfg {
  std::int32_t id = 0;
  std::int32_t type = 0;  // its tab: 1 battle, 2 resources, 3 growth
  std::int32_t item_id = 0;
  std::int64_t item_num = 1;
  std::int32_t limit_num = 0;  // purchases a day
  std::int64_t integral = 0;   // the price in arena points

  void check(TableCheck& check) const { check.exists("DaoJbiaoCfg", item_id); }
};

// The robots on the ladder.
struct JJCaidiannaoCfg {
  struct Units {
    std::int32_t slot = 0, id = 0;
    std::int64_t amount = 0;
  };
  std::int32_t id = 0;
  std::string name;  // text key
  std::int32_t lv = 1;
  std::vector<Units> unitList;

  void check(TableCheck& check) const {
    check.that(id < 1000, "it would be taken for a player");
    for (const auto& units : unitList) check.exists("WuQiCfg", units.id);
  }
};

inline JJCTongYongCfg arenaSettings() {
  const auto* row = config<JJCTongYongCfg>().find(1);
  return row ? *row : JJCTongYongCfg{};
}

}  // namespace kite
