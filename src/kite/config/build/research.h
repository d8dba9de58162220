#pragma once
#include <string>
#include <vector>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// The research lab, the refit plant and the workshop.
namespace kite {

// A technology of the lab. Its name and effect are those of the skill with the same id.
struct YJSjinengCfg {
  std::int32_t id = 0;
  std::int32_t paixu = 0;       // order in the list
  std::int32_t lv_kaiqi = 1;    // lab level at which it opens
  std::int32_t skill_kind = 0;  // 1: the research discount lowers its resource costs
  std::string attribute;        // of the player, which the server raises by the effect
  std::int32_t mined = 0;       // the resource whose mines yield more

  void check(TableCheck& check) const {
    check.exists("SkillCfg", id);
    check.exists("YJSjinengxiaohaoCfg", id * 1000LL + 1);
  }
};

// One level of a lab or future technology.
struct YJSjinengxiaohaoCfg {
  std::int64_t id = 0;                                           // technology * 1000 + level
  std::int32_t lv_yjs = 0, lv_shiyanshi = 0, lv_zhihuiguan = 0;  // lab, prestige, player level
  std::int64_t time = 0;
  std::int64_t gem = 0, iron = 0, petroleum = 0, copper = 0, silicon = 0;
  std::vector<ItemCount> item_cost;

  void check(TableCheck& check) const {
    check.exists("SkillCfg", id / 1000);
    check.that(time > 0, "it takes no time");
    for (const auto& item : item_cost) check.exists("DaoJbiaoCfg", item.id);
  }
};

// The technology points that a prestige level takes in all.
struct SYSshengjiCfg {
  std::int32_t id = 0;
  std::int64_t kejidian = 0;
};

// An agent and what a mission brings.
struct TeGongCfg {
  std::int32_t id = 0;
  std::string name, icon;
  std::int32_t lv_yjs = 1;  // lab level
  std::int64_t time = 0;
  std::int64_t kejidian = 0;  // technology points
  std::vector<ItemCount> cost, reward;
  std::int32_t finds = 0;  // a row of TeShuJiangLiCfg, of which the agent brings one item at random

  void check(TableCheck& check) const {
    check.exists("TeShuJiangLiCfg", finds);
    for (const auto& item : reward) check.exists("DaoJbiaoCfg", item.id);
  }
};

// A special reward: `count` of one of the items, for a price.
struct TeShuJiangLiCfg {
  std::int32_t id = 0;
  std::string name;
  ItemCount cost;
  std::int32_t count = 1;
  std::vector<std::int32_t> items;

  void check(TableCheck& check) const {
    check.that(!items.empty(), "it offers nothing");
    for (const auto item : items) check.exists("DaoJbiaoCfg", item);
  }
};

struct KeXueJiaCfg {
  struct Help {
    std::int32_t level = 0;  // the highest technology level that the scientist helps with
    std::int32_t speed = 0;  // in 1/10000
  };
  std::int32_t id = 0;
  std::string name, icon;
  Help xiaoguo;
  std::int32_t num = 0, needLv = 0;  // so many technologies must have this level
  std::vector<ItemCount> cost;
};

// Goods of the workshop, by their item id.
struct ZhiZGCgongnengCfg {
  std::int32_t id = 0;
  std::int32_t paixu = 0;
  std::int32_t lv = 1;    // of the workshop
  std::int32_t max = 10;  // in one order
  std::int64_t time = 0;
  std::vector<ItemCount> cost;

  void check(TableCheck& check) const {
    check.exists("DaoJbiaoCfg", id);
    check.that(time > 0 && !cost.empty(), "it costs nothing");
  }
};

// A unit that the refit plant makes. Its cost names the unit that is refitted.
struct GZGCshengchanCfg {
  std::int32_t id = 0;
  std::int32_t type = 1;  // line, which is the kind of units
  std::int32_t index = 0;
  std::int32_t lv_1 = 0, lv_2 = 0;  // levels of the player and of the line's factory
  ItemCount jihuo_skillidlv;        // a talent and its level
  std::int64_t time = 0;
  std::vector<ItemCount> cost;

  void check(TableCheck& check) const {
    check.exists("WuQiCfg", id);
    check.that(type >= 1 && type <= 4, "there is no such line");
    check.that(time > 0 && !cost.empty(), "it costs nothing");
  }
};

// A unit that can be remodeled, or one of its variants.
struct WQGZCfg {
  std::int32_t id = 0;
  std::int32_t leixing = 1;
  std::int32_t paixu = 0;
  std::vector<std::int32_t> ziWuQi;  // its variants; empty on a variant
  std::int32_t belongwuqi = 0;       // the base unit of a variant
  std::int32_t lv_2 = 0;             // level of the refit plant
  ItemCount openjineng;              // the remodel skill and level that open a variant
  std::int64_t time = 0;
  std::vector<ItemCount> cost;  // of one variant, besides one base unit

  void check(TableCheck& check) const {
    check.exists("WuQiCfg", id);
    check.exists("WQGZCfg", belongwuqi);
    check.exists("WQGZskillCfg", openjineng.id);
  }
};

struct WQGZskillCfg {
  std::int32_t id = 0;
  std::int32_t belongwuqi = 0;
  std::int32_t paixu = 0;
  std::vector<ItemCount> cost;  // of level 1; level n costs n times as much

  void check(TableCheck& check) const {
    check.exists("SkillCfg", id);
    check.exists("WQGZCfg", belongwuqi);
  }
};

// The remodel skills whose effects reach a unit.
struct WQGZrelateskillCfg {
  std::int32_t id = 0;
  std::vector<std::int32_t> skillid;

  void check(TableCheck& check) const {
    for (const auto skill : skillid) check.exists("WQGZskillCfg", skill);
  }
};

}  // namespace kite
