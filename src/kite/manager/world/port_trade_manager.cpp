/*
 * Keeps the player's own trading post in the login's session and turns answers about other posts
 * into a window. One answer type serves both cases: its handler compares the role with the
 * player's own, stores the data if they match, and otherwise opens a window if reqTradeInfo asked
 * for that role. Between full answers, pushes update single parts of the stored state.
 */
#include "kite/manager/world/port_trade_manager.h"

#include "kite/event/world/trade.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/role/role.h"

namespace kite {

static const ManagerRow<PortTradeManager> portTradeManagerRow;

void PortTradeManager::registerAll() {
  constexpr std::int32_t restockHour = 3;
  auto& session = *_session;
  on<TimeTriggerNotify>([this](auto& time) {
    if (time.hours == restockHour) reqMyTradeInfo();
  });
  on<TradeInfoRsp>([this](auto& info) {
    if (info.roleId == the<RoleManager>().getRoleId()) return keepOwn(info);
    // renewTradeInfo leaves visited alone, so once it is cleared, answers to a renewal stop here
    // and open nothing.
    if (_session->visited != info.roleId) return;
    _session->visited = 0;
    if (info.buildLv <= 0) return showTip("protTrade_1027");
    ifStillWanted([&] { open(PortTradeMod{info.roleId, info}); })(info);
  });
  on<TradeListNotify>([&session](auto& changed) {
    // An empty list counts as unchanged, so a stored one is emptied by a full answer through
    // keepOwn, not by this push.
    if (!changed.normalList.empty()) session.goods = changed.normalList;
    if (!changed.goldList.empty()) session.gold = changed.goldList;
    if (!changed.revenueList.empty()) session.revenue = changed.revenueList;
  });
  on<InTradeListNotify>([&session](auto& push) {
    if (push.type == InTradeListNotify::All) session.convoys.merge(push.inTradeList);
    // All has gone through merge above, Gone erases by id, and a push of another type leaves the
    // convoys as they are.
    if (push.type != InTradeListNotify::Gone) return;
    for (const auto& convoy : push.inTradeList) session.convoys.erase(convoy.id);
  });
  on<TradeDealRsp>(received());
  on<TradeBackRsp>(received());
}

void PortTradeManager::keepOwn(const TradeInfoRsp& info) {
  _session->goods = info.normalList;
  _session->gold = info.goldList;
  _session->revenue = info.revenueList;
  // The handler for TradeListNotify does not touch this count; it moves on with the next full
  // answer.
  _session->goldUpTimes = info.goldNum;
  _session->convoys.merge(info.inTradeList);
}

std::vector<ConvoyInfo> PortTradeManager::getMyInTradeList() const {
  return _session->convoys.view([](auto&) { return true; }, [](auto& convoy) { return convoy.id; });
}

void PortTradeManager::reqTradeInfo(std::int64_t roleId) {
  // A second call before the first answer overwrites this. Ask for role 7 and then 9, and the
  // answer about 7 is dropped while that about 9 opens its window.
  _session->visited = roleId;
  request(TradeInfoReq{roleId});
}

void PortTradeManager::renewTradeInfo(std::int64_t roleId) { request(TradeInfoReq{roleId}); }

void PortTradeManager::reqMyTradeInfo() { request(TradeInfoReq{the<RoleManager>().getRoleId()}); }

void PortTradeManager::reqTradeBack(std::int32_t id) {
  requestOnce<TradeBackRsp>(TradeBackReq{the<RoleManager>().getRoleId(), id});
}

}  // namespace kite
