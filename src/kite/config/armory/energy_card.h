#pragma once
#include <string>
#include <vector>

#include "kite/config/by_quality.h"
#include "kite/config/table_check.h"
#include "kite/core/item_count.h"

// Energy cards, which are mounted on one type of unit.
namespace kite {

// A unit that takes cards.
struct xikawuqiCfg {
  std::int32_t id = 0;
  std::int32_t type = 1;  // the kind under which it is listed
  std::int32_t index = 0;
  std::int32_t ziwuqi = 0;            // 1: a remodeled variant
  std::int32_t type_2 = 0, lv_2 = 0;  // the building and level that open its cards

  void check(TableCheck& check) const {
    check.exists("WuQiCfg", id);
    check.exists("JianZhuCfg", type_2);
  }
};

struct xikaCfg {
  std::int32_t id = 0;
  std::string name, postfix;
  std::int32_t type = 1;  // 1 goes into slots 1 and 2, 2 into slots 3 and 4
  std::int32_t pinzhi = 1, paixu = 0;
  std::int32_t tujiantype = 1;          // group of the handbook
  std::vector<std::int32_t> bingzhong;  // the kinds of units that it fits: one, or all four
  std::vector<ItemCount> shuxing;       // properties and their base values
  std::vector<ItemCount> fenjie;        // what it leaves when decomposed

  void check(TableCheck& check) const {
    check.exists("DaoJbiaoCfg", id);
    check.exists("xikapeiyangCfg", id);
    for (const auto& property : shuxing) check.exists("ShuXingBiaoCfg", property.id);
  }
};

// A piece: `num` of them make the card.
struct xikasuipianCfg {
  std::int32_t id = 0;
  std::string name, postfix;
  std::int32_t pinzhi = 1, paixu = 0;
  std::int32_t xika_id = 0;
  std::int32_t num = 0;
  std::vector<ItemCount> award;  // for decomposing one

  void check(TableCheck& check) const {
    check.exists("DaoJbiaoCfg", id);
    check.exists("xikaCfg", xika_id);
  }
};

// A card level: its bonus and refund in 1/10000, and its price.
struct xikashengjiCfg {
  std::int32_t id = 0;
  std::int64_t fanhuanbili = 0;
  std::int64_t value_1 = 0, value_2 = 0, value_3 = 0, value_4 = 0, value_5 = 0, value_6 = 0;
  std::vector<ItemCount> cost_1, cost_2, cost_3, cost_4, cost_5, cost_6;

  std::int64_t bonus(std::int32_t quality) const {
    return ofQuality(quality, value_1, value_2, value_3, value_4, value_5, value_6);
  }
  std::vector<ItemCount> cost(std::int32_t quality) const {
    return ofQuality(quality, cost_1, cost_2, cost_3, cost_4, cost_5, cost_6);
  }
};

// Fostering a card. Rates are in 1/10000.
struct xikapeiyangCfg {
  std::int32_t id = 0;
  // From foster level 1: the bonus for each level, of the first two properties and of the others.
  std::vector<std::int64_t> putongcent, teshucent;
  // From foster level 0: the price of reaching it, and the highest card level that it allows.
  std::vector<ItemCount> peiyangcost;
  std::vector<std::int32_t> maxlv;
  std::int64_t fanhuanbili = 0;

  void check(TableCheck& check) const {
    check.that(peiyangcost.size() == maxlv.size(), "a foster level has no price");
  }
};

}  // namespace kite
