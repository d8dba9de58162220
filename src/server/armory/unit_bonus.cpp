/*
 * Turns the bonuses that features register into the properties and the power of a unit. bonusesFor
 * starts from the unit's own row and lets the sources add to one sum in turn; unitPower rounds the
 * resulting strength to a whole number. These powers feed the list for the client and, beside the
 * strongest troop, the player's total power.
 */
#include "server/armory/unit_bonus.h"

#include "kite/message/armory/armory.h"
#include "kite/rule/campaign/fight.h"
#include "server/answer.h"
#include "server/armory/armory.h"
#include "server/campaign/fight.h"
#include "server/troop/formations.h"

namespace server {
namespace {

// A static inside the function exists from the first call on, so features can register during
// static initialization in whatever order their files come.
std::vector<BonusSource>& sources() {
  static std::vector<BonusSource> all;
  return all;
}

WeaponPowerListRsp powerList(const Player& p) {
  WeaponPowerListRsp list;
  for (const auto& unit : config<WuQiCfg>())
    list.weaponPowerList.push_back({unit.id, unitPower(unit, p.state()), unit.zaizhong});
  return list;
}

// The best troop counts as it fights, and all other units alone. So no troop is stronger than its
// owner.
std::int64_t powerOfUnits(const State& role) {
  const auto& armory = role.get<Armory>();
  auto others = armory.stock;
  for (const auto& [id, amount] : armory.away) others[id] += amount;
  const auto [best, bestPower] = strongestTroop(role, Muster::Well);
  // The best troop is already in bestPower. With 100 in stock, 20 away and 50 in that troop, 70
  // count alone; at zero or below a unit is skipped.
  for (const auto& units : best.unitList) others[units.id] -= units.amount;
  std::int64_t power = bestPower;
  for (const auto& [id, amount] : others)
    if (const auto* unit = config<WuQiCfg>().find(id); unit && amount > 0)
      power += unitPower(*unit, role) * amount;
  return power;
}

}  // namespace

void addsToUnits(BonusSource source) { sources().push_back(std::move(source)); }
const std::vector<BonusSource>& bonusSources() { return sources(); }

PropertySum bonusesFor(const WuQiCfg& unit, const State& role, const WeaponFormation& troop) {
  PropertySum sum(unit);
  for (const auto& source : sources()) source(role, troop, sum);
  return sum;
}

std::int64_t unitPower(const WuQiCfg& unit, const State& role) {
  return std::llround(squadOf({}, unit, bonusesFor(unit, role)).strength);
}

const Feature unitPowers([] {
  addsPower(powerOfUnits);
  answer<WeaponPowerListReq>([](Player& p, auto&) { return powerList(p); });
  // Whatever strengthens units shows in the player's power.
  changed<Role>([](Player& p, const Role& before) {
    if (p.role.zhanDouLi != before.zhanDouLi && !isStandIn(p)) p.push(powerList(p));
  });
});

}  // namespace server
