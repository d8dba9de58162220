#pragma once
#include <functional>

#include "kite/game/base_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/visits.h"

namespace kite {

// No window, pop-up, guide or battle is there, and the player isn't typing.
bool isMainScreenFree();
// Opens a window that the player hasn't asked for in the next free moment, one after the other. By
// then `open` may find that it comes too late. What waits under the same name gives way to it.
void openWhenFree(std::string_view name, std::function<void()> open);

// Opens the windows that greet a player: the welcome after a long absence, the seven-day sign-in
// and the gift of a festival. Each comes once a day while a reward waits in it, and only when the
// main screen is free.
class Greetings final : public BaseManager {
 public:
  void enable() { *_isEnabled = true; }  // scripted play leaves them off
  bool isEnabled() const { return *_isEnabled; }
  bool isSignInDue() const;  // what can wait until tomorrow leaves the screen to it
  void addWaiting(std::string_view name, std::function<void()> open);

 private:
  void registerAll() override;
  void showFestivalIcon();
  void greet();
  void greetWith(std::string_view window, std::function<void()> open);
  void openWaiting();

  struct Waiting {
    std::string name;
    std::function<void()> open;
  };
  Lasting<bool> _isEnabled{this};
  PerLogin<std::vector<Waiting>> _waiting{this};
  PerLogin<std::int64_t> _festivalAskedOn{this};  // a midnight
};

}  // namespace kite
