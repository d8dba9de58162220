#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/core/item_count.h"

// The windows that races open.
namespace kite {

struct TeamRankAlertMod {};  // the corps that lead by level
struct WildRageAlertMod {};  // ways to gain power

// The goals of one resource in the gathering race.
struct QinLaoGiftAlertMod {
  std::int32_t index = 1;
};

// The ranking of any activity, with the claim of its reward.
struct DailyDrawRankMod {
  std::int32_t actId = 0;
  std::int32_t index = 0;  // in the gathering race, the resource
};

// The ranking of a race between corps.
struct ActivityCopyRankMod {
  std::int32_t index = 0;  // the activity
};

struct CommonRankRewardMod {
  struct Entry {
    std::string desc;
    std::vector<ItemCount> reward;
  };
  std::vector<Entry> rewardArr = {};
};

}  // namespace kite
