#pragma once
#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

namespace kite {

// Adjutants, by their item id.
struct FuguanCfg {
  static constexpr std::int32_t personalGroup = 6;

  std::int32_t id = 0;
  std::string name, miaoshu;  // text keys
  std::int32_t touxiang = 0;  // the face (look::officerBust)
  std::int32_t quality = 1;
  std::int32_t starmax = 1;                 // the highest level
  std::int32_t type_tujian = 1, paixu = 0;  // group and order in the handbook
  std::int32_t skill1 = 0;
  std::vector<std::int32_t> junguan;              // for whom the skill works; empty: for all
  std::vector<std::vector<ItemCount>> shuxing;    // {property, value} at each level, from 1
  std::vector<std::vector<ItemCount>> shengxing;  // price of leaving each level, from 0

  void check(TableCheck& check) const {
    check.exists("DaoJbiaoCfg", id);
    check.exists("SkillCfg", skill1);
    check.that(type_tujian >= 1 && type_tujian <= personalGroup, "its group is unknown");
    check.that(std::ssize(shuxing) == starmax && std::ssize(shengxing) == starmax,
               "a level has no properties or no price");
    for (const auto officer : junguan) check.exists("JunguanCfg", officer);
    for (const auto& prices : shengxing)
      for (const auto& price : prices) check.exists("DaoJbiaoCfg", price.id);
  }
};

}  // namespace kite
