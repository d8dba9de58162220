/*
 * Picks the picture for a unit or another thing, preferring a painted figure to an icon.
 */
#include "kite/kit/unit_figure.h"

#include "look/icons.h"

namespace kite {

look::UnitModel unitModel(std::int32_t kind, int quality) {
  using enum look::UnitKind;
  constexpr look::UnitKind kinds[] = {Tank, Infantry, Helicopter, Rockets};
  // An unknown kind becomes a tank: 5 falls back to index 0.
  return {kinds[kind >= 1 && kind <= 4 ? kind - 1 : 0], std::clamp(quality, 1, look::bestGrade)};
}

engine::Ref<engine::Sprite> thingPicture(const Thing& thing, float side) {
  if (thing.figure) return engine::make<engine::Sprite>(thing.figure(side));
  const auto colors = look::qualityColors(thing.quality);
  // A colour of its own goes before the colours of the quality.
  const auto shades = thing.color ? look::shades(*thing.color)
                                  : std::vector{look::palette::white, colors.light, colors.mid};
  const float outline = side > 110 ? 3 : 1.8f;
  return engine::make<engine::Sprite>(look::icon(thing.icon, side, {shades, outline, 2 * outline}));
}

}  // namespace kite
