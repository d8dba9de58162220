#pragma once
#include "engine/node.h"
#include "kite/rule/need.h"

// The parts of the commander's page that are about the player.
namespace kite {

void showRoleChangeInfo(const engine::Owner& owner);  // another name, or the profile
void showMorale(const engine::Owner& owner);
// The player's commander in the uniform that is in use, or in another one; 0 is the standard one.
engine::NodeRef commanderFigure(float width);
engine::NodeRef commanderFigure(float width, std::int32_t fashionId);
engine::NodeRef baseFigure(std::int32_t prosperityLevel, float height);  // as on the world map
// For the next level of command, less what an event takes off.
Needs commandNeeds();
// To the publisher's account center; nothing in editions without one.
engine::NodeRef accountButton();

}  // namespace kite
