#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/clock.h"
#include "engine/socket.h"
#include "server/answer.h"

namespace server {

// The game server on this device: game, chat and report circle on one port of the loopback. It does
// nothing but in poll(), which its owner calls in the Network phase.
class Server {
 public:
  struct Settings {
    int port = 0;      // 0: any that is free
    std::string file;  // where the world is kept; empty: nowhere
  };
  Server(const engine::Clock& clock, Settings settings);
  ~Server();

  int port() const;  // 0 when it cannot listen; the log then says why
  // Returns how much there was to do, so that scripts can wait for silence.
  std::size_t poll();
  // Who is let in from now on; for tests of the login.
  void setDoors(Doors doors) { _world.doors = doors; }

 private:
  struct Connection;
  double now() const;
  using Change = std::function<void(World& world, Guest& guest)>;
  void accept(std::unique_ptr<engine::Socket> socket);
  void drop(const Connection& connection);
  void receive(Connection& connection, std::string_view bytes);
  void request(Connection& connection, std::uint32_t opcode, std::string_view fields);
  bool meetDeadline();
  void attempt(Connection* asker, const Change& change);
  void deliver(Connection* asker, const std::vector<World::Letter>& letters);
  void sendAway(std::int64_t roleId);
  void load();
  void save();

  const engine::Clock& _clock;
  double _ahead = 0;
  const std::string _file;
  World _world;
  std::string _saved;
  double _saveAt = 0;  // 0: nothing has changed
  engine::Network _network;
  std::unique_ptr<engine::Listener> _listener;
  std::vector<std::unique_ptr<Connection>> _connections;
};

}  // namespace server
