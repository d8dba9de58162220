#pragma once

#include "kite/message/world/trade.h"

// Trading posts: visitors of a harbor pay resources for its goods, or for gold that its owner
// offers.
namespace kite {

// So many lots, each at this price.
struct PortOffer {
  std::int32_t id = 0;
  ItemCount goods, price;
  std::int64_t amount = 0;
};

struct TradeInfoReq {
  std::int64_t roleId = 0;
};
struct TradeInfoRsp {
  std::int64_t roleId = 0;
  std::vector<PortOffer> normalList, goldList;
  std::vector<ItemCount> revenueList;   // what visitors have paid today
  std::int32_t goldNum = 0;             // offers of gold today
  std::vector<ConvoyInfo> inTradeList;  // only the player's own
  std::int32_t buildLv = 0;             // of the harbor; 0: there is none
  std::string name;
  std::int32_t goldLeft = 0;  // how often the visitor may buy gold today
};
// Lists that have changed. An empty one has not.
struct TradeListNotify {
  std::vector<PortOffer> normalList, goldList;
  std::vector<ItemCount> revenueList;
};

struct TradeDealReq {
  std::int64_t roleId = 0;
  std::int32_t id = 0;
  std::int64_t amount = 1;
  std::int64_t price = 0;  // for all, as the player has seen it
};
struct TradeDealRsp {};
struct TradeBackReq {  // takes an offer of gold back
  std::int64_t roleId = 0;
  std::int32_t id = 0;
};
struct TradeBackRsp {};
struct TradeGoldReq {
  std::int32_t type = 0;  // the resource that is asked for
  std::int64_t goldAmount = 0, costAmount = 0;
};
struct TradeGoldRsp {};

}  // namespace kite
