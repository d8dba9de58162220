#pragma once
#include <map>

#include "kite/game/base_manager.h"

namespace kite {

// No window, pop-up, guide or battle is there. Whatever opens by itself waits for that.
bool isMainScreenFree();

// Opens the windows that greet a player: the welcome after a long absence, the seven-day sign-in
// and the gift of a festival. Each comes once a day while a reward waits in it, and only when the
// main screen is free.
class Greetings final : public BaseManager {
 public:
  void enable() { *_isEnabled = true; }  // scripted play leaves them off
  bool isEnabled() const { return *_isEnabled; }
  bool isSignInDue() const;  // what can wait until tomorrow leaves the screen to it

 private:
  void registerAll() override;
  void showFestivalIcon();
  void greet();
  bool isFirstToday(std::string_view name);

  Lasting<bool> _isEnabled{this};
  PerRole<std::map<std::string_view, std::int64_t>> _greetedOn{this};  // a midnight, by window
  PerLogin<std::int64_t> _festivalAskedOn{this};                       // a midnight
};

}  // namespace kite
