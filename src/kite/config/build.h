#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/config/table_check.h"

// The buildings of the base and what their levels take.
namespace kite {

// A place where something stands or can be built.
struct JianZhuCfg {
  struct Place {
    std::int32_t x = 0, y = 0;
  };
  struct Operate {
    std::int32_t id = 0;  // of JianZhuOperateCfg
    std::int32_t angle = 0;
  };
  std::int32_t id = 0;
  std::int32_t type = 0;
  std::int32_t lv_1 = 0;  // level of the control centre that opens it
  std::int32_t lv_2 = 0;  // what the tip names when it is open and still missing
  Place coordinate;       // on the land of the base
  std::vector<Operate> operate;

  void check(TableCheck& check) const {
    check.exists("JianZhuLeiXingCfg", type);
    for (const auto& button : operate) check.exists("JianZhuOperateCfg", button.id);
  }
};

struct JianZhuLeiXingCfg {
  std::int32_t id = 0;
  std::string name;                 // text key; with "_text" that of what it is good for
  std::string model;                // as it is drawn (look::building)
  std::string icon;                 // stands for it in lists
  std::int32_t kuaisu_jianzao = 0;  // its quick-build list: 1 base, 2 resources
};

// An action of the circle menu.
struct JianZhuOperateCfg {
  std::int32_t id = 0;
  std::string pic;     // icon
  std::string btnnum;  // text key of its caption
  std::string openId;  // "module|index": what a button without a meaning of its own opens
};

// The levels of a building type follow from its first one; rule/build.h makes their rows. Each
// takes `growth` percent of the time of the one before, and `costGrowth` of its costs.
struct JianZhuShengJiCfg {
  std::int32_t id = 0;    // building type
  std::int32_t tupo = 0;  // levels that a breakthrough adds to the last one; 0: there is none
  std::int64_t time = 60;
  std::int32_t growth = 113;
  std::int64_t gem = 0;
  std::int64_t iron = 0;
  std::int64_t petroleum = 0;
  std::int64_t copper = 0;
  std::int64_t silicon = 0;
  std::int32_t costGrowth = 116;
  std::int32_t speed = 0;  // of production, added by each level in 1/10000
  std::int32_t mined = 0;  // the resource that it brings, as an item
  std::int64_t yield = 0;  // of it in an hour, for each level

  void check(TableCheck& check) const {
    check.exists("JianZhuLeiXingCfg", id);
    check.that(time > 0 && growth >= 100 && costGrowth >= 100, "the levels do not grow");
  }
};

}  // namespace kite
