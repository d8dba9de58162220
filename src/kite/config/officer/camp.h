#pragma once
#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// The training camp.
namespace kite {

struct XunLianYingCfg {
  std::int32_t id = 0;                   // the stage
  std::vector<std::int32_t> monster_id;  // its targets, one for each wave

  void check(TableCheck& check) const {
    check.that(!monster_id.empty(), "it has no target");
    for (const auto target : monster_id) check.exists("XunLianYing_MonsterCfg", target);
  }
};

struct XunLianYing_MonsterCfg {
  std::int32_t id = 0;
  std::string name, icon;
  std::int64_t hp = 1;
  std::int64_t exp = 0;
  ItemCount reward;

  void check(TableCheck& check) const { check.exists("DaoJbiaoCfg", reward.id); }
};

struct XunLianYing_JiNengCfg {
  std::int32_t id = 0;
  std::string name, icon;
  double gongji_xishu = 1;  // multiplies the attack of the skill's level
};

struct XunLianYing_JiNengShengJiCfg {
  std::int32_t id = 0;  // the level
  std::int64_t gongji = 0;
  std::int64_t exp = 0;  // price of reaching it
};

struct TianFuCfg {
  std::int32_t id = 0;
  std::int64_t gongji = 0;
  std::int64_t exp = 0;  // price
};

}  // namespace kite
