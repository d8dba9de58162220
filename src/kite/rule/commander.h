#pragma once
#include <cstdint>

#include "kite/config/commander.h"
#include "kite/config/skill.h"
#include "kite/message/commander.h"
#include "kite/rule/need.h"

// What the commander's skills are worth and ask for.
namespace kite {

// Which units the chips of a skill serve. General skills need none.
enum class ChipGroup : std::uint8_t { General, Tank, Infantry, Aircraft, Missile, Used };
ChipGroup chipGroup(std::int32_t skillId);

bool hasAllChips(const ChipSkill& skill);
bool hasChip(const ChipSkill& skill, std::int32_t position);
void setChip(ChipSkill& skill, std::int32_t position);

// The level that counts: without all its chips a skill has none.
std::int32_t levelOf(const ChipSkill& skill);
// What a use gives at that level; 0: nothing.
std::int32_t buffOf(std::int32_t skillId, std::int32_t level);
// Of each coverage type the player has one buff at most. 0: nobody knows the buff.
std::int32_t coverageOf(std::int32_t buffId);
// What the next level asks for; nothing after the last one.
Needs nextLevelOf(const ChipSkill& skill);

// {property, value} of what a skill adds to units for good.
std::vector<ItemCount> bonusesOf(const ChipSkill& skill);

// How much lasting bonuses, as lists of {property, value}, add to the player's power.
std::int64_t powerOf(const std::vector<ItemCount>& bonuses);

}  // namespace kite
