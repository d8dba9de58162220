#pragma once
#include "kite/config/corps/corps.h"

namespace kite {

// A kind of chest in the corps treasure.
struct JTBZbaoxiangCfg {
  std::int32_t id = 0;
  std::string name;
  std::int32_t color = 1;
  std::int64_t time_open = 0;  // seconds
  std::vector<ItemCount> reward, help_reward;

  void check(TableCheck& check) const {
    checkCorpsItems(check, reward);
    checkCorpsItems(check, help_reward);
  }
};

// The chests that are found in a tier of the treasure, as {kind, weight}.
struct JunTuanBaoZangCfg {
  std::int32_t id = 0;
  std::vector<ItemCount> chests;

  void check(TableCheck& check) const {
    check.that(!chests.empty(), "it has no chests");
    for (const auto& chest : chests) check.exists("JTBZbaoxiangCfg", chest.id);
  }
};

struct JTBXtcommonCfg {
  struct Days {
    std::int32_t first = 0, last = 0;
  };
  std::int32_t id = 0;
  // Gold for the n-th refresh of a day, and for the n-th chest helped or explored at one time.
  std::vector<std::int64_t> refresh_cost, help_cost, discover_cost;
  std::int32_t help_number = 0, discover_number = 0;  // in a day
  std::vector<Days> kaifushijian;                     // the days of the server for each tier
  std::int64_t jiasubeilv = 0;                        // the seconds that one gold saves
};

}  // namespace kite
