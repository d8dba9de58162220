#pragma once
#include <string>
#include <vector>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// War-industry technology.
namespace kite {

// A weapon type, which owns some trees.
struct KejiLeibieCfg {
  std::int32_t id = 0;
  std::int32_t lishu = 1;  // 1 ordinary, 2 special
  std::int32_t icon = 0;   // the unit that stands for it
  std::vector<std::int32_t> kejishu;

  void check(TableCheck& check) const {
    check.exists("WuQiCfg", icon);
    for (const auto tree : kejishu) check.exists("JG_kejishuCfg", tree);
  }
};

// A tree of skills.
struct JG_kejishuCfg {
  std::int32_t id = 0;
  std::string name;
  std::int32_t pinzhi = 1;
  std::int32_t icon = 0;           // the unit that stands for it
  std::int32_t wuqi = 0;           // the unit that its equipped skills strengthen
  std::int32_t dalei = 0;          // trees of one category share their skills
  std::vector<std::int32_t> keji;  // its skills, by their place in the drawing
  std::int32_t xingzhuang = 1;     // the shape of the drawing, 1 to 5
  std::int32_t zb_num = 0;         // slots
  std::int32_t qianzhi = 0;        // the skill that opens it
  ItemCount gaizhuang;             // its reform recipe, and the skill * 100 + level that opens that
  // Three achievements: the points, the title, the units that gain, and what they gain.
  std::int32_t chengjiu1 = 0, chengjiu2 = 0, chengjiu3 = 0;
  std::string houzhui1, houzhui2, houzhui3;
  std::vector<std::int32_t> mubiao1, mubiao2, mubiao3;
  std::vector<ItemCount> xiaoguo1, xiaoguo2, xiaoguo3;

  void check(TableCheck& check) const {
    check.exists("WuQiCfg", wuqi);
    check.exists("JG_gaizhuangCfg", gaizhuang.id);
    check.that(xingzhuang >= 1 && xingzhuang <= 5, "there is no such shape");
    for (const auto skill : keji) check.exists("jungongKJCfg", skill * 100 + 1);
  }
};

// One level of a skill.
struct jungongKJCfg {
  std::int32_t id = 0;  // skill * 100 + level
  std::string name, tubiao;
  std::int32_t kejishu = 0;  // its tree
  std::int32_t lvl_max = 1;
  std::int32_t lei = 0;                  // a slot is offered one skill of each kind
  std::vector<ItemCount> qianzhi_keji;   // skills and levels that come first
  std::vector<ItemCount> xiaoguo;        // the whole effect at this level
  std::vector<ItemCount> xiaohao;        // the price of reaching it
  std::vector<std::int32_t> gz_xiaoguo;  // reform recipes that it leads to

  void check(TableCheck& check) const {
    check.exists("JG_kejishuCfg", kejishu);
    for (const auto& item : xiaohao) check.exists("DaoJbiaoCfg", item.id);
  }
};

// A reform recipe: one unit and resources make one special unit.
struct JG_gaizhuangCfg {
  std::int32_t id = 0;
  std::int32_t weapon_id = 0;
  std::int32_t keji = 0;  // the skill * 100 + level that opens it
  std::vector<ItemCount> weapon_cost;
  std::int64_t gem = 0, iron = 0, petroleum = 0, copper = 0, silicon = 0;

  void check(TableCheck& check) const {
    check.exists("WuQiCfg", weapon_id);
    check.exists("jungongKJCfg", keji);
    check.that(!weapon_cost.empty(), "it consumes no unit");
  }
};

}  // namespace kite
