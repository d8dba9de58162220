#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/clock.h"
#include "engine/socket.h"
#include "server/answer.h"
#include "server/saved_game.h"

namespace server {

// The game server on this device: game, chat and report circle on one port of the loopback. It does
// nothing but in poll(), which its owner calls in the Network phase. Every change is saved before
// anybody hears of it.
class Server {
 public:
  struct Settings {
    int port = 0;              // 0: any that is free
    std::string file;          // where the world is kept; empty: nowhere
    std::string oldFile = {};  // where earlier versions kept it
    bool hasStandIns = false;
  };
  Server(const engine::Clock& clock, Settings settings);
  ~Server();

  int port() const;  // 0 when it cannot listen; the log then says why
  // Returns how much there was to do, so that scripts can wait for silence.
  std::size_t poll();
  // Who is let in from now on; for tests of the login.
  void setDoors(Doors doors) { _world.doors = doors; }

  // For tests and tools: changes the world as a request would. Returns the refusal, or 0.
  std::int32_t change(const std::function<void(World& world)>& change);
  const World& world() const { return _world; }

 private:
  struct Connection;
  using Letters = std::vector<World::Letter>;
  double now() const;
  SavedTime savedTime() const;
  void accept(std::unique_ptr<engine::Socket> socket);
  void drop(const Connection& connection);
  void receive(Connection& connection, std::string_view bytes);
  std::size_t answerInTurns();
  bool answerNext(Connection& connection);
  void request(Connection& connection, std::uint32_t opcode, std::string_view fields);
  void admit(Connection& connection, const Guest& guest);
  void populateSome();
  void catchUp();
  std::size_t mostAtOnce() const;
  std::size_t meetDeadlines();
  bool meetDeadline();
  void moveOnTo(double time);
  std::int32_t carryOut(const std::function<void(World& world)>& change);
  // The log names what was attempted when it fails.
  std::int32_t attempt(std::string_view name, const std::function<void(World& world)>& change,
                       Letters& letters);
  // The same for what the server does by itself.
  void takeStep(const std::string& name, const std::function<void(World& world)>& change,
                Letters& letters);
  void deliver(Connection* asker, const Letters& letters);
  void save();

  const engine::Clock& _clock;
  double _ahead = 0;
  bool _isPopulating = false;
  std::size_t _toCatchUp = 0;  // the most deadlines that still hold up the first answer
  World _world;
  SavedGame _saved;
  double _warnAgainAt = 0;  // about saves that fail
  engine::Network _network;
  std::unique_ptr<engine::Listener> _listener;
  std::vector<std::unique_ptr<Connection>> _connections;
  std::size_t _turn = 0;  // the connection that was answered last
};

}  // namespace server
