/*
 * Keeps the player's trade data in step with the server and brings back the goods window when a
 * convoy is refused over a changed tax. The harbor answer, asked for at entry and midnight, fills
 * deals, convoys and remaining counts; the goods come from an answer of their own. After a single
 * action the handlers adjust the stored rows themselves instead of asking for the whole list
 * again.
 */
#include "kite/manager/world/trade_manager.h"

#include "kite/core/sum.h"
#include "kite/event/world/map_events.h"
#include "kite/event/world/trade.h"
#include "kite/kit/screen/gain.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/message/error.h"
#include "kite/message/role/role.h"
#include "kite/rule/build/build.h"
#include "kite/rule/world/trade.h"

namespace kite {

static const ManagerRow<TradeManager> tradeManagerRow;

void TradeManager::registerAll() {
  constexpr std::int32_t restockHour = 3;
  auto& session = *_session;
  askAt(When::Entry, TradeHarborInfoReq{});
  askAt(When::Midnight, TradeHarborInfoReq{});
  on<TimeTriggerNotify>([this](auto& time) {
    if (time.hours == restockHour) reqTradeCenterInfo();
  });
  on<TradeCenterInfoRsp>(replace(session.goods, &TradeCenterInfoRsp::itemList));
  on<TradeHarborInfoRsp>(
      replace(session.deals, &TradeHarborInfoRsp::tradeHisItemList),
      set(session.convoys, &TradeHarborInfoRsp::inTradeList),
      [&session](auto& info) { session.left = {info.tradeTimeLeft, info.attackTimeLeft}; });
  on<TradeTaxSettingRsp>(patch(session.goods, &TradeTaxSettingRsp::itemId,
                               [](auto& goods, auto& answer) { goods.tax = answer.taxValue; }));
  on<TradeTakeTaxRsp>(
      tip("common_10009"),
      [&session](auto& taken) {
        // takeAll marks every deal, otherwise only the one with the answered id. State 1 takes a
        // deal out of getCanTaskTaxCount and sorts it behind the uncollected ones. The rows are
        // read-only, hence the find for each change.
        for (const auto& deal : session.deals.rows())
          if (taken.takeAll == 1 || deal.id == taken.id) session.deals.find(deal.id)->state = 1;
      },
      received());
  on<TradeAddItemAmountRsp>(
      patch(session.goods, &TradeAddItemAmountRsp::id, [](auto& goods, auto&) {
        // The answer's id only picks the row; the new stock is worked out here. refilledStock gets
        // the row as it was before refreshTimes goes up, so keep this order.
        goods.amount = refilledStock(getHarborLevel(), goods);
        addFitted(goods.refreshTimes, 1);
      }));
  on<TradeAddHisDataNotify>(merge(session.deals, &TradeAddHisDataNotify::hisItem));
  // This push also ends the wait begun by awaitDeparture, so a later tax refusal does not open a
  // window for that convoy.
  on<TradeTimeNotify>(keep(session.left), [&session] { session.leaving = {}; });
  on<ErrCodeNotify>([&session](auto& refusal) {
    if (refusal.code != Code::TradeTaxChanged || session.leaving.pos == 0) return;
    // Emptied before opening, so a repeated refusal opens nothing more. A departure of {120, 0}
    // leads to the city at 120, one of {120, 77} to the goods of role 77.
    const auto [pos, harborOwner] = std::exchange(session.leaving, {});
    harborOwner != 0 ? open(TradeOtherMod{harborOwner}) : open(TradeCityMod{pos});
  });
  on<InTradeListNotify>(set(session.convoys, &InTradeListNotify::inTradeList));
  on<TradeShopInfoRsp>(replace(session.exchanged, &TradeShopInfoRsp::exchangedItems));
  on<TradeShopItemExchangeRsp>(
      [this](auto& done) {
        // Builds on the known count, or on 0 for an item not exchanged yet: 3 known and 2 more are
        // stored as 5.
        KeyInt32 exchanged{done.idx, getExchangeNumById(done.idx)};
        addFitted(exchanged.value, done.count);
        _session->exchanged.merge({exchanged});
      },
      received());
  // The event is a question: the handler writes the number into it for the sender to read.
  on<EventName::TRADES_UNDER_WAY>(
      [&session](auto& trades) { trades.count = int(session.convoys.size()); });
}

// State sorts upward and time downward: deals of (state, time) (0, 10), (1, 30) and (0, 20) come
// out with times 20, 10, 30. The id settles equal times.
std::vector<TradeDealRecord> TradeManager::getDealRecords() const {
  return _session->deals.view(
      [](auto&) { return true; },
      [](auto& deal) { return std::tuple(deal.state, -deal.time, -deal.id); });
}

int TradeManager::getCanTaskTaxCount() const {
  return int(std::ranges::count(_session->deals.rows(), 0, &TradeDealRecord::state));
}

std::int32_t TradeManager::getExchangeNumById(std::int32_t id) const {
  const auto* exchanged = _session->exchanged.find(id);
  return exchanged ? exchanged->value : 0;
}

std::int32_t TradeManager::getHarborLevel() {
  return std::int32_t(CommanderProsperity::getHighestBuilding(Harbour));
}

}  // namespace kite
