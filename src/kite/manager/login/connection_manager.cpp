#include "kite/manager/login/connection_manager.h"

#include "kite/event/event_name.h"
#include "kite/kit/text/time_text.h"
#include "kite/manager/login/login_manager.h"
#include "kite/manager/role/role_manager.h"

namespace kite {
namespace {

constexpr double patience = 3;

// Before that, the login has a time limit of its own.
bool isPlaying() { return the<Net>().isConnected() && the<RoleManager>().getRoleId() != 0; }

}  // namespace

void ConnectionManager::registerAll() {
  using namespace EventName;
  on<PlayerLoginRes>([this](auto& record) { keepTime(record.serverTime); });
  on<FetchServerTimeRsp>([this](auto& answer) { keepTime(answer.serverTime); });
  on<TimeTriggerNotify>(&ConnectionManager::keepMidnight);
  on<NET_SENT>(&ConnectionManager::setCheckCanSend);
  on<NET_RECEIVED>(&ConnectionManager::updateReceiveTime);
  // A phone that wakes up asks at once whether its connection has outlived the sleep.
  on<APP_ENTER_FOREGROUND_EVENT>(&ConnectionManager::reqServerTime);
  on<NET_CONNECT_CLOSED>([] { the<LoginManager>().loseConnection(NetError::Disconnected); });
  on<NET_CONNECT_ERROR>([] { the<LoginManager>().loseConnection(NetError::NoLogin); });
}

void ConnectionManager::keepTime(std::int64_t serverTime) {
  // The server sends whole seconds, and they take a while to arrive, so a client that is up to two
  // ahead may be right.
  const double ahead = getServerTime() - double(serverTime);
  if (ahead < 0 || ahead > 2) {
    setServerTime(double(serverTime));
    dispatchEvent(EventName::SERVER_TIME_CORRECTED{});
  }
  _session->timeHeardAt = getTimerS();
  _session->timeOwed = false;
}

// A phone that has slept through midnight hears of it hours later.
void ConnectionManager::keepMidnight(const TimeTriggerNotify& trigger) {
  constexpr double longestSilence = 60;
  if (trigger.hours == 0 && getTimerS() - _session->timeHeardAt < longestSilence)
    useMidnight(getServerTime());
}

void ConnectionManager::addServerTimeSch() {
  addCaller("FetchServerTime", [this] { reqServerTime(); }, 0, 10);
}

void ConnectionManager::reqServerTime() {
  if (!isPlaying()) return;
  // Armed before the send watch, so that this one reports when both end in the same frame.
  _session->timeOwed = true;
  removeCaller("checkConnection");
  addCaller("checkConnection", [this] { checkConnection(); }, 1, patience);
  request(FetchServerTimeReq{});
}

void ConnectionManager::checkConnection() {
  if (_session->timeOwed) doubt("checkConnection2", NetError::NoTime);
}

void ConnectionManager::setCheckCanSend() {
  if (_session->isChecking || !isPlaying()) return;
  _session->isChecking = _session->silent = true;
  addCaller("checkSendConnection", [this] { checkSendConnection(); }, 1, patience);
}

void ConnectionManager::checkSendConnection() {
  _session->isChecking = _session->silent;
  if (!_session->silent) return;
  doubt("checkSendConnection2", NetError::Silence);
  reqServerTime();  // some requests have no answer, but this one has
}

void ConnectionManager::doubt(std::string_view timer, NetError type) {
  addCaller(timer, [type] { the<LoginManager>().loseConnection(type); }, 1, patience);
  if (std::exchange(_session->inDoubt, true)) return;
  dispatchEvent(EventName::OPEN_WAITING_LAYER{.showReconn = true});
}

void ConnectionManager::updateReceiveTime() {
  _session->silent = false;
  if (!std::exchange(_session->inDoubt, false)) return;
  _session->isChecking = false;
  for (const auto* timer :
       {"checkConnection", "checkConnection2", "checkSendConnection", "checkSendConnection2"}) {
    removeCaller(timer);
  }
  dispatchEvent(EventName::CLOSE_WAITING_LAYER{});
}

const ManagerRow<ConnectionManager> connectionManagerRow{Hears::First};

}  // namespace kite
