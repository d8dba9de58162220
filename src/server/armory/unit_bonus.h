#pragma once
#include <functional>

#include "kite/message/troop/formation.h"
#include "kite/rule/armory/unit_bonus.h"
#include "server/state.h"

namespace server {

// What a feature adds to a unit that stands in a troop of the player. The client shows the same
// through UnitProperties. The troop may name things that the player does not have.
using BonusSource = std::function<void(const State& role, const kite::WeaponFormation& troop,
                                       kite::PropertySum& sum)>;
void addsToUnits(BonusSource source);
const std::vector<BonusSource>& bonusSources();
// The sum of what all features add.
kite::PropertySum bonusesFor(const kite::WuQiCfg& unit, const State& role,
                             const kite::WeaponFormation& troop = {});
// The power of a single unit, with the bonuses that it has in any troop.
std::int64_t unitPower(const kite::WuQiCfg& unit, const State& role);

}  // namespace server
