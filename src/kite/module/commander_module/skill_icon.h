#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/node.h"
#include "kite/message/commander/commander.h"

namespace kite {

// A skill of the commander with its level; grey while it has none.
engine::NodeRef skillIcon(const ChipSkill& skill, float side);
engine::NodeRef skillIcon(std::int32_t skillId, float side);  // as the player has it
// What the skill gives at a level, or what it is about while there is none.
std::string skillText(std::int32_t skillId, std::int32_t level);
// Leads to what the skill needs next: chips, or a level.
void openSkill(std::int32_t skillId);
// Counts down what is left of a buff, unless it is paused.
engine::NodeRef buffTime(const PlayerBuff& buff);
// Name and time of the buffs of these coverage types, as far as the player has them.
std::vector<engine::NodeRef> buffPills(const std::vector<std::int32_t>& types);

}  // namespace kite
