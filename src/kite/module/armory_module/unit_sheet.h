#pragma once
#include "engine/node.h"
#include "kite/config/armory/armory.h"

namespace kite {

// A unit or a kind of ammunition, large and in the colors of its quality.
engine::NodeRef productPicture(std::int32_t id, float side);

// The first five properties of a unit without any bonus, as bars that grow.
enum class Growth : std::uint8_t { Animated, None };
engine::NodeRef propertyBars(const WuQiCfg& unit, Growth growth = Growth::Animated);

void explainProperty(const std::string& key);  // in a pop-up

// Tints the icon of one of those bars, counted from 1, or of all. Without a color it removes the
// tint.
void setIconFilter(engine::Node& bars, std::optional<engine::Color> rgb, int index = 0);

// One property with its icon, name and value, which may carry color codes.
engine::NodeRef armoryPropertyCell(const std::string& key, const std::string& value,
                                   std::function<void(const std::string& key)> info = {},
                                   float size = 40);

}  // namespace kite
