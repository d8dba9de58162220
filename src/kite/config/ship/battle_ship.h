#pragma once
#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// Warships, which sail with the carriers.
namespace kite {

struct ZhanjianCfg {
  std::int32_t id = 0;
  std::string name;         // text key
  std::int32_t caowei = 1;  // kind of slot that takes it
  std::int32_t type = 1;    // 1 to 6
  std::int32_t pinzhi = 1;  // quality
  std::vector<ItemCount> shuxing;
  std::vector<std::int32_t> lvluprate;  // growth of these at each level, in 1/10000
  std::vector<std::int32_t> skill;      // that of each level, from 0 on; 0: none yet
  std::vector<ItemCount> fenjie;        // what is left of it
  // Construction takes at least this much, and so many seconds.
  struct Price {
    std::int64_t baoShi = 0, tong = 0, tie = 0, you = 0;
  } zaojia;
  std::int64_t time = 1;

  void check(TableCheck& check) const {
    for (const auto& property : shuxing) check.exists("ShuXingBiaoCfg", property.id);
    for (const auto id : skill) check.exists("SkillCfg", id);
    for (const auto& item : fenjie) check.exists("DaoJbiaoCfg", item.id);
  }
};

// Warships that are stronger together.
struct JianduiCfg {
  struct Bonus {
    std::int32_t id = 0;  // of a property
    std::int64_t value = 0;
    std::int32_t level = 0;  // that all of them need
  };
  std::int32_t id = 0;
  std::string name;  // text key
  std::vector<std::int32_t> zucheng;
  std::vector<Bonus> skill;

  void check(TableCheck& check) const {
    for (auto ship : zucheng) check.exists("ZhanjianCfg", ship);
    for (const auto& bonus : skill) check.exists("ShuXingBiaoCfg", bonus.id);
  }
};

}  // namespace kite
