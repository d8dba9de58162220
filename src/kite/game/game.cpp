/*
 * Builds the services of one game, and passes logins, role changes and moments on to its managers
 * in the order they enrolled. A new game becomes the current one and hands back to the one before
 * it when it ends, so games must end in reverse order.
 */
#include "kite/game/game.h"

#include <cstdlib>

#include "engine/log.h"
#include "kite/game/answers.h"
#include "kite/game/base_manager.h"
#include "kite/game/current_game.h"
#include "kite/game/open_requests.h"

namespace kite {
namespace {

Game* running = nullptr;

}  // namespace

Game* makeCurrent(Game* game) { return std::exchange(running, game); }

Game& Game::current() {
  if (!running) missing("Game");
  return *running;
}

void Game::missing(std::string_view type) {
  engine::logLine("There is no " + std::string(type) + " in this game");
  std::abort();
}

// The counter is shared by all games, so a type has the same slot in each.
std::size_t Game::nextSlot() {
  static std::size_t slots = 0;
  return slots++;
}

// The game is made current first, because constructors such as that of Answers already call
// the<EventManager>().
Game::Game(engine::Stage& stage, Connect connect) : _outer(std::exchange(running, this)) {
  useClock(&stage.clock());
  lend(stage);
  auto& events = add<EventManager>();
  auto& timers = add<SchedulerCaller>(events);
  add<Connect>(connect);
  add<Net>(events, connect);
  add<ChatNet>(events, connect);
  add<ChatReportNet>(events, connect);
  add<OpenRequests>();
  add<Answers>();
  stage.every(engine::Phase::Timers, _owner, [&timers](double dt) { timers.tick(dt); });
  stage.every(engine::Phase::Layout, _owner, [this](double) { _retired.clear(); });
}

Game::~Game() {
  // A text box tells its window that typing has ended, so it does while the window is still whole.
  if (auto* stage = find<engine::Stage>()) stage->focus(nullptr, {});
  _retired.clear();
  while (!_things.empty()) _things.pop_back();
  // Only now, since destructors of managers still look up the current game to leave it.
  running = _outer;
  useClock(_outer ? &_outer->find<engine::Stage>()->clock() : nullptr);
}

void Game::start() {
  // Going by index stays valid if load() adds a manager.
  for (std::size_t i = 0; i < _managers.size(); ++i) _managers[i]->load();
}

void Game::reinitAll() {
  find<OpenRequests>()->clear();
  find<Answers>()->clear();
  for (std::size_t i = 0; i < _managers.size(); ++i) _managers[i]->reinit(Lifetime::Login);
}

void Game::setRoleId(std::int64_t roleId) {
  // Role 0 means none yet: going from 0 to 7 or from 7 to 7 resets nothing, from 7 to 8 does.
  if (_roleId != 0 && _roleId != roleId) {
    for (std::size_t i = 0; i < _managers.size(); ++i) _managers[i]->reinit(Lifetime::Role);
  }
  _roleId = roleId;
}

void Game::reached(When when) {
  for (std::size_t i = 0; i < _managers.size(); ++i) _managers[i]->reached(when);
}

void Game::own(void* thing, void (*end)(void*), std::string_view name, std::size_t size) {
  _things.push_back({std::shared_ptr<void>(thing, end), name, size});
}

}  // namespace kite
