#pragma once
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

namespace kite {

// What a VIP level gives.
struct vipDengjiCfg {
  std::int32_t id = 0;
  std::int64_t vipExp = 0;  // that reaches it; each piece of gold that is bought brings one
  std::map<std::int32_t, std::int32_t> Gongneng;    // by function: the columns Gongneng_1 and so on
  std::int32_t hangmujiesuo = 0;                    // carriers
  std::vector<ItemCount> Gongneng_20, Gongneng_26;  // the package of the level, and of each day
  std::int64_t price = 0;  // gold for which the package of the level is sold once more
};

// Monthly limits for purchases, which the Japanese edition offers by age.
struct ChongZhiXianZhiCfg {
  std::int32_t id = 0;
  std::string name;
  std::int64_t limit = 0;  // 0: none
};

// A goal of the server's first days.
struct KfsjbCfg {
  std::int32_t id = 0;
  std::int32_t day = 1, biaoqian = 1;  // the day from which it is open, and its tab there
  std::int32_t renwu = 0;              // the task whose goal it shares
  std::vector<ItemCount> reward;

  void check(TableCheck& check) const {
    check.exists("RenWuCfg", renwu);
    for (const auto& item : reward) check.exists("DaoJbiaoCfg", item.id);
  }
};

// The final reward for so many of those goals.
struct ZZjiangliCfg {
  std::int32_t id = 0;
  std::int32_t day = 0;  // from which it can be claimed
  std::vector<ItemCount> reward;
};

}  // namespace kite
