/*
 * Turns the bytes of a socket into messages on the event bus and reports the connection's own
 * changes on its channel. doConnect() makes a fresh Connection whose handlers feed receive(),
 * which cuts frames, looks up each opcode in messageTypes() and dispatches the decoded message.
 * `_connection` is the shared state: once it is replaced or cleared, handlers of the former
 * connection do nothing.
 */
#include "kite/game/net_socket.h"

#include "engine/log.h"
#include "kite/core/clashes.h"
#include "kite/event/event_name.h"

namespace kite {

std::unordered_map<std::uint32_t, MessageType>& messageTypes() {
  static std::unordered_map<std::uint32_t, MessageType> types;
  return types;
}

bool detail::know(const MessageType& type) {
  const Layout& layout = type.layout();
  claimName("opcode " + std::to_string(layout.opcode), std::string(layout.name));
  // The first type registered for an opcode stays; for a later one emplace() changes nothing and
  // this returns false.
  return messageTypes().emplace(layout.opcode, type).second;
}

NetSocket::NetSocket(std::string name, EventManager::Channel channel, EventManager& events,
                     Connect connect)
    : _name(std::move(name)), _channel(channel), _events(events), _connect(std::move(connect)) {}

NetSocket::~NetSocket() = default;

void NetSocket::doConnect(const std::string& host, int port) {
  close();
  _connection = std::make_shared<Connection>();
  // Handlers hold the connection weakly: what a former one still delivers is not heard.
  const auto current = [this, weak = std::weak_ptr(_connection)] {
    const auto mine = weak.lock();
    // A freed connection locks to null, so callers need to test only for null.
    return mine == _connection ? mine : nullptr;
  };
  const auto connected = [this, current] {
    const auto mine = current();
    if (!mine) return;
    mine->opened = true;
    _events.dispatchEvent(EventName::NET_CONNECT_OK{}, _channel);
  };
  const auto received = [this, current](std::string_view bytes) {
    if (const auto mine = current()) receive(mine, bytes);
  };
  const auto closed = [this, current](const std::string& reason) {
    const auto mine = current();
    if (!mine) return;
    // Cleared before the event goes out, so that a listener may call doConnect() without losing
    // the new connection.
    _connection = nullptr;
    if (mine->opened) {
      _events.dispatchEvent(EventName::NET_CONNECT_CLOSED{reason}, _channel);
    } else {
      _events.dispatchEvent(EventName::NET_CONNECT_ERROR{reason}, _channel);
    }
  };
  _connection->socket = _connect(host, port, {guard(connected), guard(received), guard(closed)});
}

bool NetSocket::isConnected() const {
  return _connection && _connection->socket && _connection->socket->connected();
}

void NetSocket::close() { _connection = nullptr; }

bool NetSocket::sendFrame(std::string_view message, const std::string& bytes) {
  // Tested before the empty string, because send() passes one when there is no connection either,
  // and that case has to be logged.
  if (!isConnected()) {
    engine::logLine(_name + " == nil, not sent: " + std::string(message));
    return false;
  }
  if (bytes.empty()) return false;
  _connection->socket->send(bytes);
  _events.dispatchEvent(EventName::NET_SENT{message, bytes}, _channel);
  return true;
}

void NetSocket::receive(const std::shared_ptr<Connection>& connection, std::string_view bytes) {
  connection->framer.feed(bytes);
  // A message may close the connection, or open the next one.
  while (connection == _connection) {
    const auto frame = connection->framer.next();
    if (!frame) break;
    // Goes out before the message itself, and also for an opcode without a listener or fields that
    // fail to decode.
    _events.dispatchEvent(EventName::NET_RECEIVED{frame->opcode}, _channel);
    const auto found = messageTypes().find(frame->opcode);
    if (found != messageTypes().end()) {
      const MessageType& type = found->second;
      type.arrive(_events, [&](void* message) {
        return detail::decodeFields(frame->fields, message, type.layout());
      });
    }
    _events.dispatchEvent(EventName::NET_HEARD{}, _channel);
  }
  // If a listener has replaced the connection meanwhile, a broken framer of the former one must
  // not close its successor.
  if (connection == _connection && connection->framer.broken()) {
    engine::logLine(_name + ": closed, the other side sends no frames");
    close();
    _events.dispatchEvent(EventName::NET_CONNECT_CLOSED{"impossible frame"}, _channel);
  }
}

}  // namespace kite
