#include "engine/storage.h"
#include "kite/event/role/settings.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/main_icon.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/login/login_manager.h"
#include "kite/module/dialog_module.h"
#include "look/widgets/button.h"
#include "look/widgets/check_box.h"

namespace kite {
namespace {

using namespace engine;

// A switch of this device: 1000 is on.
NodeRef soundSwitch(const char* text, std::string_view key) {
  auto& storage = the<Storage>();
  return look::checkBox(getLang(text), storage.number(key, 1000) > 100, [key, &storage](bool on) {
    storage.setNumber(key, on ? 1000 : 0);
    the<AudioManager>().checkAudioIsOpen();
  });
}

class SettingsModule final : public DialogModule {
 public:
  SettingsModule() { setTitle(getLang("settings_title")); }

 private:
  NodeRef initUI() override {
    auto leave = [](const char* text, const char* question, bool isSwitch) {
      return look::button(getLang(text),
                          [question, isSwitch] {
                            ask({.name = "SettingsModule:leave",
                                 .text = getLang(question),
                                 .yes = [isSwitch] { the<LoginManager>().backToLogin(isSwitch); }});
                          },
                          {.kind = look::ButtonKind::Blue, .width = 250});
    };
    return column(
        {.gap = 20, .padding = 24},
        {row({.gap = 60}, {soundSwitch("settings_music", AudioManager::AUDIO_BACKMUSIC_ID),
                           soundSwitch("settings_sounds", AudioManager::AUDIO_EFFECTMUSIC_ID)}),
         AudioManager::hasMusic() ? nullptr
                                  : make<Label>(getLang("settings_noMusic"), look::quietText()),
         look::checkBox(getLang("chat_barrage"), ChatManager::isDanmuOpen(),
                        ChatManager::setDanmuOpen),
         row({.gap = 14}, {leave("settings_logout", "settings_askLogout", false),
                           leave("settings_switch", "settings_askSwitch", true)})});
  }
};

const ModuleRow<SettingsModule, InstallMod> row;
const MainEntry<InstallMod> entry{
    {.name = "settings_title", .icon = "cog", .place = MainPlace::Side, .order = 100}};

}  // namespace
}  // namespace kite
