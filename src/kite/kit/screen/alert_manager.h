#pragma once
#include <concepts>
#include <functional>
#include <string>

#include "kite/game/game.h"
#include "kite/kit/screen/layer_manager.h"
#include "kite/rule/need.h"

namespace kite {

enum class AlertMode : std::uint8_t { YES_NO, OK };
enum class AlertNoShowTips : std::uint8_t { NONE, NO_TIP_TODAY };

namespace AlertType {
inline constexpr auto USE_ITEMS_TIPS_ALERT = "useItemsTipsAlert";
inline constexpr auto OTHER_PLACES_LANDING_ALERT = "otherPlacesLandingAlert";
}  // namespace AlertType

// The text of a question, with color codes. Give a function if the text names a price that can
// change while the question is open.
class AlertText {
 public:
  AlertText() = default;
  AlertText(std::string words) : _now([words = std::move(words)] { return words; }) {}
  AlertText(const char* words) : AlertText(std::string(words)) {}
  template <std::invocable Words>
  AlertText(Words words) : _now(std::move(words)) {}
  std::string operator()() const { return _now ? _now() : std::string(); }

 private:
  std::function<std::string()> _now;
};

// A question. Its functions outlive the screen that asks: they touch no widget and look up again
// what they change.
struct Alert {
  std::string name;  // there is one alert of a name; it is silenced under it
  AlertText text;
  std::function<bool()> still = {};  // false: it is too late for `yes`
  std::function<void()> yes = {};    // what was asked for, at the price that was told
  std::function<void()> no = {};     // only the button; any other way out calls nothing
  AlertMode mode = AlertMode::YES_NO;
  std::string yesLabel = {}, noLabel = {};
  // Offers to say yes for the rest of the day without being asked.
  AlertNoShowTips noShowTip = AlertNoShowTips::NONE;
  // What it costs now; without an id, how much is at stake. It is silenced only up to that much.
  ItemCount price = {};
  bool lock = false;  // it is asked only behind the safe lock
  // A question above the alert layer has to be answered, and stays through a logout.
  LAYER layer = ALERT_LAYER;
  int childOrder = 0;
};

struct TextTips {
  std::string name, text;  // with color codes and line breaks
  float width = 500, textSize = 18;
};

class AlertManager {
 public:
  void showAlert(Alert alert);
  // Shows rules or help in a pop-up that the next tap closes.
  void showPureTextTipsAlert(TextTips tips);
  // Shows the details of an item, unit or skill, as its manager describes them.
  void showItemTipsAlert(std::int32_t itemId, std::int64_t count = 0) {
    showThingTipsAlert(NeedKind::Item, itemId, count);
  }
  void showThingTipsAlert(NeedKind kind, std::int32_t id, std::int64_t count = 0);
  // An alert above everything else that offers to try again or to quit.
  void showReloginAlert(std::string name, std::string text, std::function<void()> again,
                        std::function<void()> quit);
  void clearAlert(std::string_view name);
  void clearAlertAll();

 private:
  engine::Owner _owner;
};

// Runs an action that destroys something of value: at once if the safe lock is open, else once the
// player has opened it. As the functions of an Alert, it outlives the screen.
void behindLock(std::function<void()> then);

// Confirm, then act:
//   ask({.name = "BuildModule:onCancelClick",
//        .text = getLang("build_alert_cancel"),  // [=] { return getLang(..., price()); }
//        .still = [=] { return the<BuildManager>().isRunning(id); },
//        .yes = [=] { the<BuildManager>().reqCancel(id); }});
inline void ask(Alert alert) { the<AlertManager>().showAlert(std::move(alert)); }

}  // namespace kite
