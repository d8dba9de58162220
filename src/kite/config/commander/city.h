#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// The square of the base: what may stand on it, and the questions that are asked there.
namespace kite {

// Each comes with a level of prosperity.
struct ZhuangShiCfg {
  std::int32_t id = 0;
  std::int32_t lv = 0;
  std::string name;   // text key
  std::string model;  // as drawn (look::building)

  void check(TableCheck& check) const { check.exists("FanRongDuLvLCfg", lv); }
};

struct zhuchengwendaCfg {
  std::int32_t id = 0;
  std::string wenti, answer1, answer2;  // text keys
  std::int32_t right = 1;
  std::vector<ItemCount> reward;

  void check(TableCheck& check) const {
    check.that(right == 1 || right == 2, "no answer is right");
    for (const auto& item : reward) check.exists("DaoJbiaoCfg", item.id);
  }
};

// One row, with the id 1.
struct wendacommonCfg {
  std::int32_t id = 0;
  std::int32_t WentiTime = 0;  // seconds for an answer
};

}  // namespace kite
