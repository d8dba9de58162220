/*
 * Builds a troop of six slots and decides a whole fight on the spot, so that tests have a result
 * with stars, both sides and salvos without asking a server.
 */
#pragma once
#include "kite/rule/campaign/fight.h"

namespace kite {

// The first unit of each kind.
constexpr std::int32_t tank = 11010001, rifles = 11020001, aircraft = 11030001, missiles = 11040001;

inline std::vector<WeaponUnit> mixedTroop(std::int64_t each) {
  return {{1, tank, each},     {2, rifles, each},   {3, tank, each},
          {4, aircraft, each}, {5, missiles, each}, {6, aircraft, each}};
}

// As a server would tell it.
inline FightResV2 fought(const std::vector<WeaponUnit>& own, const std::vector<WeaponUnit>& enemy) {
  // The powers below are taken from armies built anew, so they count the units before the fight.
  auto outcome = decideFight(armyOf(own), armyOf(enemy), 7);
  return {.result = outcome.stars > 0,
          .fightReward = {.star = outcome.stars},
          .record = {{"Cdr. Hawthorne", 1, powerOf(armyOf(own)), own, {{1, 101}, {2, 103}}},
                     {"fight_enemy", 0, powerOf(armyOf(enemy)), enemy},
                     std::move(outcome.salvos)}};
}

}  // namespace kite
