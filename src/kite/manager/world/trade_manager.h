#pragma once

#include "kite/game/base_manager.h"
#include "kite/message/world/trade.h"

namespace kite {

// Trade: the goods and taxes of the player's harbor, the player's convoys, and the trade shop.
class TradeManager final : public BaseManager {
 public:
  const std::vector<TradeGoods>& getGoods() const { return _session->goods.rows(); }
  std::vector<TradeDealRecord> getDealRecords() const;  // the uncollected first, then the newest
  int getCanTaskTaxCount() const;
  const std::vector<ConvoyInfo>& getMyInTradeList() const { return _session->convoys; }
  const TradeTimeNotify& getRemainCount() const { return _session->left; }
  std::int32_t getExchangeNumById(std::int32_t id) const;
  static std::int32_t getHarborLevel();  // 0: it is not built

  void reqTradeCenterInfo() { request(TradeCenterInfoReq{}); }
  void reqOtherTradeInfo(std::int64_t roleId) { request(PlayerTradeCenterInfoReq{roleId}); }
  void reqCityTradeInfo(std::int32_t pos) { request(CityTradeItemsReq{pos}); }
  void reqTradeHarborInfo() { request(TradeHarborInfoReq{}); }
  void reqTradeTaxSetting(std::int32_t itemId, std::int32_t tax) {
    request(TradeTaxSettingReq{itemId, tax});
  }
  void reqTradeCityTaxSetting(std::int32_t pos, std::int32_t itemId, std::int32_t tax) {
    request(CityTradeSetTaxReq{pos, itemId, tax});
  }
  void reqTradeTakeTax(std::int64_t id, bool isAll) {
    requestOnce<TradeTakeTaxRsp>(TradeTakeTaxReq{id, isAll}, id);
  }
  void reqAddAmount(std::int32_t id) {
    requestOnce<TradeAddItemAmountRsp>(TradeAddItemAmountReq{id});
  }
  // Opens the goods at that place again if the convoy is refused because their tax has changed.
  void awaitDeparture(std::int32_t pos, std::int64_t harborOwner) {
    _session->leaving = {pos, harborOwner};
  }
  void reqTradeDetailInfo(std::int32_t pos) { request(TradeDetailReq{pos}); }
  void reqTradeShopInfo() { request(TradeShopInfoReq{}); }
  void reqTradeShopItemExchange(std::int32_t id, std::int32_t count = 1) {
    requestOnce<TradeShopItemExchangeRsp>(TradeShopItemExchangeReq{id, count});
  }

 private:
  struct Session {
    KeyedList<TradeGoods> goods{{.key = &TradeGoods::key}};
    KeyedList<TradeDealRecord> deals{{.key = &TradeDealRecord::id}};
    std::vector<ConvoyInfo> convoys;
    TradeTimeNotify left;
    struct Departure {
      std::int32_t pos = 0;          // 0: none is under way
      std::int64_t harborOwner = 0;  // 0: it goes to a city
    } leaving;
    KeyedList<KeyInt32> exchanged{{.key = &KeyInt32::key}};
  };
  void registerAll() override;

  PerLogin<Session> _session{this};
};

}  // namespace kite
