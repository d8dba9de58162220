#include "server/role/safe_lock.h"

#include "kite/data/digest.h"
#include "kite/message/role/safe_lock.h"
#include "kite/rule/role/safe_lock.h"
#include "server/answer.h"

namespace server {

struct SafeLock {
  std::string digest;  // of the password, so that a look into the file doesn't tell it
  std::int32_t wrong = 0;
  std::int64_t blockedUntil = 0;
  bool isOpen = false;  // in this login
};

namespace {

std::string digestOf(const Player& p, const std::string& password) {
  return md5(std::to_string(p.id) + '/' + password);
}

UnlockSafeLockRsp unlock(Player& p, const std::string& password) {
  constexpr std::int64_t blockSeconds = 3600;
  auto& lock = p.get<SafeLock>();
  if (lock.digest.empty()) refuse(Code::Impossible);
  if (double(lock.blockedUntil) <= p.world.now) {
    lock.isOpen = digestOf(p, password) == lock.digest;
    lock.wrong = lock.isOpen ? 0 : lock.wrong % passwordAttempts + 1;
    if (lock.wrong == passwordAttempts)
      lock.blockedUntil = std::int64_t(p.world.now) + blockSeconds;
  }
  return {lock.isOpen, lock.wrong, lock.blockedUntil};
}

}  // namespace

void passSafeLock(Player& p) {
  const auto& lock = p.get<SafeLock>();
  if (!lock.digest.empty() && !lock.isOpen) refuse(Code::SafeLocked);
}

const Feature safeLock([] {
  atLogin([](Player& p, auto&) { p.get<SafeLock>().isOpen = false; });
  answer<SafeLockInfoReq>([](Player& p, auto&) {
    const auto& lock = p.get<SafeLock>();
    return SafeLockInfoRsp{!lock.digest.empty(), lock.blockedUntil, lock.wrong};
  });
  answer<SetSafeLockReq>([](Player& p, auto& m) {
    passSafeLock(p);
    if (!isPassword(m.password)) refuse(Code::Impossible);
    p.get<SafeLock>().digest = digestOf(p, m.password);
    return SetSafeLockRsp{1};
  });
  answer<UnlockSafeLockReq>([](Player& p, auto& m) { return unlock(p, m.password); });
});

}  // namespace server
