/*
 * Keeps the server's state of the second password and decides whether a feature may go on. A
 * SAFE_LOCK_CHECK reaches onCheck(), which lets it pass or refuses it; where a password has to be
 * entered or set up, the feature's next step is kept in the session. A correct UnlockSafeLockRsp
 * then runs that step through onUnlock().
 */
#include "kite/manager/role/safe_lock_manager.h"

#include "kite/config/role/settings.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/time_text.h"
#include "kite/rule/role/safe_lock.h"

namespace kite {

// Serves both the password and the security question. The time and the count are stored first
// because functionIsLock() reads them: the wrong answer that brings the lock must already find it
// in force, to close the window instead of telling the attempts left.
void SafeLockManager::noteAttempt(const auto& answer, const char* wrongText) {
  _session->lock.funUnlockTimeStamp = answer.funUnlockTimeStamp;
  _session->lock.wrongNum = answer.wrongNum;
  if (answer.isCorrect == 1) return;
  if (!functionIsLock()) return showTip(wrongText, passwordAttempts - answer.wrongNum);
  closeModule<SafeLockMod>();
  the<TipsWordManager>().showWord(getFunctionUnlockTimeStr());
}

void SafeLockManager::registerAll() {
  on<VerifySafeLockIssuesRsp>(
      [this](auto& answer) { noteAttempt(answer, "safelock_wrongAnswer"); });
  on<SafeLockInfoRsp>(keep(_session->lock));
  // Setting a password does not unlock anything: `unlocked` stays as it was.
  on<SetSafeLockRsp>(ifOk(&SetSafeLockRsp::isSucc, [this] { _session->lock.isSetSafeLock = 1; }));
  on<UnlockSafeLockRsp>(&SafeLockManager::onUnlock);
  on<EventName::SAFE_LOCK_CHECK>(&SafeLockManager::onCheck);
  askAt(When::Entry, SafeLockInfoReq{});
}

bool SafeLockManager::functionIsLock() const {
  return double(_session->lock.funUnlockTimeStamp) > getServerTime();
}

std::string SafeLockManager::getFunctionUnlockTimeStr() const {
  const double left = double(_session->lock.funUnlockTimeStamp) - getServerTime();
  return getLang("safelock_24", formatTime2(left, getLang("teamControl_0026")));
}

void SafeLockManager::onCheck(EventName::SAFE_LOCK_CHECK& check) {
  const bool isSet = getSetState() == 1;
  if (isSet && functionIsLock()) {
    the<TipsWordManager>().showWord(getFunctionUnlockTimeStr());
  } else if (isSet && theLoginIsUnlock()) {
    // The only way past the check: `refused` stays untouched, and the feature goes on at once.
    return;
  } else {
    _session->waiting = check.then;
    open(SafeLockMod{isSet ? SafeLockMod::Enter : SafeLockMod::SetUp});
  }
  check.refused = true;
}

void SafeLockManager::onUnlock(UnlockSafeLockRsp& answer) {
  noteAttempt(answer, "safelock_wrong");
  if (answer.isCorrect != 1) return;
  _session->unlocked = true;
  closeModule<SafeLockMod>();
  // Emptied before it runs, so that the step runs once and may itself start another check that
  // waits. `unlocked` is already true by then.
  if (const auto waiting = std::exchange(_session->waiting, {})) waiting();
}

std::string SafeLockManager::getVerifyIssues() const {
  const auto* row = config<YanzhengwentiCfg>().find(getVerifyIssuesId());
  return row ? getLang(row->question) : "";
}

bool SafeLockManager::checkPossward(const std::string& password) {
  if (isPassword(password)) return true;
  // Only a text of nothing but digits is told that it is too long. One with other characters gets
  // the general tip, whatever its length.
  const bool isTooLong = password.size() > longestPassword &&
                         password.find_first_not_of("0123456789") == std::string::npos;
  showTip(isTooLong ? "safelock_14" : "safelock_13");
  return false;
}

bool SafeLockManager::checkAnswer(const std::string& answer) {
  if (!isSafeLockAnswer(answer)) showTip("safelock_16");
  return isSafeLockAnswer(answer);
}

const ManagerRow<SafeLockManager> safeLockManagerRow{Hears::Early};

}  // namespace kite
