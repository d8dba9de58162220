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

 private:
  void onEnterBackground();
  void onEnterForeground();
  void onBackKey();
  void onPhoneEvents();
};

}  // namespace app
