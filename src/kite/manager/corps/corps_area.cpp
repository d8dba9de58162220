/*
 * Resends the member requests when a player with a corps enters the game, and renews per-login
 * state when the corps is left.
 */
#include "kite/manager/corps/corps_area.h"

#include "kite/manager/role/role_manager.h"
#include "kite/message/login/login.h"

namespace kite {

void CorpsArea::registerAll() {
  registerArea();
  on<PlayerEnterMainRsp>([this] {
    if (_askedAsMember && the<RoleManager>().isInGroup()) _askedAsMember();
  });
  on<EventName::CORPS_LEFT>([this] {
    for (auto* state : states())
      if (state->lifetime == Lifetime::Login) state->renew();
    left();
  });
}

}  // namespace kite
