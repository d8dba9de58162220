#pragma once
#include <cstdint>
#include <vector>

#include "kite/message/campaign/fight.h"
#include "kite/rule/property_sum.h"

// How a fight is decided: by power, by the restraint between the kinds of units, by initiative, and
// by chance.
namespace kite {

// Places 1 to 3 are the front row; 4 to 6 stand behind them in the same order.
constexpr std::int32_t troopPlaces = 6, rowPlaces = 3;

enum TroopKind : std::int32_t { TankKind = 1, InfantryKind, AircraftKind, MissileKind };  // leixing

// Each kind deals more damage to the next one, and the last to the first.
inline constexpr TroopKind restraintCycle[] = {TankKind, InfantryKind, MissileKind, AircraftKind};
constexpr std::int64_t restraintBonus = 5000;  // in 1/10000
constexpr std::int64_t counterBonus = 7500;    // in its place, with the commander's counter skill
bool restrains(std::int32_t kind, std::int32_t other);

// The places, of those still `held`, over which a salvo from `from` is spread. Tanks reach the
// foremost row, infantry the nearest place of it, aircraft that and the place behind, missiles all.
std::vector<std::int32_t> reachOf(std::int32_t kind, std::int32_t from,
                                  std::vector<std::int32_t> held);

// The units of one place. One of them bears as much damage as its strength, and deals a part of it.
struct Squad {
  WeaponUnit units;
  std::int32_t kind = TankKind;
  double strength = 1;
  std::int64_t restraint = restraintBonus;
  std::int64_t initiative = 0;  // of the whole troop
};
using Army = std::vector<Squad>;

Squad squadOf(const WeaponUnit& units, const WuQiCfg& unit, const PropertySum& bonuses);
// The army without any bonus. Empty places and unknown units are left out.
Army armyOf(const std::vector<WeaponUnit>& lineUp);
std::int64_t powerOf(const Army& army);
// The kind that more than half of the army's power comes from; 0: there is none.
std::int32_t mainKindOf(const Army& army);
// Adds these properties to each squad, for a place that favors one side.
void strengthen(Army& army, const std::vector<ItemCount>& properties);

// What a piece of ammunition adds to the attack of a unit, in 1/10000; 0: it does not serve it.
std::int64_t ammoBonus(const DanYaoCfg& ammo, std::int32_t unitId);

struct FightOutcome {
  std::int32_t stars = 0;  // 0: the attacker has lost; 3: a victory with small losses
  std::vector<FightSalvo> salvos;
  Army attacker, defender;  // what is left of each squad
};

// Round by round every squad fires once, in an order drawn by lot, until one side is gone. Each
// point of initiative that a side is ahead makes it one percent more likely to fire first as a
// whole.
FightOutcome decideFight(Army attacker, Army defender, std::uint32_t seed);

}  // namespace kite
