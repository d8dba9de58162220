/*
 * Decides what the player sees for a refusal or warning from the server. A plain code may lead to
 * the extra VIP request, the dialog about another login or the handling of a missing item, and
 * otherwise ends in a tip. Codes with an argument fill it into their text, and warnings become
 * dialogs at a moment that depends on the open screens. The special cases are checked before the
 * general one, so their order matters.
 */
#include "kite/manager/login/error_tips_manager.h"

#include "kite/event/login/login.h"
#include "kite/event/main/guide.h"
#include "kite/event/main/main.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/time_text.h"
#include "kite/kit/text/typed_text.h"
#include "kite/manager/activity/greetings.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/campaign/sweep_manager.h"
#include "kite/manager/login/login_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/message/error.h"
#include "kite/message/login/local_server.h"
#include "kite/rule/bag/item.h"

namespace kite {
namespace {

// Empty if the code has no text; show() then falls back to the general text with the number behind
// it.
std::string textOf(std::int32_t code) {
  return std::string(findLang("error_" + std::to_string(code)));
}

// The item of which there is too little; 0: the refusal is another one.
std::int32_t getItemIdByCode(std::int32_t code) {
  if (code == Code::NoMoreGold) return GameDef::ITEM_GOLD;
  if (code == Code::NoMedals) return GameDef::ITEM_MEDAL;
  for (const auto& resource : resourceItems)
    if (resource.shortage == code) return resource.itemId;
  return 0;
}

// The server ends the connection as well; this says why.
void loggedInElsewhere() {
  dispatchEvent(EventName::LOGIN_IS_SHOW_LOSE_CONN{false});
  ask({.name = AlertType::OTHER_PLACES_LANDING_ALERT,
       .text = textOf(Code::LoggedInElsewhere),
       .yes = [] { the<LoginManager>().relogin(); },
       .no = [] { the<LoginManager>().backToLogin(false); },
       .yesLabel = getLang("login_tips17"),
       .noLabel = getLang("login_back"),
       .layer = PLOT_LAYER});
}

void endGuideThatSpendsGold() {
  constexpr std::int32_t guides[] = {810, 820, 830, 840};
  if (std::ranges::count(guides, the<GuideManager>().getCurGuideId()) > 0)
    dispatchEvent(EventName::CLEAR_GUIDE{});
}

bool lastsAWhile(const ErrCodeArgNotify& refusal) {
  return refusal.code == Code::Wait || refusal.code == Code::WaitToo;
}

// The whole text has to be one finite number: "12" passes, "12s" leaves a rest, "inf" is not
// finite. Empty text needs its own check, because strtod then stops right at the closing zero.
// strtod must run first, as it sets end.
bool isNumber(const std::string& text) {
  char* end = nullptr;
  return std::isfinite(std::strtod(text.c_str(), &end)) && !text.empty() && *end == '\0';
}

// What fills the places in the text of a refusal: the time that it still lasts, or texts.
std::vector<TextPart> partsOf(const ErrCodeArgNotify& refusal) {
  // arg1 is a moment by the server's clock: "1000" at server time 940 passes 60 to formatTime.
  if (lastsAWhile(refusal)) return {formatTime(std::atof(refusal.arg1.c_str()) - getServerTime())};
  const auto pieces = getStringSplit(refusal.arg1, "#");
  return {pieces.begin(), pieces.end()};
}

void show(std::int32_t code, std::span<const TextPart> parts = {}) {
  const auto text = textOf(code);
  the<TipsWordManager>().showWord(text.empty()
                                      ? getLang("common_lostErrorId") + std::to_string(code)
                                      : formatText(text, parts));
}

}  // namespace

void ErrorTipsManager::registerAll() {
  on<ErrCodeNotify>([](auto& refusal) {
    // Has to come before the item check: when the extra VIP points can be had, they are requested
    // and no shortage is reported.
    if (refusal.code == Code::NoGold && the<BuildManager>().isExtraGiveVipGet())
      return the<BuildManager>().reqExtraGiveVipExp();
    if (refusal.code == Code::LoggedInElsewhere) return loggedInElsewhere();
    const auto item = getItemIdByCode(refusal.code);
    if (item == 0) return show(refusal.code);
    // While a sweep runs, a shortage with any code but NoGold is passed over in silence.
    if (refusal.code != Code::NoGold && the<SweepManager>().isSweeping()) return;
    doNotEnoughItem(item, refusal.code);
    if (refusal.code == Code::NoMoreGold) endGuideThatSpendsGold();
  });
  on<ErrCodeArgNotify>([](auto& refusal) {
    // A wait without a readable time shows nothing, since atof would make 0 of "abc" and the time
    // left would come out negative.
    const bool lacksTime = lastsAWhile(refusal) && !isNumber(refusal.arg1);
    if (!lacksTime) show(refusal.code, partsOf(refusal));
  });
  on<ServerWarningNotify>([](auto& warning) {
    if (isOpen<LoginLoadingMod>()) return;  // the server says it again a second after the entry
    // Copies the code, as the function may run after this handler has returned. The request for
    // PartLost goes out with the dialog, not on receipt of the warning.
    const auto show = [code = warning.code] {
      ask({.name = "serverWarning", .text = textOf(code), .mode = AlertMode::OK});
      if (code == Code::PartLost) request(PartLostShownReq{});
    };
    // New players read it before they choose a name.
    isOpen<MainMod>() ? openWhenFree("serverWarning" + std::to_string(warning.code), show) : show();
  });
  on<ErrTextNotify>([](auto& refusal) { the<TipsWordManager>().showWord(refusal.errText); });
}

const ManagerRow<ErrorTipsManager> errorTipsManagerRow;

}  // namespace kite
