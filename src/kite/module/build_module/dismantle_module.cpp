/*
 * Asks for a typed word before a building is taken down. The text and picture come from the build
 * manager by building id, the input field writes into a string of the dialog, and the red button
 * compares that string with the expected word.
 */
#include "kite/event/build/build.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/lexicon.h"
#include "kite/manager/build/build_manager.h"
#include "kite/module/build_module/building_views.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/role/name.h"
#include "look/widgets/button.h"

namespace kite {

using namespace engine;

// Takes a mine down, once the player has typed that they mean it.
class DismantleModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("common_10017"));
    const auto id = loadData<DismantleMod>().id;
    const auto& base = the<BuildManager>();
    const auto level = base.getArmoryBuildLevelById(id);
    constexpr std::size_t longestAtHome = 6;
    std::vector<TextFilter> filters{nl2Str, checkSensitiveWord};
    // The limit of 6 goes in front of the other filters; abroad none is set here, so a longer word
    // still fits.
    if (!isAbroad()) filters.insert(filters.begin(), atMost(longestAtHome));
    auto question = make<Label>(getLang("build_alert_dismantle", base.getBuildName(id), level),
                                look::bodyText(look::type::rowTitle));
    // The button is silent because confirm plays a sound of its own for a wrong word.
    auto button = look::button(getLang("build_sure_dismantle"), [this, id] { confirm(id); },
                               {.kind = look::ButtonKind::Red,
                                .height = look::measure::largeButton,
                                .width = 236,
                                .sound = noSound});
    return column(
        {.gap = 16, .padding = 24, .across = Align::Fill},
        {row({.gap = 18}, {buildingArt(base.getBuildType(id), level, {170, 130}), grow(question)}),
         editField(_typed, std::move(filters),
                   {.hint = getLang("build_dismantle_hint"), .height = 52}),
         make<Label>(getLang("team_1070"), look::quietText()), row({button})});
  }
  float width() const override { return 560; }

  void confirm(std::int32_t id) {
    constexpr int refused = 1009;
    // A wrong word returns before the request is sent, and the dialog stays open for another try.
    if (!sameWord(trimmed(_typed), getLang("install_1031"))) {
      the<AudioManager>().playAudio(refused);
      return showTip("team_1070");
    }
    the<BuildManager>().reqBuildDismantle(id);
    close();
  }

  // The field edits this string in place and confirm reads it at the press.
  std::string _typed;
};
const ModuleRow<DismantleModule, DismantleMod> row;

}  // namespace kite
