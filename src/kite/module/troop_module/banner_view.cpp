/*
 * Builds the banner and the store button for views of the formation editor and keeps them in step
 * with its troop. The labels exist from construction on, banner() and storeButton() put them and
 * the button in place, and show() fills them from the editor. A press on the button first meets
 * the reasons against storing, then a question if a reduced troop would replace the whole one, and
 * only then the view's own action.
 */
#include "kite/module/troop_module/banner_view.h"

#include "kite/core/number.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/module/showcase.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "kite/rule/troop/troop.h"
#include "look/festive/banner_picture.h"
#include "look/widgets/fitted_picture.h"

namespace kite {

using namespace engine;

NodeRef troopBanner(const std::string& recipe, NodeRef words, NodeRef below) {
  constexpr float roomForHero = 236;
  // The recipe is worked out once, and only the painting depends on the size asked for.
  auto ground =
      make<look::FittedPicture>([painted = look::festive::recipeOf(recipe, 2)](Size size) {
        return look::festive::bannerPicture(painted, size);
      });
  return column({.across = Align::Fill},
                {grow(stack({.along = Align::Fill, .across = Align::Fill},
                            {grow(ground),
                             row({.padding = {20, 8, roomForHero, 8}}, {grow(std::move(words))})})),
                 std::move(below)});
}

NodeRef powerLine(Ref<Label> power) {
  return row({.gap = 6}, {brassIcon("power-lightning", 26),
                          make<Label>(getLang("army_45"), look::quietText()), std::move(power)});
}

BannerView::BannerView(ArmySettingPage& editor)
    : ModeView(editor),
      _title(make<Label>("", look::titleText(look::type::windowTitle))),
      _power(make<Label>("", look::titleText(24))),
      _state(make<Label>("", look::bodyText())) {}

NodeRef BannerView::banner(const char* recipe, const char* textKey, NodeRef below) {
  auto power = powerLine(_power);
  power->setVisible(!_editor.mode().hidden.power);
  const auto text = look::quietText(look::type::description, look::palette::ice);
  return troopBanner(recipe,
                     column({.gap = 6, .across = Align::Start},
                            {_title, make<Label>(getLang(textKey), text), power, _state}),
                     std::move(below));
}

std::vector<NodeRef> BannerView::storeButton(const char* textKey, const char* icon,
                                             std::function<void()> store,
                                             std::function<std::string()> whyNot) {
  // What is left of a stored troop must not replace it by accident.
  const auto inTheWay = [this, whyNot = std::move(whyNot)] {
    // A short troop comes before the view's own reasons, so whyNot() isn't even asked then.
    return _editor.isShort() ? "army_saved_short" : whyNot();
  };
  const auto checked = [this, store = std::move(store)] {
    if (!_editor.isRemnant()) return store();
    ask({.name = "BannerView:store",
         .text = getLang("army_store_part_ask"),
         .still = [this, life = life()] { return !life.expired() && isLoaded(); },
         .yes = store});
  };
  // barButton() gets no action of its own; pressUnless() supplies it with the check in front.
  _store = pressUnless(inTheWay, barButton(textKey, look::ButtonKind::Yellow, icon, {}), checked);
  _store->setName("setTroop");
  return {_store};
}

void BannerView::show(std::string title, const WeaponFormation& stored, const char* savedText) {
  const auto now = _editor.getTroopInfo();
  // A short troop can equal the stored one while its officers are away, so it has to be ruled out
  // before the troop counts as saved.
  const bool isShort = _editor.isShort(), isSaved = !isShort && isSameTroop(now, stored);
  // An empty troop can be stored too, but the main step is to fill it.
  if (_store)
    _store->setKind(now.unitList.empty() || isShort || _editor.isLocked()
                        ? look::ButtonKind::Blue
                        : look::ButtonKind::Yellow);
  _title->setText(std::move(title));
  _power->setText(powerText(_editor.getPower()));
  // A locked troop is stored, whatever it has lost since. One that grows may have nobody at home.
  const bool isAny =
      !now.unitList.empty() || !stored.unitList.empty() || stored.growth == GrowsWithArmy;
  _state->setVisible(isAny && (isSaved || !_editor.isLocked()));
  const bool isWeak = stored.growth == Outgrown && (isSaved || isShort);
  // The first match wins. An outgrown troop that is saved or short shows "army_outgrown" in amber;
  // once the player has changed it, `isWeak` is false and "army_not_saved" appears. The view's own
  // text is left for a saved troop that neither grows nor is outgrown.
  const auto* state = isWeak                           ? "army_outgrown"
                      : isShort                        ? "army_saved_short"
                      : !isSaved                       ? "army_not_saved"
                      : stored.growth == GrowsWithArmy ? "army_saved_growing"
                                                       : savedText;
  _state->setRich(isSaved && !isWeak ? colored(getLang(state), COLOR_2)
                                     : colored(getLang(state), look::palette::amber));
}

}  // namespace kite
