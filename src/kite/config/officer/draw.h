#pragma once
#include "kite/config/table_check.h"

// The officer draw and the adjutant draw.
namespace kite {

// A prize that can appear on the officer draw's board.
struct JunguanCJCfg {
  std::int32_t id = 0;
  std::int32_t leixing = 0;  // its kind; "junguanBoard" in CommonCfg says how many of each appear
  std::int32_t item_id = 0;
  std::int32_t num = 1;
  std::int32_t weight = 0;  // against the other prizes on the board

  void check(TableCheck& check) const {
    check.exists("DaoJbiaoCfg", item_id);
    check.that(num > 0 && weight > 0, "it cannot be won");
  }
};

// Prices by the number of draws made today: gems from row 101, gold from row 200.
struct JunguanCJ_xhCfg {
  std::int32_t id = 0;
  std::int64_t xiaohao_sz = 0;
};

struct FuguanCJ_xhCfg {
  std::int32_t id = 0;
  std::int64_t xiaohao_sz = 0;
};

// The first, second and later new boards of a day.
struct JunguanCJ_czCfg {
  std::int32_t id = 0;
  std::int32_t vip = 0;
  std::int64_t xiaohao = 0;  // gold
};

struct FuguanCJCfg {
  std::int32_t id = 0;
  std::int32_t item_id = 0;
  std::int32_t num = 0;
  std::int32_t xiyou = 0;  // 1: rare, dealt face down
  std::int32_t baoshi_weight = 0, jinbi_weight = 0;

  void check(TableCheck& check) const {
    check.exists("FuguanCfg", item_id);
    check.that(num > 0 && baoshi_weight + jinbi_weight > 0, "it cannot be won");
  }
};

}  // namespace kite
