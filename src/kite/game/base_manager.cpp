/*
 * Managers enrol in the current game when built and leave it when destroyed; in between, the game
 * has them renew state and send requests.
 */
#include "kite/game/base_manager.h"

namespace kite {

BaseManager::BaseManager() : Processable(HIGH_LEVEL) { Game::current()._managers.push_back(this); }

BaseManager::~BaseManager() { std::erase(Game::current()._managers, this); }

void BaseManager::reinit(Lifetime lifetime) {
  // Timers belong to _login, so they end before the state is renewed.
  if (lifetime == Lifetime::Login) _login.silence();
  for (State* state : _states) {
    if (state->lifetime == lifetime) state->renew();
  }
}

void BaseManager::reached(When when) {
  for (const auto& [moment, ask] : _asked) {
    if (moment == when) ask();
  }
}

}  // namespace kite
