#pragma once
#include "kite/config/corps/corps.h"
#include "kite/config/table.h"

namespace kite {

// Members wear their corps's title as a pendant, whose id is the item of the title's frame.
inline bool isCorpsTitle(std::int64_t pendant) {
  for (const auto& goods : config<JunTuanShangdianCfg>())
    if (goods.leixing == 1 && goods.item_id == pendant) return true;
  return false;
}

}  // namespace kite
