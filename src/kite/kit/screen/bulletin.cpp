#include "kite/kit/screen/bulletin.h"

#include "engine/sprite.h"
#include "kite/kit/screen/layer_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "look/pictures.h"
#include "look/widgets/button.h"

namespace kite {

using namespace engine;

void showBulletin(const std::string& text, Bulletin kind, std::string_view leadsTo) {
  constexpr float width = 612, iconSide = 34;
  constexpr double seconds = 5;
  const bool isDanger = kind == Bulletin::Danger;
  const auto isThere = [=] {
    if (isDanger && the<LayerManager>().getLayer(FRAME_LAYER)->children().empty()) return true;
    return !leadsTo.empty() && the<ModuleManager>().isOpen(leadsTo);
  };
  if (isThere()) return;
  auto icon = make<Sprite>(
      look::icon(isDanger ? "hazard-sign" : "megaphone", iconSide,
                 {look::shades(isDanger ? look::palette::red : look::palette::brass4), 1.5f, 2}));
  auto style = look::bodyText();
  style.width = width - iconSide - 76;
  auto words = make<Label>("", style);
  words->setRich(text);
  auto plate = stack({.width = width, .height = std::max(words->size().height, iconSide) + 26},
                     {grow(make<look::Plate>(look::picture::toast(), Size{})),
                      row({.gap = 12, .padding = {32, 0}}, {icon, grow(words)})});
  plate->run(sequence({wait(seconds), fadeOut(0.3), removeSelf()}));
  plate->run(forever(call([=, &plate = *plate] {
    if (isThere()) plate.remove();
  })));
  the<TipsWordManager>().show(text, plate);
}

}  // namespace kite
