#pragma once
#include <functional>

#include "engine/node.h"
#include "kite/message/ship.h"

namespace kite {

// The player's carriers side by side, the best first, to choose one. Behind them a way to more.
engine::NodeRef shipCards(std::int32_t chosen, std::function<void(const ShipData&)> choose);

}  // namespace kite
