#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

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
  std::int32_t lv_1 = 0;  // level of the control center that opens it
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

// Levels at which a type of building changes in more than its numbers.
struct BuildSpecialLvCfg {
  std::int32_t id = 0;
  std::int32_t type = 0;
  std::int32_t lv = 0;

  void check(TableCheck& check) const { check.exists("JianZhuLeiXingCfg", type); }
};

// The breakthrough of a building type.
struct JianzhuTupoCfg {
  std::int32_t id = 0;
  std::int64_t time = 0;
  std::int64_t free_time = 0;
  std::int32_t speed_percent = 0;
  std::string des;  // text key
  // Levels of the commander, his prestige, the control center and the lab.
  std::int32_t lv_zhihuiguan = 0, lv_shiyanshi = 0, lv_zhihui = 0, lv_yjs = 0;
  std::vector<ItemCount> weapon_cost, skill_cost, item_cost;
  std::int64_t gem = 0, iron = 0, petroleum = 0, copper = 0, silicon = 0, gold = 0;
  // What a store holds of each resource.
  std::int64_t upper_baoShi = 0, upper_tie = 0, upper_you = 0, upper_tong = 0, upper_gui = 0;

  void check(TableCheck& check) const {
    check.exists("JianZhuShengJiCfg", id);
    check.that(time > 0, "it takes no time");
    for (const auto& unit : weapon_cost) check.exists("WuQiCfg", unit.id);
    for (const auto& skill : skill_cost) check.exists("SkillCfg", skill.id);
    for (const auto& item : item_cost) check.exists("DaoJbiaoCfg", item.id);
  }
};
// The levels of a building type have the same columns, and the level as their id.
using BuildLevelCfg = JianzhuTupoCfg;

struct JianZhuShengJiCfg {
  std::int32_t id = 0;     // building type
  std::string table;       // the one that holds its levels
  std::int32_t tupo = 0;   // levels that a breakthrough adds to the last one; 0: there is none
  std::int32_t mined = 0;  // the resource that it brings, as an item
  std::int64_t yield = 0;  // of it in an hour, for each level

  void check(TableCheck& check) const {
    check.exists("JianZhuLeiXingCfg", id);
    check.exists(table, 1);
    if (tupo > 0) check.exists("JianzhuTupoCfg", id);
    check.exists("DaoJbiaoCfg", mined);
  }
};

}  // namespace kite
