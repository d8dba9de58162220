#pragma once
#include <cstdint>

namespace kite {

// What a player's portrait is made of: rows of TouXiangCfg, 0 for a piece that is not worn.
struct Looks {
  std::int32_t head = 0;
  std::int32_t pendant = 0;
  std::int32_t cap = 0;
  std::int32_t glasses = 0;
  std::int32_t frame = 0;
  // Rows of ChengHaoCfg, MingZiKuangCfg and liaotianqipaoCfg.
  std::int32_t title = 0, nameFrame = 0, bubble = 0;
};

}  // namespace kite
