#pragma once
#include "server/player.h"

namespace server {

struct SafeLock {
  std::string passwordHash, answerHash;
  std::string digest;  // of a password that an earlier version stored; replaced at the next unlock
  std::int32_t question = 0;
  std::int32_t wrong = 0;
  std::int64_t blockedUntil = 0;
  bool isOpen = false;    // in this login
  bool mayReset = false;  // the question was answered in this login

  bool isSet() const { return !passwordHash.empty() || !digest.empty(); }
};

// For what destroys things of value: refuses while the player has a lock that is closed.
void passSafeLock(Player& p);

}  // namespace server
