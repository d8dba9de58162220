#pragma once
#include <cstdint>
#include <string>

#include "kite/config/table.h"

namespace kite {

// The faces that players can choose for their commander, and what those can wear.
struct TouXiangCfg {
  std::int32_t id = 0;
  std::int32_t kind = 1;        // 1 head, 2 pendant, 3 cap, 4 glasses, 5 frame
  std::int32_t picture_id = 0;  // a head's face; the quality whose colors any other piece has
  std::string icon;             // of a pendant, a cap or glasses
  std::int32_t chenghaoID = 0;  // above 0: this pendant is a title, and has no picture
  std::int32_t zhengfu = 0;     // the set of pictures that it belongs to
  // What it takes besides: a VIP level, a post in a corps, a rank by power, a price in gold.
  std::int32_t lv_vip = 0, jt_position = 0, ranking = 0;
  std::int64_t cost_jinbi = 0;
};

}  // namespace kite
