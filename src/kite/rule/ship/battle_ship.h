#pragma once
#include <map>
#include <span>

#include "kite/config/commander/skill.h"
#include "kite/config/ship/battle_ship.h"
#include "kite/message/ship/battle_ship.h"

// What warships are worth, alone and together.
namespace kite {

using WarShips = std::vector<WarShipInfo>;
using Properties = std::map<std::int32_t, std::int64_t>;
std::vector<ItemCount> listed(const Properties& sums);

// Growth of the values of its table at that level: 0.15 is 15 % more.
double getUpgradePropRate(const ZhanjianCfg& ship, std::int32_t level);
std::vector<ItemCount> getParsePropArr(const ZhanjianCfg& ship, std::int32_t level);
// The skill that it has at that level; none: it has no skill yet.
const SkillCfg* warshipSkill(const ZhanjianCfg& ship, std::int32_t level);

// The ships of a combination, if all are there. Only those from level 2 on count.
struct Combination {
  bool active = false;
  WarShips members;  // as many as there are
};
enum class Choose : std::uint8_t { First, HighestLevel };
Combination getCombinateIsActivity(const std::vector<std::int32_t>& ids, const WarShips& ships,
                                   Choose choose = Choose::First);
// The bonuses for which all members have the level.
std::vector<JianduiCfg::Bonus> parseCombinateProp(const std::vector<JianduiCfg::Bonus>& bonuses,
                                                  const Combination& combination);

// The properties of all ships together, with their skills and the combinations that work on their
// carrier.
Properties getTotalPropArr(const WarShips& ships, const std::vector<std::int32_t>& combinations);

}  // namespace kite
