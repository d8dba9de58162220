#pragma once
#include <cstdint>

#include "kite/config/commander/commander.h"
#include "kite/config/commander/skill.h"
#include "kite/message/commander/commander.h"
#include "kite/rule/need.h"

// What the commander's skills are worth and ask for.
namespace kite {

namespace GameDef {
constexpr std::int32_t ITEM_SKILL = 24000202, ITEM_TONGSHUAI_BOOK = 24300010;
}

// The player's levels from which things open, or up to which they are pointed out.
constexpr std::int32_t lastSkillHintLevel = 15, guideLevel = 16, auraLevel = 24;

// The units that the chips of a skill serve. General skills need none.
enum class ChipGroup : std::uint8_t { General, Tank, Infantry, Aircraft, Missile, Used };
ChipGroup chipGroup(std::int32_t skillId);

// What a skill brings its kind of units once it has all its chips.
enum class Opens : std::int32_t { Auras = 1, Counter };
std::int32_t skillThatOpens(Opens what, std::int32_t kind);  // 0: there is none

constexpr std::int32_t chipPositions = 4;
bool needsChips(const ChipSkill& skill);  // before it can have a level
bool hasAllChips(const ChipSkill& skill);
bool hasChip(const ChipSkill& skill, std::int32_t position);
void setChip(ChipSkill& skill, std::int32_t position);

// The level that counts: without all its chips a skill has none.
std::int32_t levelOf(const ChipSkill& skill);
// What a use gives at that level; 0: nothing.
std::int32_t buffOf(std::int32_t skillId, std::int32_t level);
// The coverage type of a buff; 0 if the buff is unknown. A player has at most one buff of each
// type.
std::int32_t coverageOf(std::int32_t buffId);
// What the next level asks for; nothing after the last one.
Needs nextLevelOf(const ChipSkill& skill);
std::int64_t booksSpentOn(const ChipSkill& skill);  // a reset gives them back

// Command: more units in each place of a formation. A level asks for the player's level, then for
// books; nothing after the last one.
std::int32_t commandTroops(std::int64_t level);
Needs nextCommandLevel(std::int64_t level, std::int64_t discount = 0);

// {property, value} of what a skill adds to units for good.
std::vector<ItemCount> bonusesOf(const ChipSkill& skill);

// How much bonuses, as lists of {property, value}, add to the player's power.
std::int64_t powerOf(const std::vector<ItemCount>& bonuses);

}  // namespace kite
