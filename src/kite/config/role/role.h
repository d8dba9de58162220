#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// What a player's record holds, and what grows with the player's level, rank and prosperity.
namespace kite {

// Attributes of players and properties of units, by the ids that messages, prices and bonuses use.
struct ShuXingBiaoCfg {
  std::int32_t id = 0;
  std::string attrName;        // the field of Role, if the player's record has it
  std::string attrDes;         // text key of its name
  std::int32_t valueType = 1;  // 2: a percentage, multiplied by 100
  std::string icontype;
};

// Levels of the commander. Breakthroughs count as levels; the last row also serves all levels above
// it.
struct ShengJiCfg {
  std::int32_t id = 0;
  std::int64_t jingYan = 0;      // experience to the next level
  std::int32_t jianZaoDL = 1;    // places in the queues: buildings
  std::int32_t zhizaoDL = 1;     // goods of the workshop
  std::int32_t keJiDL = 1;       // research
  std::int32_t shengChanDL = 1;  // weapons and ammunition
  std::int32_t xingJunDL = 1;    // marches
};

// Military ranks.
struct JunXianCfg {
  std::int32_t id = 0;
  std::string name;     // text key
  std::int32_t hp = 0;  // bonuses in hundredths of a percent
  std::int32_t gongji = 0;
  std::vector<ItemCount> jiangli;  // its daily pay,
  std::int64_t shengwang = 0;      // and the prestige that comes with it
  std::int64_t jungong = 0;        // the merit and the level that it requires
  std::int32_t xuqiulvl = 0;
  std::int32_t renshu = 0;   // only so many of the players with the most merit get it; 0: anybody
  std::int32_t daibing = 0;  // more units in each place of a formation
  std::int32_t haidaocishu = 0;  // more attacks on pirates
  std::string tubiao;            // icon
};

// Morale, the best first. Bad morale takes from the bonus of the rank.
struct ShiQiCfg {
  std::int32_t id = 0;
  std::int32_t bili = 0;                    // morale from which the row holds; 10000 is full
  std::int32_t shuxing = 0, sunbinglv = 0;  // in 1/10000; the second adds to the losses of a fight
  std::string name;                         // text key
  std::string icon;
};

// Prosperity levels.
struct FanRongDuLvLCfg {
  static constexpr std::int32_t noBuilding = 999;  // among those asked for: the threshold itself

  std::int32_t id = 0;
  std::int64_t fanrongdu = 0;
  std::int32_t daibing = 0;        // more units in each place of a formation
  std::vector<ItemCount> jianzhu;  // asked for: {building type, level}
  std::vector<ItemCount> shuxing;  // {property, value} for all units

  void check(TableCheck& check) const {
    for (const auto& building : jianzhu)
      if (building.id != noBuilding) check.exists("JianZhuLeiXingCfg", building.id);
  }
};

// The line below which a base is a ruin: its id is the part of the highest prosperity, in 1/10000.
struct FanRongDuHuifuCfg {
  std::int32_t id = 0;
};

// What a point of lost prosperity costs, from a repair value on: for ruins, and for other bases.
struct FanRongXiuFuCfg {
  std::int64_t id = 0;
  double jingkuang1 = 0, jinbixiaohao1 = 0;  // gems, gold
  double jingkuang2 = 0, jinbixiaohao2 = 0;
};

// Energy for gold, by the number of the purchase.
struct NengLiangCfg {
  std::int32_t id = 0;
  std::int64_t cost = 0;
  std::int64_t add_energy = 0;
};

// What a player does not see before some level.
struct xianzhiCfg {
  std::int32_t id = 0;
  std::int32_t style = 0;   // LevelGate
  std::int32_t mubiao = 0;  // id of the officer, weapon ...
  std::int32_t level = 0;

  void check(TableCheck& check) const { check.that(level > 0, "level is not above 0"); }
};

// Single numbers and short lists that rules depend on. Each feature has a file of its own.
struct CommonCfg {
  std::string id;
  std::int64_t value = 0;
  std::vector<std::vector<std::int32_t>> list;
};

}  // namespace kite
