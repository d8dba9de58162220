#include "server/server.h"

#include <algorithm>

#include "engine/files.h"
#include "engine/log.h"
#include "server/open_days.h"

namespace server {
namespace {

constexpr double saveSeconds = 1;  // after a change, so that many changes are written at once

struct SavedRole {
  std::int64_t roleId = 0;
  std::vector<NameString> parts;
};
struct SavedWorld {
  std::vector<NameString> shared;
  std::vector<SavedRole> roles;
  std::vector<Deadline> deadlines;
  double now = 0;
};

void countPower(State& role) {
  std::int64_t power = 0;
  for (const auto& count : detail::rules().power) power += count(role);
  if (std::as_const(role).get<Role>().zhanDouLi != power) role.get<Role>().zhanDouLi = power;
}

}  // namespace

struct Server::Connection {
  std::unique_ptr<engine::Socket> socket;
  Framer framer;
  Guest guest;
};

Server::Server(const engine::Clock& clock, Settings settings)
    : _clock(clock), _file(std::move(settings.file)) {
  load();
  if (auto& opening = _world.shared.get<Opening>(); opening.at == 0) opening.at = now();
  std::string error;
  _listener = engine::Listener::open(
      _network, settings.port, [this](auto socket) { accept(std::move(socket)); }, error);
  if (!_listener) engine::logLine("The local server cannot listen: " + error);
  _world.port = port();
}

Server::~Server() { save(); }

double Server::now() const { return _clock.seconds() + _ahead; }

int Server::port() const { return _listener ? _listener->port() : 0; }

std::size_t Server::poll() {
  std::size_t done = _network.poll();
  // Those that a deadline sets for this very moment wait for the next call.
  for (std::size_t left = _world.deadlines.size(); left > 0 && meetDeadline(); --left) ++done;
  if (_saveAt > 0 && now() >= _saveAt) save();
  return done;
}

void Server::accept(std::unique_ptr<engine::Socket> socket) {
  auto& connection = *_connections.emplace_back(std::make_unique<Connection>());
  connection.socket = std::move(socket);
  connection.socket->setHandlers(
      {.received = [this, &connection](std::string_view bytes) { receive(connection, bytes); },
       .closed = [this, &connection](const std::string&) { drop(connection); }});
}

void Server::drop(const Connection& connection) {
  std::erase_if(_connections, [&](const auto& other) { return other.get() == &connection; });
}

void Server::receive(Connection& connection, std::string_view bytes) {
  connection.framer.feed(bytes);
  while (auto frame = connection.framer.next()) request(connection, frame->opcode, frame->fields);
  if (connection.framer.broken()) drop(connection);
}

void Server::request(Connection& connection, std::uint32_t opcode, std::string_view fields) {
  const auto& answers = detail::rules().answers;
  MessageMergeReq merged;
  if (opcode == opcodeOf<MessageMergeReq>() && decode(fields, merged)) {
    for (std::uint32_t named : merged.opcodeList)
      if (named != opcode) request(connection, named, {});
    connection.socket->send(frame(MessageMergeRsp{}));
    return;
  }
  const auto found = answers.find(opcode);
  attempt(&connection, [&](World& world, Guest& guest) {
    if (found != answers.end()) found->second(world, guest, fields);
  });
}

bool Server::meetDeadline() {
  const auto next = std::min_element(_world.deadlines.begin(), _world.deadlines.end(),
                                     [](auto& a, auto& b) { return a.at < b.at; });
  if (next == _world.deadlines.end() || next->at > now()) return false;
  const Deadline met = *next;
  _world.deadlines.erase(next);
  const auto [first, last] = detail::rules().due.equal_range(met.name);
  for (auto handler = first; handler != last; ++handler) {
    attempt(nullptr, [&](World& world, Guest&) {
      Player player(world, met.roleId);
      handler->second(player, met.id);
    });
  }
  return true;
}

void Server::attempt(Connection* asker, const Change& change) {
  World world = _world;
  world.now = now();
  Guest guest = asker ? asker->guest : Guest{};
  std::vector<World::Letter> letters;
  try {
    change(world, guest);
    letters.swap(world.letters);
    for (auto& [id, role] : world.roles) countPower(role);
    for (const auto& [id, role] : world.roles)
      for (const auto& tell : detail::rules().changes) tell(_world, world, id);
    letters.insert(letters.begin(), world.letters.begin(), world.letters.end());
    world.letters.clear();
    _world = std::move(world);
    if (_saveAt == 0) _saveAt = now() + saveSeconds;
    if (guest.roleId != 0 && guest.roleId != asker->guest.roleId) sendAway(guest.roleId);
    if (asker) asker->guest = guest;
  } catch (const Refusal& refusal) {
    letters = {{0, frame(ErrCodeNotify{refusal.code})}};
  } catch (const std::exception& error) {  // such as .at() with an id that the client made up
    engine::logLine("The local server refuses a request: " + std::string(error.what()));
    letters = {{0, frame(ErrCodeNotify{Code::Impossible})}};
  }
  deliver(asker, letters);
}

void Server::deliver(Connection* asker, const std::vector<World::Letter>& letters) {
  bool answered = !asker || asker->guest.quiet;
  for (const auto& [roleId, bytes] : letters) {
    for (const auto& connection : _connections) {
      const bool asked = connection.get() == asker;
      if (roleId == 0 ? !asked : connection->guest.roleId != roleId) continue;
      connection->socket->send(bytes);
      answered = answered || (asked && !bytes.empty());
    }
  }
  // The client takes silence for a lost connection.
  if (!answered) asker->socket->send(frame(FetchServerTimeRsp{std::int64_t(now())}));
}

// Whoever plays this role now makes room for its new player.
void Server::sendAway(std::int64_t roleId) {
  std::erase_if(_connections, [&](const auto& connection) {
    if (connection->guest.roleId != roleId) return false;
    connection->socket->send(frame(ErrCodeNotify{Code::LoggedInElsewhere}));
    return true;
  });
}

void Server::load() {
  const auto bytes = _file.empty() ? std::nullopt : engine::readFile(_file);
  if (!bytes) return;
  Framer framer;
  framer.feed(*bytes);
  const auto whole = framer.next();
  SavedWorld saved;
  if (!whole || whole->opcode != opcodeOf<SavedWorld>() || !decode(whole->fields, saved)) {
    engine::logLine("The local server's file is damaged; it is kept beside a new one");
    engine::writeFile(_file + ".damaged", *bytes);
    return;
  }
  _world.shared.restore(std::move(saved.shared));
  for (auto& [roleId, parts] : saved.roles) _world.roles[roleId].restore(std::move(parts));
  _world.deadlines = std::move(saved.deadlines);
  // The device's date may have been set back since; what has begun takes no longer for it.
  _ahead = std::max(0.0, saved.now - now());
}

void Server::save() {
  _saveAt = 0;
  if (_file.empty()) return;
  SavedWorld saved{_world.shared.stored(), {}, _world.deadlines, now()};
  for (const auto& [roleId, role] : _world.roles) saved.roles.push_back({roleId, role.stored()});
  std::string bytes = frame(saved);
  if (bytes.empty() || bytes == _saved) return;
  if (engine::writeFile(_file, bytes)) {
    _saved = std::move(bytes);
  } else {
    engine::logLine("The local server's file cannot be written");
  }
}

}  // namespace server
