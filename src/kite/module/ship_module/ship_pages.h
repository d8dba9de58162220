#pragma once
#include "engine/node.h"
#include "kite/rule/ship.h"

// The tabs of a carrier. They are made anew whenever something changes.
namespace kite {

engine::NodeRef shipUpgradePage(const Carrier& ship);
engine::NodeRef shipQualityPage(const Carrier& ship);
engine::NodeRef shipRefitPage(const Carrier& ship);

}  // namespace kite
