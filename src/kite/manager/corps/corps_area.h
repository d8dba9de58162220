#pragma once
#include "kite/event/corps/corps.h"
#include "kite/game/base_manager.h"
#include "kite/game/open_requests.h"
#include "kite/message/role/role.h"

namespace kite {

// Base of a manager whose state belongs to the player's corps: it is emptied when the player
// leaves.
class CorpsArea : public BaseManager {
 protected:
  // Adds the area's listeners, in place of registerAll().
  virtual void registerArea() = 0;
  // After the state was emptied.
  virtual void left() {}
  // Sends these on entering the game as a member, and on joining a corps.
  template <Record... Requests>
  void askAsMember(Requests... requests) {
    _askedAsMember = [=] { (request(requests), ...); };
    askAt(When::CorpsJoined, requests...);
  }

 private:
  void registerAll() final;

  std::function<void()> _askedAsMember;
};

}  // namespace kite
