/*
 * Answers the server's refusals with a tip, or with a dialog when the player has logged in
 * elsewhere. The code is turned into a language key; if that has no text, the general text appears
 * with the number behind it.
 */
#include "kite/manager/error_tips_manager.h"

#include "kite/event/login.h"
#include "kite/event/recharge.h"
#include "kite/kit/alert_manager.h"
#include "kite/kit/lang.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/tips_word_manager.h"
#include "kite/manager/login_manager.h"

namespace kite {
namespace {

// Relies on getLang returning the key itself where there is no text, so a text equal to its own
// key would count as missing.
bool hasLang(const std::string& key) { return getLang(key) != key; }

std::string key(std::int32_t code) { return "error_" + std::to_string(code); }

void showLost(std::int32_t code) {
  the<TipsWordManager>().showWord(getLang("common_lostErrorId") + std::to_string(code));
}

void loggedInElsewhere() {
  // The server ends the connection; this says why.
  dispatchEvent(EventName::LOGIN_IS_SHOW_LOSE_CONN{false});
  ask({.name = AlertType::OTHER_PLACES_LANDING_ALERT,
       .text = getLang(key(Code::LoggedInElsewhere)),
       .yes = [] { the<LoginManager>().backToLogin(false); },
       .mode = AlertMode::OK,
       .layer = PLOT_LAYER});
}

}  // namespace

void ErrorTipsManager::registerAll() {
  on<ErrCodeNotify>(&ErrorTipsManager::ErrCodeNotifyFun);
  on<ErrCodeArgNotify>(&ErrorTipsManager::ErrCodeArgNotifyFun);
  on<ErrTextNotify>([](auto& refusal) { the<TipsWordManager>().showWord(refusal.errText); });
}

void ErrorTipsManager::ErrCodeNotifyFun(ErrCodeNotify& refusal) {
  const auto code = refusal.code;
  // Comes first and returns, so that no tip joins the dialog.
  if (code == Code::LoggedInElsewhere) return loggedInElsewhere();
  // Does not return: the player gets the screen and then the tip for the same code as well.
  if (code == Code::NoGold || code == Code::NoMoreGold) open(NoGoldMod{code});
  if (!hasLang(key(code))) return showLost(code);
  the<TipsWordManager>().showKey(key(code));
}

void ErrorTipsManager::ErrCodeArgNotifyFun(ErrCodeArgNotify& refusal) {
  if (!hasLang(key(refusal.code))) return showLost(refusal.code);
}

}  // namespace kite
