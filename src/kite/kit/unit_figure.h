#pragma once
#include "engine/sprite.h"
#include "kite/kit/things.h"
#include "look/scenery/units.h"

namespace kite {

// The painted model of a unit, by its kind (1 tank to 4 missiles) and its quality.
look::UnitModel unitModel(std::int32_t kind, int quality);

// A thing in a square without a frame: a unit as its painted figure, anything else as its icon.
engine::Ref<engine::Sprite> thingPicture(const Thing& thing, float side);

}  // namespace kite
