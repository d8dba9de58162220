/*
 * Picks the siege gift: defenders use row 1 and attackers the row of their point rank, with a
 * nonzero result choosing the winners' column and a missing row giving nothing.
 */
#include "kite/rule/war/capital_war.h"

#include "kite/config/table.h"

namespace kite {

std::vector<ItemCount> siegeGift(const CityCapitalSettlementRsp& settlement) {
  const bool won = settlement.result != 0;
  if (settlement.camp == DefenceSide) {
    const auto* row = config<SDBWdefeatCfg>().find(1);
    return !row ? std::vector<ItemCount>() : won ? row->fangshouwin : row->fangshoudefeat;
  }
  const auto* row = config<SDBWwinCfg>().find(settlement.pointRank);
  return !row ? std::vector<ItemCount>() : won ? row->jingongwin : row->jingongdefeat;
}

}  // namespace kite
