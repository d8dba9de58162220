#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/socket.h"
#include "kite/core/disposable.h"
#include "kite/game/messages.h"

namespace kite {

// Opens connections: real ones in the game, recorded ones in tests.
using Connect = std::function<std::unique_ptr<engine::Socket>(const std::string& host, int port,
                                                              engine::Socket::Handlers handlers)>;

// A connection that carries messages. What arrives is dispatched on the event bus; what happens to
// the connection itself too, on its own channel: addEvent<NET_CONNECT_OK>(..., {.channel =
// ChatNet::channel}).
class NetSocket : public Disposable {
 public:
  NetSocket(std::string name, EventManager::Channel channel, EventManager& events, Connect connect);
  ~NetSocket() override;

  void doConnect(const std::string& host, int port);  // closes the former connection
  // False when there is no connection or the message cannot travel; the log then says so.
  template <Record Message>
  bool send(const Message& message) {
    return sendFrame(typeName<Message>(), isConnected() ? frame(message) : std::string());
  }
  bool isConnected() const;
  void close();

 private:
  struct Connection {
    std::unique_ptr<engine::Socket> socket;
    Framer framer;
    bool opened = false;
  };
  bool sendFrame(std::string_view message, const std::string& bytes);
  void receive(const std::shared_ptr<Connection>& connection, std::string_view bytes);

  const std::string _name;
  const EventManager::Channel _channel;
  EventManager& _events;
  const Connect _connect;
  std::shared_ptr<Connection> _connection;
};

// The connection to the game server.
struct Net : NetSocket {
  static constexpr EventManager::Channel channel = 0;
  Net(EventManager& events, Connect connect)
      : NetSocket("Net", channel, events, std::move(connect)) {}
};
struct ChatNet : NetSocket {
  static constexpr EventManager::Channel channel = 1;
  ChatNet(EventManager& events, Connect connect)
      : NetSocket("ChatNet", channel, events, std::move(connect)) {}
};
// The connection to the circle of battle reports.
struct ChatReportNet : NetSocket {
  static constexpr EventManager::Channel channel = 2;
  ChatReportNet(EventManager& events, Connect connect)
      : NetSocket("ChatReportNet", channel, events, std::move(connect)) {}
};

}  // namespace kite
