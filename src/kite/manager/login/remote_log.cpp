/*
 * Sends log lines over a socket while logging is switched on, either by the server's CheatNotify
 * or by a direct call of setOn().
 */
#include "kite/manager/login/remote_log.h"

#include "engine/log_sink.h"
#include "engine/settings.h"
#include "kite/message/service/cheat.h"

namespace kite {

void RemoteLog::registerAll() {
  on<CheatNotify>([this](auto& cheat) {
    constexpr int remoteLogging = 1;
    if (cheat.type == remoteLogging) setOn(cheat.switch_ != 0);
  });
}

void RemoteLog::setOn(bool on) {
  auto& socket = *_logNet;
  if (!on) {
    if (std::exchange(socket, nullptr)) engine::setLogSink({});
    return;
  }
  const auto& address = the<engine::Settings>().REMOTE_LOG_ADDR;
  // The last colon parts host and port: "host:9000" gives "host" and 9000. An address without a
  // colon opens nothing, and a live connection is kept.
  const auto colon = address.rfind(':');
  if (colon == std::string::npos || (socket && socket->connected())) return;
  socket = the<Connect>()(address.substr(0, colon), std::atoi(address.c_str() + colon + 1), {});
  engine::setLogSink([&socket](std::string_view line) {
    if (socket->connected()) socket->send(std::string(line) + '\n');
  });
}

const ManagerRow<RemoteLog> remoteLogRow;

}  // namespace kite
