#pragma once
#include "engine/node.h"
#include "kite/config/armory/armory.h"

namespace kite {

// A unit or a kind of ammunition, large and in the colours of its quality.
engine::NodeRef productPicture(std::int32_t id, float side);

// The first five properties of a unit without any bonus, as bars that grow.
enum class Growth : std::uint8_t { Animated, None };
engine::NodeRef propertyBars(const WuQiCfg& unit, Growth growth = Growth::Animated);

}  // namespace kite
