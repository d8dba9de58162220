#pragma once
#include "kite/event/role/safe_lock.h"
#include "kite/game/base_manager.h"
#include "kite/message/role/safe_lock.h"

namespace kite {

// The second password. Features do not ask it: they write behindLock(), or `.lock` in a question.
class SafeLockManager final : public BaseManager {
 public:
  std::int32_t getSetState() const { return _session->lock.isSetSafeLock; }  // 1: there is one
  bool theLoginIsUnlock() const { return _session->unlocked; }
  bool functionIsLock() const;  // after too many wrong passwords
  std::string getFunctionUnlockTimeStr() const;

  void reqSetSafeLockReq(std::string password) {
    requestOnce<SetSafeLockRsp>(SetSafeLockReq{std::move(password)});
  }
  void reqUnlockSafeLockReq(std::string password) {
    requestOnce<UnlockSafeLockRsp>(UnlockSafeLockReq{std::move(password)});
  }

 private:
  struct Session {
    SafeLockInfoRsp lock;
    bool unlocked = false;
    std::function<void()> waiting;  // what the password is being asked for
  };
  void registerAll() override;
  void onCheck(EventName::SAFE_LOCK_CHECK& check);
  void onUnlock(UnlockSafeLockRsp& answer);

  PerLogin<Session> _session{this};
};

}  // namespace kite
