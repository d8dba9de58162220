/*
 * Links the game with the platform around it. The constructor hooks up the back key, the button
 * sound and a scheduled poll of the phone's messages; run() opens the first screens, and
 * onNotice() takes what the window reports. What comes in is mostly passed on as events, so
 * listeners need not know its source. Quitting is different: it only sets a flag, which the owner
 * reads through isOver().
 */
#include "app/app_manager.h"

#include "engine/log.h"
#include "engine/settings.h"
#include "kite/event/activity/special.h"
#include "kite/event/commander/commander.h"
#include "kite/event/event_name.h"
#include "kite/event/main/guide.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/module_manager.h"
#include "look/widgets/button.h"
#include "sdk/sdk_manager.h"

namespace app {

using namespace kite;

AppManager::AppManager() {
  the<engine::Stage>().onKey(guard([this](engine::Key key) {
    if (key == engine::Key::Back) onBackKey();
  }));
  engine::playClick = guard([](int sound) {
    the<AudioManager>().playAudio(sound);
    dispatchEvent(EventName::CLICKED{});
  });
  the<SchedulerCaller>().addCaller(*this, "phone", [this] { onPhoneEvents(); }, 0, 0);
}

void AppManager::onPhoneEvents() {
  for (const auto& event : the<sdk::SDKManager>().takeEvents()) {
    // Or-ing keeps the flag once it is set; a later event in the same batch would otherwise clear
    // it.
    _isOver |= event.name == "exitGame";
    if (event.name == "PIMO_ON_BIND") dispatchEvent(EventName::PIMO_ON_BIND{});
    const auto valueOf = [&](const char* name) {
      const auto found = event.arguments.find(name);
      // An argument that is absent reads as empty text, so a status without "user_bind" counts as
      // not bound.
      return found == event.arguments.end() ? "" : found->second;
    };
    if (event.name == "REAL_BIND_STATUS")
      dispatchEvent(EventName::REAL_BIND_STATUS{valueOf("user_id"), valueOf("user_bind") == "1"});
  }
}

void AppManager::run() {
  const auto& settings = the<engine::Settings>();
  if (isPublisherEdition()) {
    the<sdk::SDKManager>().invokeSDK("pimoPerfStopTrace", {{"name", "App_Start"}});
  }
  auto& modules = the<ModuleManager>();
  modules.open("WaitMod");
  modules.open("LoginMod");
  if (settings.OPEN_CHEAT) modules.open("CheatMod");
}

// Publisher editions leave the key to their own service, where the phone has it.
void AppManager::onBackKey() {
  engine::logRoutine("Key: back");
  if (!isPublisherEdition() || !the<sdk::SDKManager>().isHasApi("clickBackButton"))
    the<ModuleManager>().closeAllModule();
}

void AppManager::onNotice(engine::Window::Notice notice) {
  switch (notice) {
    case engine::Window::Notice::Background:
      return onEnterBackground();
    case engine::Window::Notice::Foreground:
      return onEnterForeground();
    case engine::Window::Notice::LowMemory:
      return dispatchEvent(EventName::APP_MEMORY_RECOVERY_EVENT{});
  }
}

void AppManager::onEnterBackground() {
  the<engine::Audio>().pauseEffects();
  // Effects are paused and later resumed, but music is stopped here and started again by
  // playCurMusic() on return. The two handlers must therefore change together.
  the<engine::Audio>().stopMusic(engine::Audio::Release::Keep);
  dispatchEvent(EventName::APP_ENTER_BACKGROUND_EVENT{});
}

void AppManager::onEnterForeground() {
  the<engine::Audio>().resumeEffects();
  the<AudioManager>().playCurMusic();
  dispatchEvent(EventName::APP_ENTER_FOREGROUND_EVENT{});
}

}  // namespace app
