#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// What the commander wears. Names and icons of pieces stand with the items; bonuses are lists of
// {property, value}.
namespace kite {

struct EquipTableCfg {
  std::int32_t id = 0;
  std::int32_t buwei = 1;    // body part, 1 to 6
  std::int32_t pinzhi = 1;   // quality
  std::int32_t level = 0;    // of the player, to wear it
  std::int32_t sanjian = 1;  // 1: a loose piece, 2: one of a suit
  std::int32_t tztype = 0;   // the suit
  std::int32_t shop = 0;     // 1: sold for `buy_cost`
  std::vector<ItemCount> buy_cost;
  std::vector<ItemCount> fenjie_green;  // what it falls into, beside a share of that price
  std::vector<ItemCount> shuxing0;      // each star and upgrade adds to it
  std::int32_t qianghua_max = 0;        // stars
  std::vector<std::vector<ItemCount>> qianghua_cost;  // of each star
  // Once the quality is raised: values in place of those above, and what comes on top.
  std::vector<ItemCount> shengpinaddshuxing, shengpinextrashuxing;
  std::vector<ItemCount> shengpin_cost1;
  std::string huoqu_method;  // text key: where it comes from

  void check(TableCheck& check) const {
    check.exists("DaoJbiaoCfg", id);
    check.exists("TaozhuangCfg", tztype);
    check.that(buwei >= 1 && buwei <= 6, "there is no such part of the body");
    check.that(std::int32_t(qianghua_cost.size()) == qianghua_max, "a star has no price");
    check.that(shop == 0 || !buy_cost.empty(), "the shop gives it away");
  }
};

struct TaozhuangCfg {
  struct Bonus {
    std::int32_t property = 0;
    std::int64_t value = 0;
    std::int32_t needs = 0;
  };

  std::int32_t id = 0;
  std::string name;                         // text key
  std::string tubiao, wenan;                // its icon, and the text key of its description
  std::int32_t pinzhi = 1, level = 0;       // those of its pieces
  std::vector<Bonus> jihuoshuxing;          // for so many pieces that are worn
  std::vector<Bonus> shengpinjihuoshuxing;  // in its place, for so many of raised quality
  std::vector<Bonus> qianghuashuxing;       // for so many stars on each of all pieces
  std::vector<Bonus> collectshuxing;        // for a tier: so many pieces were ever owned

  void check(TableCheck& check) const {
    check.that(shengpinjihuoshuxing.size() <= jihuoshuxing.size(), "a raised bonus has no normal");
  }
};

// Upgrades, by the quality of the piece.
struct EquipQianghuaCfg {
  std::int32_t id = 0;
  std::vector<std::int32_t> value;  // bonus and chance in 1/10000
  std::vector<std::int32_t> probability;
  std::vector<std::vector<ItemCount>> cost;
};

// Stones that are set into the commander's equipment.
struct EquipStoneCfg {
  struct Hole {
    std::int32_t part = 0;
    std::int32_t hole = 0;
  };

  std::int32_t id = 0;
  std::int32_t SortID = 0;  // the highest first
  std::int32_t Level = 1;
  std::vector<Hole> InlayPos;  // where it fits
  std::vector<ItemCount> Property;

  void check(TableCheck& check) const {
    check.exists("DaoJbiaoCfg", id);
    check.that(!InlayPos.empty(), "it fits nowhere");
  }
};

// What it costs to open a hole.
struct EquipStoneOpenCfg {
  std::int32_t id = 0;
  std::vector<ItemCount> Cost;
};

// What comes back of a piece, in 1/10000 of what was paid. The first row says it for all.
struct FenjieCfg {
  std::int32_t id = 0;
  std::int32_t goumai_back = 0;  // its price
  std::int32_t shengxing_back = 0, qianghua_back = 0,
               shengpin_back = 0;  // stars, upgrades, quality
};

// Materials that are exchanged for others.
struct EquipCailiaoCfg {
  std::int32_t id = 0;
  std::int32_t daojuID = 0;      // what an exchange gives
  std::vector<ItemCount> cost1;  // it takes one of these, as the player chooses,
  ItemCount cost2;               // and this

  void check(TableCheck& check) const {
    check.exists("DaoJbiaoCfg", daojuID);
    check.that(!cost1.empty() && cost2.count > 0, "it costs nothing");
    for (const auto& [material, count] : cost1) {
      check.exists("DaoJbiaoCfg", material);
      check.that(count > 0 && material != cost2.id, "a material is free, or named twice");
    }
  }
};

}  // namespace kite
