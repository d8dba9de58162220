#include "kite/event/build.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/inputs.h"
#include "kite/kit/lang.h"
#include "kite/kit/tips_word_manager.h"
#include "kite/manager/build_manager.h"
#include "kite/module/dialog_module.h"
#include "look/widgets/button.h"

namespace kite {

using namespace engine;

// Takes a mine down, once the player has typed that he means it.
class DismantleModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("common_10017"));
    const auto id = loadData<DismantleMod>().id;
    const auto& base = the<BuildManager>();
    auto text = look::bodyText();
    text.align = Align::Centre;
    return column({.gap = 20, .padding = 24, .across = Lie::Fill},
                  {make<Label>(getLang("build_alert_dismantle", base.getBuildName(id),
                                       base.getArmoryBuildLevelById(id)),
                               text),
                   editField(_typed, {nl2Str, atMost(12)}, {.hint = getLang("team_1070")}),
                   row({look::button(getLang("build_sure_dismantle"), [this, id] { confirm(id); },
                                     {.kind = look::ButtonKind::Red,
                                      .height = look::measure::largeButton,
                                      .width = 236})})});
  }
  void confirm(std::int32_t id) {
    constexpr int refused = 1009;
    if (!sameWord(_typed, getLang("install_1031"))) {
      the<AudioManager>().playAudio(refused);
      return the<TipsWordManager>().showKey("team_1070");
    }
    the<BuildManager>().reqBuildDismantle(id);
    close();
  }

  std::string _typed;
};
const ModuleRow<DismantleModule, DismantleMod> row;

}  // namespace kite
