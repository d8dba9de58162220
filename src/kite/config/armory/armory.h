#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/config/bag/item.h"
#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// Units, called weapons, and the ammunition for them.
namespace kite {

struct WuQiCfg {
  std::int32_t id = 0;  // rises with `index`; from 20000000 on: special units
  std::string name;     // text key
  std::string icon;
  std::int32_t leixing = 1;  // kind, and the factory that makes it: 1 tank, 2 infantry, 3 aircraft,
                             // 4 missiles
  std::int32_t pinzhi = 1;   // quality
  std::int32_t paixu = 0;    // order within a quality
  std::int64_t zhanli = 0;   // power, and load, of one
  std::int64_t zaizhong = 0;

  std::int64_t gongji = 0;  // attack
  std::int64_t hp = 0;
  std::int64_t mingzhong = 0;  // hit, dodge, critical and its defense in hundredths of a percent
  std::int64_t shanbi = 0;
  std::int64_t baoji = 0;
  std::int64_t kangbao = 0;
  std::int64_t atomRate = 0;  // times 10000: how often nuclear attack counts beyond the first time
  // How long the bars of the first five that it has are drawn, in their order.
  static constexpr std::int32_t longestBar = 200;
  std::vector<std::int32_t> shuxingzhu;

  // Production, from the table of its factory (joined_tables.h). Those without a place in a
  // factory's list come from elsewhere.
  std::int32_t index = 0;
  std::int32_t shifoutupo = 0;  // 1: listed once the factory has broken through
  std::int32_t lv_1 = 0;        // needs: the player's level, that of the factory, a technology
  std::int32_t lv_2 = 0;
  ItemCount futurekeji;
  std::int64_t time = 0;                         // seconds for one
  std::vector<ItemCount> shengjie_cost;          // of one
  std::vector<std::int64_t> res_price;           // gold for 1000 of each of those
  std::int32_t SpeedTianfu = 0, CostTianfu = 0;  // technologies that make it quicker and cheaper

  std::int64_t jinbi = 0, baoshi = 0;      // from XiuLiCfg: repair of one, in gold or gems
  std::int64_t hfjinbi = 0, hfbaoshi = 0;  // the same while servers are being merged

  std::int32_t wuqifenye = 1;  // page of the catalog
  std::int32_t ziwuqi = 0;     // 1: only made by remodeling

  void check(TableCheck& check) const {
    check.that(leixing >= 1 && leixing <= 4, "there is no such kind");
    check.that(index == 0 || (time > 0 && !shengjie_cost.empty()), "it costs nothing");
    check.that(res_price.size() == shengjie_cost.size(), "a material has no price in gold");
    for (const auto length : shuxingzhu) check.that(length <= longestBar, "a bar is too long");
    for (const auto& price : shengjie_cost) check.exists("DaoJbiaoCfg", price.id);
    for (const auto technology : {futurekeji.id, SpeedTianfu, CostTianfu})
      check.exists("SkillCfg", technology);
  }
};

using BGCshengchanCfg = WuQiCfg;
using TZBshengchanCfg = WuQiCfg;
using ZSJshengchanCfg = WuQiCfg;
using DDGCshengchanCfg = WuQiCfg;
using XiuLiCfg = WuQiCfg;

// What the sheet of a unit tells beside its numbers.
struct WuQZLCfg {
  std::int32_t id = 0;
  std::string desc;  // text key

  void check(TableCheck& check) const { check.exists("WuQiCfg", id); }
};

// The most units in one order, from a player's level on.
struct BGCteshuCfg {
  std::int32_t id = 0;
  std::int32_t lvl = 0;
  std::int32_t max = 0;
};

// The lowest quality that sweeps ask for, from a factory level on.
struct SaoDangCfg {
  std::int32_t id = 0;
  std::int32_t wuqipinzhi = 1;
};

// What gives bonuses to units names them by id; here stands which property that is, and of which
// units. 0 stands for all.
struct WuQiTypeCfg {
  std::int32_t id = 0;
  std::string shuxingName;
  std::int32_t wuqitype = 0;  // kind
  std::int32_t pinzhi = 0;    // quality

  void check(TableCheck& check) const { check.exists("ShuXingBiaoCfg", id); }
};

struct DanYaoCfg {
  std::int32_t id = 0;  // shown like an item, so no item may have it
  std::string name;     // text keys
  std::string icon;
  std::int32_t pinzhi = 1;
  std::int32_t bingzhong = 1;  // kind of units
  std::int32_t paixu = 0;
  std::int32_t naijiu = 1;                // durability of a new piece
  std::vector<std::int32_t> shiyongwuqi;  // units that it serves

  // From DanYaoShengChanCfg.
  std::int32_t lv_2 = 1;             // level of its factory
  std::int32_t shengchanjineng = 0;  // technology that speeds it up
  std::int64_t time = 0;             // seconds for a piece
  std::vector<ItemCount> shengchancost;

  void check(TableCheck& check) const {
    for (auto weapon : shiyongwuqi) check.exists("WuQiCfg", weapon);
    check.that(time > 0 && !shengchancost.empty(), "it costs nothing");
    for (const auto& price : shengchancost) check.exists("DaoJbiaoCfg", price.id);
    check.exists("SkillCfg", shengchanjineng);
    check.that(!config<DaoJbiaoCfg>().find(id), "an item has its id");
  }
};

using DanYaoShengChanCfg = DanYaoCfg;

// How a kind of fight uses ammunition up.
struct DanYaoCostCfg {
  std::int32_t id = 0;
  std::string buzhendesc;  // text key
};

}  // namespace kite
