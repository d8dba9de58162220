/*
 * Lets a player guard valuable things with a password, and reset it by answering a question.
 * Unlocking and answering both go through attempt(), which counts failures and blocks the lock for
 * a time. Success sets isOpen or mayReset, and both end with the next login. Other code calls
 * passSafeLock() before it does something that the lock guards.
 */
#include "server/role/safe_lock.h"

#include "engine/password.h"
#include "kite/config/role/settings.h"
#include "kite/data/digest.h"
#include "kite/message/role/safe_lock.h"
#include "kite/rule/role/safe_lock.h"
#include "server/answer.h"
#include "server/rows.h"

namespace server {

namespace {

// An empty hash would make isSet() take the lock for absent, so it is refused.
std::string hashOf(const std::string& secret) {
  auto hash = engine::hashPassword(secret);
  if (hash.empty()) refuse(Code::Impossible);
  return hash;
}

// Wrong passwords and wrong answers count together. Nothing is tried while the lock is blocked.
bool attempt(Player& p, const std::function<bool()>& isRight) {
  constexpr std::int64_t blockSeconds = 3600;
  auto& lock = p.get<SafeLock>();
  if (!lock.isSet()) refuse(Code::Impossible);
  // While blocked, isRight() isn't called and the count stays as it is, so even the right password
  // fails.
  if (double(lock.blockedUntil) > p.world.now) return false;
  const bool succeeds = isRight();
  // The count starts again after a block. If 5 attempts were allowed, the fifth failure would give
  // 4 % 5 + 1 = 5 and block, and the next one after the block 5 % 5 + 1 = 1.
  lock.wrong = succeeds ? 0 : lock.wrong % passwordAttempts + 1;
  if (lock.wrong == passwordAttempts) lock.blockedUntil = std::int64_t(p.world.now) + blockSeconds;
  return succeeds;
}

bool isPasswordOf(Player& p, const std::string& password) {
  auto& lock = p.get<SafeLock>();
  if (!isPassword(password)) return false;
  if (lock.digest.empty()) return engine::matchesPassword(lock.passwordHash, password);
  // The digest is of the player's id, a slash and the password. When it matches, the password is
  // hashed anew, and only then is the digest cleared.
  if (md5(std::to_string(p.id) + '/' + password) != lock.digest) return false;
  lock.passwordHash = hashOf(password);
  lock.digest.clear();
  return true;
}

const Feature safeLock([] {
  atLogin([](Player& p, auto&) { p.get<SafeLock>().isOpen = p.get<SafeLock>().mayReset = false; });
  answer<SafeLockInfoReq>([](Player& p, auto&) {
    const auto& lock = p.read<SafeLock>();
    return SafeLockInfoRsp{lock.isSet(), lock.blockedUntil, lock.wrong, lock.question};
  });
  answer<SetSafeLockReq>([](Player& p, auto& m) {
    auto& lock = p.get<SafeLock>();
    // A right answer allows one change without the password. Otherwise an existing lock has to be
    // open; where there is none yet, passSafeLock() lets the request through.
    if (!std::exchange(lock.mayReset, false)) passSafeLock(p);
    if (!isPassword(m.password) || !isSafeLockAnswer(m.answer)) refuse(Code::Impossible);
    lock.passwordHash = hashOf(m.password);
    // isPasswordOf() goes by the digest as long as there is one, so an old digest would keep the
    // new password from matching.
    lock.digest.clear();
    // Without an answer the question is 0, and the lock can't be reset by answering.
    lock.question = m.answer.empty() ? 0 : requiredRow<YanzhengwentiCfg>(m.verifyIssuesId).id;
    lock.answerHash = m.answer.empty() ? "" : hashOf(foldedAnswer(m.answer));
    return SetSafeLockRsp{1, m.type};
  });
  answer<UnlockSafeLockReq>([](Player& p, auto& m) {
    auto& lock = p.get<SafeLock>();
    // A wrong password also closes a lock that was open.
    lock.isOpen = attempt(p, [&] { return isPasswordOf(p, m.password); });
    return UnlockSafeLockRsp{lock.isOpen, lock.wrong, lock.blockedUntil};
  });
  answer<VerifySafeLockIssuesReq>([](Player& p, auto& m) {
    auto& lock = p.get<SafeLock>();
    // Refused before attempt(), so naming the wrong question doesn't count as a failure.
    if (lock.question == 0 || m.verifyIssuesId != lock.question) refuse(Code::Impossible);
    lock.mayReset = attempt(p, [&] {
      if (!isSafeLockAnswer(m.answer)) return false;
      // Older locks keep the answer exactly as it was typed.
      return engine::matchesPassword(lock.answerHash, foldedAnswer(m.answer)) ||
             engine::matchesPassword(lock.answerHash, m.answer);
    });
    return VerifySafeLockIssuesRsp{lock.mayReset, lock.wrong, lock.blockedUntil};
  });
});

}  // namespace

void passSafeLock(Player& p) {
  const auto& lock = p.read<SafeLock>();
  if (lock.isSet() && !lock.isOpen) refuse(Code::SafeLocked);
}

}  // namespace server
