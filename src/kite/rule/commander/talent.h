#pragma once
#include <cstdint>
#include <map>

#include "kite/config/commander/commander.h"
#include "kite/message/role/role.h"

// The commander's talents, and the points that raise them.
namespace kite {

enum Talent : std::int32_t {
  TroopTalent = 1,
  MissileTalent,
  TankTalent,
  AircraftTalent,
  InfantryTalent,
  LogisticsTalent,
  FirstOfTree = 1000,  // those that breakthroughs open
};
enum class TalentTree : std::uint8_t { Units, Breakthrough };
using TalentLevels = std::map<std::int32_t, std::int32_t>;

enum Points : std::uint8_t { TroopPoints, UnitPoints, TreePoints };
Points pointsFor(std::int32_t talent);
// Each of the player's levels brings a point for troops and one for units, each breakthrough one
// for the tree.
std::int32_t pointsLeft(Points points, const TalentLevels& levels, const Role& role);
// Resets all talents of a tree, except the one for troops.
void resetTalents(TalentLevels& levels, TalentTree tree);

// The gold for a reset. The first one of the talents for units is free.
std::int64_t resetPrice(TalentTree tree, bool wasResetBefore);

// The {talent, level} pairs that have to come first and are not reached yet.
std::vector<ItemCount> unmetTalents(std::int32_t talent, const TalentLevels& levels);
// Whether a point of its kind raises the talent now.
bool canRaiseTalent(std::int32_t talent, const TalentLevels& levels, const Role& role);
std::int32_t highestTalentLevel(std::int32_t talent);

// What a talent gives at a level: {property, value}, in all.
std::vector<ItemCount> talentBonus(std::int32_t talent, std::int32_t level);
// Whether that bonus counts for the unit. Logistics count for none; a talent of the tree may name
// the units that it is limited to.
bool talentServes(std::int32_t talent, std::int32_t unit);
// More units in each place of a formation.
std::int32_t talentTroops(std::int32_t level);
// What logistics add to the load of a troop: 0.1 is 10 % more.
double talentLoadRate(const TalentLevels& levels);

}  // namespace kite
