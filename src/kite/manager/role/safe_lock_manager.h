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

  std::int32_t getWrongNum() const { return _session->lock.wrongNum; }
  std::int32_t getVerifyIssuesId() const { return _session->lock.verifyIssuesId; }
  void setVerifyIssuesId(std::int32_t id) { _session->lock.verifyIssuesId = id; }
  std::string getVerifyIssues() const;  // the security question

  // True if the text may be sent; otherwise a tip says why not.
  static bool checkPossward(const std::string& password);
  static bool checkAnswer(const std::string& answer);

  void reqSetSafeLockReq(const SetSafeLockReq& lock) { requestOnce<SetSafeLockRsp>(lock); }
  void reqVerifySafeLockIssuesReq(std::int32_t verifyIssuesId, std::string answer) {
    requestOnce<VerifySafeLockIssuesRsp>(
        VerifySafeLockIssuesReq{verifyIssuesId, std::move(answer)});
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
  void noteAttempt(const auto& answer, const char* wrongText);

  PerLogin<Session> _session{this};
};

}  // namespace kite
