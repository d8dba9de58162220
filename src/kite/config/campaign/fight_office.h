#pragma once

#include "kite/core/item_count.h"

// The war office: a chain of attacks on the world map, and a chain of reward boxes beside it.
namespace kite {

struct FightOfficeCfg {
  enum Type : std::int32_t { Pirates = 1, Mines };
  std::int32_t id = 0;
  std::int32_t zhangjie_id = Pirates, paixu = 0;
  std::int32_t qianzhi_id = 0, houzhi_id = 0;
  std::int32_t dengji = 1;           // of the target
  std::vector<ItemCount> condition;  // units that the player must own
  std::vector<ItemCount> reward;
};

struct FOBaoXiangCfg {
  std::int32_t id = 0;
  std::int32_t leixing = 1, next_id = 0;
  std::int32_t task = 0;  // whose reward must have been claimed
  std::vector<ItemCount> reward;
};

}  // namespace kite
