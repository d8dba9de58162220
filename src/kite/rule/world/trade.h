#pragma once

#include "kite/config/world/map.h"
#include "kite/config/world/trade.h"
#include "kite/message/world/march.h"
#include "kite/rule/troop/march.h"

namespace kite {
namespace GameDef {

inline constexpr double SEA_WAR_TIME = 5;  // seconds before its arrival in which a convoy is safe

}  // namespace GameDef

bool isTradeCity(const ChengShiCfg& city);

// Where goods are offered.
struct TradePlace {
  bool isCity = false;
  std::int32_t harborLv = 0;
};

std::int32_t itemOfGoods(TradePlace place, std::int32_t key);  // 0: there are no such goods
std::int64_t stockCapacity(TradePlace place, std::int32_t key);
std::int64_t refilledStock(std::int32_t harborLv, const TradeGoods& goods);
TradeOffer tradeOfferOf(TradePlace place, const TradeGoods& goods, bool isTradeDay);

// What a trading post takes of `payment` for so much of these goods, without its owner's tax.
std::int64_t swapPrice(ItemCount goods, std::int32_t payment);
// What one gold may cost there, in this resource. {0, 0}: it is not traded.
std::pair<std::int64_t, std::int64_t> goldPrices(std::int32_t payment);

std::int32_t getTimeByDistance(std::int32_t tiles);  // seconds until a convoy is met
// The tile of a troop that has come this share of its way.
std::int32_t tileOnTheWay(std::int32_t from, std::int32_t to, double share);

}  // namespace kite
