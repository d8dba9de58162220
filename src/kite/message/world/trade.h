/*
 * Carries the messages of convoy trade as plain data, with no behavior of its own. A player looks
 * up goods and their tax as TradeGoods, at a harbor or a trade city; convoys under way come back
 * as ConvoyInfo, and the tax that visitors leave as TradeDealRecord, to be collected by id.
 * Notices later update the records, the convoys and the remaining trades and attacks. The types
 * for goods, items and countdowns come in through map_event.h, and port_trade.h builds on
 * ConvoyInfo.
 */
#pragma once

#include "kite/message/world/map_event.h"

namespace kite {
namespace Code {
constexpr std::int32_t HarborMissing = 22230;
constexpr std::int32_t TradeTaxChanged = 22231;
constexpr std::int32_t TradeSoldOut = 22232;
constexpr std::int32_t ConvoyTooFar = 22233;
}  // namespace Code

struct TradeCenterInfoReq {};
struct TradeCenterInfoRsp {
  std::vector<TradeGoods> itemList;
};
struct PlayerTradeCenterInfoReq {
  std::int64_t roleId = 0;
};
struct PlayerTradeCenterInfoRsp {
  std::vector<TradeGoods> itemList;
  std::int64_t roleId = 0;
  std::string name;
  std::int32_t pos = 0, harborLv = 0;
};
struct CityTradeItemsReq {
  std::int32_t pos = 0;
};
struct CityTradeItemsRsp {
  std::vector<TradeGoods> itemList;
  std::int32_t pos = 0;
  std::int32_t maySetTax = 0;
};
struct CityTradeSetTaxReq {  // answered like CityTradeItemsReq
  std::int32_t pos = 0, itemId = 0, tax = 0;
};

// What a visitor has left as tax.
struct TradeDealRecord {
  std::int64_t id = 0;
  std::int32_t state = 0;  // 1: collected
  std::int64_t time = 0;
  std::string name;
  ItemCount tax;
};
struct ConvoyInfo {
  std::int64_t id = 0, roleId = 0, corpsId = 0;
  std::string name;
  std::int32_t lv = 0;
  // Trading kinds are 15, 16 and 20, not a run; a range test would take in 17 to 19, which chat
  // links use.
  std::int32_t type = 0;  // TroopType
  std::int32_t pos = 0;   // where it trades
  ItemCount cargo;
  Countdown leftTime;
};
struct TradeHarborInfoReq {};
struct TradeHarborInfoRsp {
  std::vector<TradeDealRecord> tradeHisItemList;
  std::int32_t tradeTimeLeft = 0, attackTimeLeft = 0;
  std::vector<ConvoyInfo> inTradeList;
};
// On this scale a taxValue of 250 is 2.5 percent.
struct TradeTaxSettingReq {
  std::int32_t itemId = 0, taxValue = 0;  // the goods, and 1/10000
};
struct TradeTaxSettingRsp {
  std::int32_t itemId = 0, taxValue = 0;
};
struct TradeTakeTaxReq {
  std::int64_t id = 0;
  std::int32_t takeAll = 0;
};
struct TradeTakeTaxRsp {
  std::int64_t id = 0;
  std::int32_t takeAll = 0;
};
struct TradeAddItemAmountReq {
  std::int32_t id = 0;
};
struct TradeAddItemAmountRsp {
  std::int32_t id = 0;
};
struct TradeAddHisDataNotify {
  TradeDealRecord hisItem;
};
struct TradeTimeNotify {
  std::int32_t tradeTimeLeft = 0, attackTimeLeft = 0;
};
// After some have gone, the whole list follows.
struct InTradeListNotify {
  enum Type : std::int32_t { All, Gone };
  std::int32_t type = All;
  std::vector<ConvoyInfo> inTradeList;
};

// The convoys that trade at a tile, on their way there and back too.
struct TradeDetailReq {
  std::int32_t pos = 0;
};
struct TradeDetailRsp {
  std::int32_t pos = 0;
  std::vector<ConvoyInfo> convoys;
};
struct TradeShopInfoReq {};
struct TradeShopInfoRsp {
  std::vector<KeyInt32> exchangedItems;  // today
};
// A request that names only idx asks for one, while the count of an untouched answer is 0.
struct TradeShopItemExchangeReq {
  std::int32_t idx = 0, count = 1;
};
struct TradeShopItemExchangeRsp {
  std::int32_t idx = 0, count = 0;
};

}  // namespace kite
