#pragma once
#include <string_view>

#include "kite/config/role/role.h"
#include "kite/message/role/role.h"

// What follows from a player's record and the tables.
namespace kite {

// The attribute of that name; none when Role has no such field.
std::int64_t* numberOf(Role& role, std::string_view attrName);
const std::int64_t* numberOf(const Role& role, std::string_view attrName);
std::string* textOf(Role& role, std::string_view attrName);
std::string_view attributeName(std::int32_t id);

std::int64_t levelOf(const Role& role);  // breakthroughs count

// The row of a level, or the last one.
const ShengJiCfg& upLevelCfg(std::int64_t level);

// Levels rise with it.
void gainExperience(Role& role, std::int64_t amount);

// The level that the prosperity reaches, within what the player has activated.
std::int32_t prosperityLevel(std::int64_t fanRong, std::int64_t activated);

// The row of a morale. None only while there is no table.
const ShiQiCfg* moraleRow(std::int64_t shiQi);

// What the military rank adds to units, in percent; bad morale takes from it.
struct RankBonus {
  double hp = 0;
  double gongji = 0;
};
RankBonus rankBonus(const Role& role);

}  // namespace kite
