/*
 * Puts one question to the chosen server over a socket and an event channel of its own, apart from
 * the connection of the login. isNewPlayerReq() keeps the question and starts attempt(); an answer
 * leads to finish(), an error or a timeout through fail() to the next attempt.
 */
#include "kite/manager/login/new_player_probe.h"

#include "kite/event/event_name.h"
#include "kite/manager/login/login_manager.h"

namespace kite {
namespace {

constexpr EventManager::Channel probeChannel = 3;
constexpr auto retryTimer = "isNewPlayerReq", connectTimer = "doConnect";
constexpr int mostTries = 6;  // an attempt that hangs counts twice

}  // namespace

void NewPlayerProbe::registerAll() {
  using namespace EventName;
  const Hearing own{.channel = probeChannel};
  const auto retry = [this] { addCaller(retryTimer, [this] { fail(1); }, 1, 0.5); };
  addEvent<NET_CONNECT_OK>([this] { _probe->socket->send(IsNewPlayerReq{_probe->account}); }, own);
  addEvent<NET_CONNECT_ERROR>(retry, own);
  addEvent<NET_CONNECT_CLOSED>(retry, own);
  on<IsNewPlayerRsp>([this](auto& answer) { finish(answer.isNewPlayer != 0); });
}

void NewPlayerProbe::isNewPlayerReq(std::string account, Told told) {
  _probe->account = std::move(account);
  _probe->told = std::move(told);
  _probe->tries = 0;
  if (!_probe->socket)
    _probe->socket =
        std::make_unique<NetSocket>("ProbeNet", probeChannel, the<EventManager>(), the<Connect>());
  attempt();
}

void NewPlayerProbe::attempt() {
  // The timers of the attempt before must go, or they would count against this one.
  for (const auto* timer : {retryTimer, connectTimer}) removeCaller(timer);
  const auto [host, port] = the<LoginManager>().serverAddress();
  _probe->socket->doConnect(host, port);
  addCaller(connectTimer, [this] { fail(2); }, 1, 5);
}

// Seven quick failures end the search, or four that hang: 2, 4, 6, then 8, which is above 6.
void NewPlayerProbe::fail(int cost) {
  _probe->tries += cost;
  _probe->tries > mostTries ? finish({}) : attempt();
}

void NewPlayerProbe::finish(std::optional<bool> isNew) {
  // Taken out before it is called, so a second answer finds nothing to tell, and the caller may
  // ask anew from within.
  const auto told = std::exchange(_probe->told, {});
  if (!told) return;
  for (const auto* timer : {retryTimer, connectTimer}) removeCaller(timer);
  _probe->socket->close();
  told(isNew);
}

const ManagerRow<NewPlayerProbe> newPlayerProbeRow;

}  // namespace kite
