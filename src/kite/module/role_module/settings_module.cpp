/*
 * Builds the settings window and the building help that opens from it. A switch passes its new
 * value straight to the install manager, while the signature waits in a member until it is saved
 * by Enter or by the button. Sound switches also write to the device's storage and have the audio
 * manager look again. The portrait is kept in a box of its own, so that a change of the player's
 * attributes can redraw it without rebuilding the form. The help is made from config rows together
 * with the player's own buildings.
 */
#include "engine/storage.h"
#include "kite/config/build/build.h"
#include "kite/event/role/settings.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/main_icon.h"
#include "kite/kit/text/lexicon.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/login/login_manager.h"
#include "kite/manager/role/install_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/service/friends.h"
#include "kite/module/dialog_module.h"
#include "kite/module/sheet_window.h"
#include "kite/rule/role/looks.h"
#include "look/widgets/check_box.h"

namespace kite {
namespace {

using namespace engine;

InstallManager& install() { return the<InstallManager>(); }

// Takes its first state from the install manager and reports a change as playerOptionOn or 0, not
// as 1 or 0.
NodeRef optionSwitch(const char* text, PlayerOption option) {
  return look::checkBox(getLang(text), install().isOn(option), [option](bool on) {
    install().systemOption(option, on ? playerOptionOn : 0);
  });
}

// The device remembers these two itself, because sounds play before anybody has logged in.
NodeRef soundSwitch(const char* text, std::string_view key, PlayerOption option) {
  // A stored number above 100 shows as on; 100 itself shows as off.
  return look::checkBox(getLang(text), the<Storage>().number(key, playerOptionOn) > 100,
                        [key, option](bool on) {
                          // The number has to be stored before the audio manager checks, or the
                          // check would go by the old choice. The same choice then goes to the
                          // install manager as with the other options.
                          the<Storage>().setNumber(key, on ? playerOptionOn : 0);
                          the<AudioManager>().checkAudioIsOpen();
                          install().systemOption(option, on ? playerOptionOn : 0);
                        });
}

// Both ways out lead to the login through one question. isSwitch is handed on unchanged: false for
// logging out, true for switching.
NodeRef leaveButton(const char* text, const char* question, bool isSwitch) {
  const auto press = [=] {
    ask({.name = "SettingsModule:leave", .text = getLang(question), .yes = [isSwitch] {
           the<LoginManager>().backToLogin(isSwitch);
         }});
  };
  return look::button(getLang(text), press, {.kind = look::ButtonKind::Blue, .width = 176});
}

class SettingsModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("settings_title"));
    // Edits a copy, so the role's signature stays as it was if the window is closed without
    // saving.
    _signature = role().qianMing;
    const auto saveSignature = [this] { install().systemOptionSign(_signature); };
    auto sign =
        editField(_signature, {nl2Str, onlyDrawn, atMost(longestSignature), checkSensitiveWord},
                  {.hint = getLang("settings_signature"), .height = 48, .enter = saveSignature});
    auto save = look::button(getLang("settings_save"), saveSignature, {.height = 48, .width = 110});
    using enum PlayerOption;
    Nodes options{soundSwitch("settings_sounds", AudioManager::AUDIO_EFFECTMUSIC_ID, Sounds),
                  optionSwitch("settings_buildingNames", BuildingNames),
                  optionSwitch("settings_taskBar", QuickTask),
                  optionSwitch("settings_winners", ActivityNotices),
                  optionSwitch("settings_garrisons", GarrisonTroops),
                  optionSwitch("settings_barrage", Barrage)};
    // Put in front of the sounds, so that it comes first in the two columns; without music the
    // list simply begins with the sounds.
    if (AudioManager::hasMusic())
      options.insert(options.begin(),
                     soundSwitch("settings_music", AudioManager::AUDIO_BACKMUSIC_ID, Music));
    return sheet(
        {row({.gap = 14},
             {_head,
              grow(column({.gap = 10, .across = Align::Fill},
                          {row({make<Label>(role().jueSeMing, look::bodyText(24)), space(),
                                look::button(getLang("settings_portrait"),
                                             [] { kite::open(InstallPhotoMod{}); },
                                             {.kind = look::ButtonKind::Blue, .height = 44})}),
                           row({.gap = 8}, {grow(sign), save})}))}),
         look::sectionHead(getLang("settings_options")), inColumns(std::move(options), 2),
         row({.gap = 12, .padding = {0, 8}},
             {look::button(getLang("settings_help"), [] { kite::open(InstallHelpMod{}); },
                           {.kind = look::ButtonKind::Blue, .width = 176}),
              leaveButton("settings_logout", "settings_askLogout", false),
              leaveButton("settings_switch", "settings_askSwitch", true)})});
  }
  void registerAll() override {
    // New attributes end up in doRefresh, which replaces the head but leaves the signature field
    // and what is being typed there alone.
    refreshOn<PlayerAttrNotify>();
    on<SystemOptionSignRsp>(tip("install_person_setSuc"));
  }
  void doRefresh() override {
    _head->removeChildren();
    _head->add(playerHead(looksOf(role()), 104));
  }

  // Exists before initUI places it, and is filled by doRefresh, which first empties it so that
  // heads do not pile up.
  const BoxRef _head = stack({});
  std::string _signature;
};

// Walks the help topics and gives those with a known building type a heading, a text and a line
// for each level entry that the install manager returns.
NodeRef buildingHelp(const InstallHelpMod&) {
  Nodes parts;
  for (const auto& topic : config<bz_jianjieCfg>()) {
    const auto* type = config<JianZhuLeiXingCfg>().find(topic.id);
    // A topic without a matching type has no name for its heading, so it is passed over whole.
    if (!type) continue;
    parts.insert(parts.end(),
                 {look::sectionHead(getLang(type->name)), richText(getLang(topic.text))});
    // The player may not have this building yet. The null is then taken as isTuPo 0, so the help
    // shows the lines for a building that has had no breakthrough.
    const auto* building =
        the<BuildManager>().getBuildDataById(BuildManager::getBuildIdByType(topic.id));
    for (const auto* level :
         InstallManager::getHelpCfgByIndex(topic.id, building ? building->isTuPo : 0))
      parts.push_back(attributeLine(getLang(level->text), getLang("codeWord_132", level->hangshu)));
  }
  return sheet({scrollBeyond(760, column({.gap = 6, .across = Align::Fill}, std::move(parts)))});
}

// These objects do their work by being constructed when the program starts: they tie the window to
// its message, put the cog on the main screen and set up the help sheet.
const ModuleRow<SettingsModule, InstallMod> settings;
const MainEntry<InstallMod> entry{
    {.name = "settings_title", .icon = "cog", .place = MainPlace::Side, .order = 100}};
const auto help = sheetWindow<InstallHelpMod>({.title = "settings_help", .content = buildingHelp});

}  // namespace
}  // namespace kite
