#include "kite/manager/role/safe_lock_manager.h"

#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/time_text.h"
#include "kite/rule/role/safe_lock.h"

namespace kite {

void SafeLockManager::registerAll() {
  on<SafeLockInfoRsp>(keep(_session->lock));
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
  return getLang("safelock_24", formatTime(left));
}

void SafeLockManager::onCheck(EventName::SAFE_LOCK_CHECK& check) {
  const bool isSet = getSetState() == 1;
  if (isSet && functionIsLock()) {
    the<TipsWordManager>().showWord(getFunctionUnlockTimeStr());
  } else if (isSet && theLoginIsUnlock()) {
    return;
  } else {
    _session->waiting = check.then;
    open(SafeLockMod{isSet ? SafeLockMod::Enter : SafeLockMod::SetUp});
  }
  check.refused = true;
}

void SafeLockManager::onUnlock(UnlockSafeLockRsp& answer) {
  _session->lock.funUnlockTimeStamp = answer.funUnlockTimeStamp;
  auto& tips = the<TipsWordManager>();
  if (answer.isCorrect == 1) {
    _session->unlocked = true;
    closeModule<SafeLockMod>();
    if (const auto waiting = std::exchange(_session->waiting, {})) waiting();
  } else if (functionIsLock()) {
    closeModule<SafeLockMod>();
    tips.showWord(getFunctionUnlockTimeStr());
  } else {
    tips.showKey("safelock_wrong", passwordAttempts - answer.wrongNum);
  }
}

const ManagerRow<SafeLockManager> safeLockManagerRow{Hears::Early};

}  // namespace kite
