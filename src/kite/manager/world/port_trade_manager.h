#pragma once

#include "kite/game/base_manager.h"
#include "kite/message/world/port_trade.h"

namespace kite {

// Trading posts: what the player's own one sells and earns, the deals at those of others, and the
// player's ships under way.
class PortTradeManager final : public BaseManager {
 public:
  const std::vector<PortOffer>& getMyNormalDatas() const { return _session->goods; }
  const std::vector<PortOffer>& getMyGoldDatas() const { return _session->gold; }
  const std::vector<ItemCount>& getMyRevenueList() const { return _session->revenue; }
  std::int32_t getGoldUpTimes() const { return _session->goldUpTimes; }
  std::vector<ConvoyInfo> getMyInTradeList() const;  // by id

  // The answer about another player opens the window of that trading post.
  void reqTradeInfo(std::int64_t roleId);
  // Asks for what that window shows. However many answers are on their way, none opens it again.
  static void renewTradeInfo(std::int64_t roleId);
  void reqMyTradeInfo();
  void reqTradeDeal(const TradeDealReq& deal) { requestOnce<TradeDealRsp>(deal); }
  void reqTradeBack(std::int32_t id);
  void reqTradeGold(std::int32_t payment, std::int64_t gold, std::int64_t cost) {
    requestOnce<TradeGoldRsp>(TradeGoldReq{payment, gold, cost});
  }

 private:
  struct Session {
    std::vector<PortOffer> goods, gold;
    std::vector<ItemCount> revenue;
    std::int32_t goldUpTimes = 0;
    std::int64_t visited = 0;  // the player whose trading post opens with the answer
    KeyedList<ConvoyInfo> convoys{{.key = &ConvoyInfo::id}};
  };
  void registerAll() override;
  void keepOwn(const TradeInfoRsp& info);

  PerLogin<Session> _session{this};
};

}  // namespace kite
