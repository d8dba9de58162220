#pragma once
#include "engine/window.h"
#include "kite/core/disposable.h"

namespace app {

// The application: opens the first screens, and hears the back key and what the system says.
class AppManager : public kite::Disposable {
 public:
  AppManager();
  void run();
  void onNotice(engine::Window::Notice notice);
  bool isOver() const { return _isOver; }  // the player has chosen to quit

 private:
  void onEnterBackground();
  void onEnterForeground();
  void onBackKey();
  void onPhoneEvents();

  bool _isOver = false;
};

}  // namespace app
