#include "server/server.h"

#include <algorithm>
#include <deque>

#include "engine/log.h"
#include "kite/data/heard_later.h"
#include "kite/message/login/local_server.h"
#include "server/login/midnight.h"
#include "server/open_days.h"
#include "server/stand_ins.h"
#include "server/topics.h"

namespace server {
namespace {

constexpr std::size_t mostMerged = 128;  // requests in one
constexpr std::size_t mostGuests = 64;   // connections without a role; the oldest makes room
constexpr int standInsAtOnce = 8;
constexpr std::size_t mostUnanswered = 2 * kite::largestFrame;  // bytes from one connection
constexpr double answeringSeconds = 0.01;                       // in one poll
constexpr double catchingUpSeconds = 0.03;                      // in one poll
constexpr double warningSeconds = 600;

}  // namespace

struct Server::Connection {
  std::unique_ptr<engine::Socket> socket;
  Framer framer;
  std::size_t unanswered = 0;                       // bytes in it
  std::optional<std::deque<std::uint32_t>> merged;  // what is left of a request for many
  bool isClosed = false;  // by the client; what it had asked for is still carried out
  Guest guest;
};

Server::Server(const engine::Clock& clock, Settings settings)
    : _clock(clock), _saved(settings.file) {
  const auto saved = _saved.load(_world, settings.oldFile);
  _ahead = saved.continuedAt(clock.seconds()) - clock.seconds();
  std::string error;
  _listener = engine::Listener::open(
      _network, settings.port, [this](auto socket) { accept(std::move(socket)); }, error);
  if (!_listener) engine::logLine("The local server cannot listen: " + error);
  _world.port = port();
  // The world goes on where it stopped, and then catches up.
  _world.present = now();
  _world.now = saved.world > 0 ? std::min(saved.world, _world.present) : _world.present;
  carryOut([](World& world) {
    if (world.read<Opening>().at == 0) world.shared.get<Opening>().at = world.now;
  });
  Letters letters;  // for nobody
  int number = 0;
  for (const auto& start : detail::rules().starts)
    takeStep("start " + std::to_string(++number), start, letters);
  save();
  _isPopulating = settings.hasStandIns && !isPopulated(_world);
  _toCatchUp = mostAtOnce();
  if (!_isPopulating) catchUp();
}

Server::~Server() {
  if (auto* rows = _saved.unsaved()) (*rows)["stopped"] = std::to_string(_world.now);
  _saved.save(savedTime());
}

double Server::now() const { return _clock.seconds() + _ahead; }

// A server that ends before it has caught up goes on from there at the next start.
SavedTime Server::savedTime() const { return {_world.now, _world.now - _ahead}; }

int Server::port() const { return _listener ? _listener->port() : 0; }

std::size_t Server::poll() {
  // Whoever connects now waits until all stand-in players are there, without a frozen screen. The
  // calendar waits too: wars that begin on this first day need them.
  if (_isPopulating) {
    populateSome();
    return 1;
  }
  if (_toCatchUp > 0) {
    catchUp();
    return 1;
  }
  std::size_t done = meetDeadlines();
  done += _network.poll();
  done += answerInTurns();
  return done + meetDeadlines();
}

// A new world's stand-in players are made a few at a time, while the start screen shows.
void Server::populateSome() {
  const auto refusal = carryOut([](World& world) { populateBy(world, standInsAtOnce); });
  if (refusal != 0) engine::logLine("The stand-in players could not be made");
  _isPopulating = refusal == 0 && !isPopulated(_world);
}

// What was due while the server was stopped can take seconds: a war, say, with all its marches. So
// each poll does a part of it, while the start screen shows.
void Server::catchUp() {
  _world.present = now();
  const double end = _clock.seconds() + catchingUpSeconds;
  while (_toCatchUp > 0 && _clock.seconds() <= end) {
    const double before = _world.now;
    const bool hasMet = meetDeadline();
    _toCatchUp = !hasMet ? 0 : _world.now > before ? mostAtOnce() : _toCatchUp - 1;
  }
  // A war changes the same parts again and again. Nobody has seen any of it before this, so a
  // program that is killed meanwhile can begin again.
  if (_toCatchUp == 0) save();
}

// Deadlines that set each other for this very moment can't keep the server busy for ever.
std::size_t Server::mostAtOnce() const { return 4 * _world.deadlines.size() + 64; }

std::size_t Server::meetDeadlines() {
  _world.present = now();
  const std::size_t most = mostAtOnce();
  std::size_t met = 0;
  while (met < most && meetDeadline()) ++met;
  if (met > 0) save();
  _saved.endSteps();
  return met;
}

// The day ends before anything else happens on the next one.
void Server::moveOnTo(double time) {
  _world.now = std::max(_world.now, time);
  if (hasNewDay(_world)) carryOut(endDay);
}

std::int32_t Server::change(const std::function<void(World&)>& change) {
  if (_toCatchUp == 0) meetDeadlines();
  return carryOut(change);
}

std::int32_t Server::carryOut(const std::function<void(World&)>& change) {
  Letters letters;
  const auto refusal = attempt("a change", change, letters);
  save();
  deliver(nullptr, letters);
  return refusal;
}

void Server::accept(std::unique_ptr<engine::Socket> socket) {
  const auto hasNoRole = [](const auto& other) { return other->guest.roleId == 0; };
  if (std::size_t(std::ranges::count_if(_connections, hasNoRole)) >= mostGuests)
    _connections.erase(std::ranges::find_if(_connections, hasNoRole));
  auto& connection = *_connections.emplace_back(std::make_unique<Connection>());
  connection.socket = std::move(socket);
  connection.socket->setHandlers(
      {.received = [this, &connection](std::string_view bytes) { receive(connection, bytes); },
       .closed = [&connection](const std::string&) { connection.isClosed = true; }});
}

void Server::drop(const Connection& connection) {
  const RoleId player = connection.guest.line == Line::Game ? connection.guest.roleId : 0;
  _world.online.erase(player);
  std::erase_if(_connections, [&](const auto& other) { return other.get() == &connection; });
  if (player != 0) change([=](World& world) { Player(world, player).later(0, comesOrGoes); });
}

void Server::receive(Connection& connection, std::string_view bytes) {
  connection.framer.feed(bytes);
  connection.unanswered += bytes.size();
  if (connection.unanswered > mostUnanswered) drop(connection);
}

// One request of each connection after the other, so that nobody waits for all that somebody else
// has asked for. What takes too long for this poll goes on in the next one.
std::size_t Server::answerInTurns() {
  const double end = _clock.seconds() + answeringSeconds;
  std::size_t answered = 0;
  for (std::size_t silent = 0; silent < _connections.size() && _clock.seconds() < end;) {
    _turn = (_turn + 1) % _connections.size();
    const bool hasAsked = answerNext(*_connections[_turn]);
    silent = hasAsked ? 0 : silent + 1;
    answered += hasAsked;
  }
  return answered;
}

bool Server::answerNext(Connection& connection) {
  if (auto& merged = connection.merged) {
    if (merged->empty()) {
      merged.reset();
      connection.socket->send(frame(MessageMergeRsp{}));
    } else {
      const auto opcode = merged->front();
      merged->pop_front();
      request(connection, opcode, {});
    }
    return true;
  }
  if (const auto frame = connection.framer.next()) {
    connection.unanswered -= frame->fields.size() + 8;
    request(connection, frame->opcode, frame->fields);
    return true;
  }
  if (connection.isClosed || connection.framer.broken()) drop(connection);
  return false;
}

void Server::request(Connection& connection, std::uint32_t opcode, std::string_view fields) {
  MessageMergeReq merged;
  if (opcode == opcodeOf<MessageMergeReq>() && decode(fields, merged)) {
    if (merged.opcodeList.size() > mostMerged)
      return connection.socket->send(frame(ErrCodeNotify{Code::Unreadable}));
    std::erase(merged.opcodeList, opcode);
    connection.merged.emplace(merged.opcodeList.begin(), merged.opcodeList.end());
    return;
  }
  // Deadlines come first, so that the request finds the world as it is at this time.
  meetDeadlines();
  Guest guest = connection.guest;
  // Chat and circle speak for a role only while it is logged in to the game.
  if (!isOnline(_world, guest.roleId)) guest.roleId = 0;
  const RoleId speaker = guest.roleId;
  const auto& answers = detail::rules().answers;
  const auto& names = detail::rules().names;
  const auto name = names.find(opcode);
  Letters letters;
  const auto refusal = attempt(
      name == names.end() ? "" : name->second,
      [&](World& world) {
        if (const auto found = answers.find(opcode); found != answers.end())
          found->second(world, guest, fields);
      },
      letters);
  if (refusal != 0) {
    letters = {{0, frame(ErrCodeNotify{refusal})}};
  } else if (guest.roleId != speaker || guest.line != connection.guest.line) {
    admit(connection, guest);
  } else {
    connection.guest.account = guest.account;
  }
  save();
  deliver(&connection, letters);
}

// The connection speaks for another role or line from now on. Whoever did so before makes room.
void Server::admit(Connection& connection, const Guest& guest) {
  if (connection.guest.line == Line::Game) _world.online.erase(connection.guest.roleId);
  connection.guest = guest;
  if (guest.roleId == 0) return;
  const bool isGame = guest.line == Line::Game;
  const bool takesOver = isGame && isOnline(_world, guest.roleId);
  std::erase_if(_connections, [&](const auto& other) {
    if (other.get() == &connection || other->guest.roleId != guest.roleId) return false;
    if (isGame && other->guest.line == Line::Game)
      other->socket->send(frame(ErrCodeNotify{Code::LoggedInElsewhere}));
    return takesOver || other->guest.line == guest.line;
  });
  if (isGame) _world.online[guest.roleId] = {};
}

// Each is met as of its own time, and all in their order, however late the server is.
bool Server::meetDeadline() {
  moveOnTo(std::min(_world.deadlines.next(), _world.present));
  const auto met = _world.deadlines.takeDue(_world.now);
  if (!met) return false;
  _world.deadlines.keep(_saved.unsaved());
  Letters letters;
  const auto [first, last] = detail::rules().due.equal_range(met->name);
  const std::string name = "deadline " + met->name + " " + std::to_string(met->id) + " of role " +
                           std::to_string(met->roleId) + " at " +
                           std::to_string(std::int64_t(met->at)) + ", handler ";
  int number = 0;
  for (auto handler = first; handler != last; ++handler)
    takeStep(
        name + std::to_string(++number),
        [&](World& world) { handler->second(world, met->roleId, met->id); }, letters);
  // What nobody hears of is saved together, once all that is due is done.
  const auto isHeard = [this](const auto& letter) {
    return letter.topic ? !_world.online.empty() : isOnline(_world, letter.roleId);
  };
  if (std::ranges::none_of(letters, isHeard) && !_saved.notesSteps()) return true;
  save();
  deliver(nullptr, letters);
  return true;
}

void Server::takeStep(const std::string& name, const std::function<void(World&)>& change,
                      Letters& letters) {
  if (_saved.mayBegin(name)) attempt(name, change, letters);
}

std::int32_t Server::attempt(std::string_view name, const std::function<void(World&)>& change,
                             Letters& letters) {
  const HeardLater late(_world.present - _world.now);
  try {
    noteHour(_world);
    change(_world);
    _world.settle();
  } catch (const Refusal& refusal) {
    _world.undo();
    return refusal.code;
  } catch (const std::exception& error) {
    engine::logLine("The local server failed in " + std::string(name) + ": " + error.what());
    _world.undo();
    return Code::ServerFault;
  }
  _world.keep(_saved.unsaved());
  std::ranges::move(std::exchange(_world.letters, {}), std::back_inserter(letters));
  return 0;
}

void Server::deliver(Connection* asker, const Letters& letters) {
  bool answered = !asker || asker->guest.line != Line::Game;
  for (const auto& connection : _connections) {
    const bool asked = connection.get() == asker;
    const Guest& guest = connection->guest;
    std::string bytes;  // in one piece, since the client shows together what came in one frame
    for (const auto& letter : letters) {
      const bool isAnswer = letter.roleId == 0 && !letter.topic;
      if (isAnswer ? asked : guest.line == letter.line && reaches(_world, letter, guest.roleId))
        bytes += letter.bytes;
    }
    if (bytes.empty()) continue;
    answered = answered || asked;
    connection->socket->send(std::move(bytes));
  }
  // The client takes silence for a lost connection.
  if (!answered) asker->socket->send(frame(FetchServerTimeRsp{std::int64_t(_world.now)}));
}

// Play goes on when the disk is full, but the players are told, and nothing is dropped.
void Server::save() {
  _world.isUnsaved = !_saved.save(savedTime());
  if (!_world.isUnsaved || now() < _warnAgainAt || _world.online.empty()) return;
  _warnAgainAt = now() + warningSeconds;
  deliver(nullptr, {{0, frame(ServerWarningNotify{Code::NotSaved}), Line::Game, Topic{}}});
}

}  // namespace server
