#include "kite/module/troop_module/banner_view.h"

#include "engine/stage.h"
#include "kite/core/number.h"
#include "kite/kit/colors.h"
#include "kite/kit/text/lang.h"
#include "kite/module/showcase.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "look/formation.h"

namespace kite {

using namespace engine;

float emblemSide() { return std::clamp((the<Stage>().size().height - 900) / 2, 118.f, 200.f); }

NodeRef powerLine(Ref<Label> power) {
  return row({.gap = 6}, {brassIcon("power-lightning", 26),
                          make<Label>(getLang("army_45"), look::quietText()), std::move(power)});
}

BannerView::BannerView(ArmySettingPage& editor)
    : ModeView(editor),
      _title(make<Label>("", look::titleText(look::type::windowTitle))),
      _power(make<Label>("", look::titleText(24))),
      _state(make<Label>("", look::bodyText())) {}

NodeRef BannerView::banner(const char* icon, const char* textKey, NodeRef below) {
  auto power = powerLine(_power);
  power->setVisible(!_editor.mode().hidden.power);
  auto words = column({.gap = 8, .across = Lie::Fill},
                      {_title, make<Label>(getLang(textKey), look::quietText()),
                       row({}, {power, space(), _state})});
  auto emblem = make<Sprite>(look::icon(icon, emblemSide(), {look::brassShades, 2, 4}));
  return stack(
      {.along = Lie::Fill, .across = Lie::Fill},
      {grow(make<Sprite>(look::formation::zone(look::palette::steel4))),
       column({.across = Lie::Fill},
              {grow(row({.gap = 20, .padding = {24, 8}}, {emblem, grow(words)})), below})});
}

std::vector<NodeRef> BannerView::storeButton(const char* textKey, const char* icon,
                                             std::function<void()> store, look::ButtonKind kind) {
  _storeKind = kind;
  _store = barButton(textKey, kind, icon, std::move(store));
  return {_store};
}

void BannerView::show(std::string title, const WeaponFormation& stored) {
  const auto now = _editor.getTroopInfo();
  const bool isSaved = sameFields(now.unitList, stored.unitList) &&
                       sameFields(now.generalUnitList, stored.generalUnitList) &&
                       now.shipIndex == stored.shipIndex &&
                       sameFields(now.ammoInfo, stored.ammoInfo);
  // An empty troop can be stored too, but the main step is to fill it.
  if (_store)
    _store->setKind(now.unitList.empty() || _editor.isLocked() ? look::ButtonKind::Blue
                                                               : _storeKind);
  _title->setText(std::move(title));
  _power->setText(grouped(_editor.getPower()));
  _state->setVisible(!now.unitList.empty() || !stored.unitList.empty());
  _state->setRich(isSaved ? colored(getLang("army_saved"), COLOR_2)
                          : colored(getLang("army_not_saved"), look::palette::amber));
}

}  // namespace kite
