#pragma once
#include <string>
#include <vector>

#include "kite/config/by_quality.h"
#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// Weapon parts, which every unit of one kind wears.
namespace kite {

struct PeiJianCfg {
  std::int32_t id = 0;
  std::int32_t postfix = 1;         // the kind of units that wear it
  std::int32_t type_1 = 1;          // its slot
  std::int64_t gongji = 0, hp = 0;  // in hundredths of a percent
  std::int64_t ciChuan = 0, fangYu = 0, atomAtk = 0, atomDef = 0;
  std::vector<ItemCount> fenjie;  // what it leaves when decomposed, besides the refund

  void check(TableCheck& check) const {
    check.exists("DaoJbiaoCfg", id);
    check.that(postfix >= 1 && postfix <= 4 && type_1 >= 1 && type_1 <= 10, "it fits no slot");
  }
};

// A strengthen level: its chance and growth in 1/10000, and its price in gems.
struct PJqianghuaCfg {
  std::int32_t id = 0;
  std::int64_t chance = 10000;
  std::int64_t gem_1 = 0, gem_2 = 0, gem_3 = 0, gem_4 = 0, gem_5 = 0, gem_6 = 0;
  std::int64_t value_1 = 0, value_2 = 0, value_3 = 0, value_4 = 0, value_5 = 0, value_6 = 0;

  std::int64_t gems(std::int32_t quality) const {
    return ofQuality(quality, gem_1, gem_2, gem_3, gem_4, gem_5, gem_6);
  }
  std::int64_t growth(std::int32_t quality) const {
    return ofQuality(quality, value_1, value_2, value_3, value_4, value_5, value_6);
  }
};

// A modify level, from 0: its growth in 1/10000, and its price.
struct PJgaizaoCfg {
  std::int32_t id = 0;
  std::vector<ItemCount> cost_item_1, cost_item_2, cost_item_3, cost_item_4, cost_item_5,
      cost_item_6;
  std::int64_t value_1 = 0, value_2 = 0, value_3 = 0, value_4 = 0, value_5 = 0, value_6 = 0;

  std::vector<ItemCount> cost(std::int32_t quality) const {
    return ofQuality(quality, cost_item_1, cost_item_2, cost_item_3, cost_item_4, cost_item_5,
                     cost_item_6);
  }
  std::int64_t growth(std::int32_t quality) const {
    return ofQuality(quality, value_1, value_2, value_3, value_4, value_5, value_6);
  }
};

// How a part advances to the next quality.
struct PJjinjieCfg {
  std::int32_t id = 0;
  std::int32_t next = 0;
  std::int32_t GZlvl = 0;  // the modify level that it needs
  std::vector<ItemCount> cost;

  void check(TableCheck& check) const { check.exists("PeiJianCfg", next); }
};

// A chip: `num` of them make the part.
struct PJsuipianCfg {
  std::int32_t id = 0;
  std::int32_t part = 0;
  std::int32_t num = 0;
  std::vector<ItemCount> award;  // for decomposing one

  void check(TableCheck& check) const {
    check.exists("DaoJbiaoCfg", id);
    check.exists("PeiJianCfg", part);
  }
};

// Row 1 holds the numbers that all parts share. Rates are in 1/10000.
struct PJtongyongCfg {
  std::int32_t id = 0;
  std::int32_t max = 100;         // the largest bag
  std::int32_t levels = 0;        // of strength; those above wait for the breakthrough of parts
  std::int32_t addgezi = 0;       // places that one expansion adds
  std::int64_t addgezi_cost = 0;  // and its gold
  std::int32_t item_1 = 0, item_2 = 0, item_3 = 0;      // stabilizer, blueprint, universal chip
  std::int64_t stabilizer = 0;                          // the chance that one of them adds
  std::int32_t lostLevels = 0;                          // by modifying without a blueprint
  std::int64_t qianghuafanhuan = 0, jinjiefanhuan = 0;  // refunds of gems and of modify items
};

// Rows 1 to 4 weigh attack, hit points, protection and piercing in a part's score.
struct PJpingfenCfg {
  std::int32_t id = 0;
  double value = 0;
};

// An engineer level: the proficiency it takes, and the highest extras that a recast then rolls.
struct CZgongchengshiCfg {
  std::int32_t id = 0;
  std::int64_t num = 0;
  std::vector<std::int32_t> most;

  void check(TableCheck& check) const { check.that(most.size() == 4, "there are four extras"); }
};

// Row 1: what recasting needs, and what a plain and an expert recast cost.
struct CZqitaCfg {
  std::int32_t id = 0;
  std::int32_t lvl = 0, color = 0, QHlvl = 0, GZlvl = 0;
  std::vector<ItemCount> cost;
};

// The halo of recast extra 1 to 4.
struct CZguanghuanCfg {
  std::int32_t id = 0;
  ItemCount QDtiaojian;  // the extra's property, and the value from which the halo shines
  ItemCount jineng;      // the property that it adds, in hundredths
};

// Shifting levels from a part of one quality to a part of another.
struct PJzhuanhuanCfg {
  std::int32_t id = 0;                            // the first quality * 10 + the second
  std::int64_t qianghuabili = 0, gaizaobili = 0;  // what is carried over, in 1/10000
  std::int64_t gold = 0;
};

}  // namespace kite
