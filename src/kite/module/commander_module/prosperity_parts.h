#pragma once
#include "engine/node.h"
#include "engine/ref.h"
#include "kite/config/commander/city.h"
#include "kite/rule/commander/prosperity.h"

// What the windows of prosperity have in common.
namespace kite {

// Offers to restore lost prosperity. Raids can raise the price while the offer is open. The map is
// counted as the server does; 0 is the world. `whyNot` names what else is in the way (pressUnless).
void showProsperityRecovery(
    const engine::Owner& owner, std::function<Recovery()> lost, std::int32_t mapId = 0,
    std::function<std::string()> whyNot = [] { return ""; });

// The decorations that a level brings; those of an activated level can be placed on the square.
std::vector<engine::NodeRef> decorationsOf(std::int32_t level);

}  // namespace kite
