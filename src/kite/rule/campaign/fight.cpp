/*
 * Turns line-ups into squads with a strength per unit and fights two armies out in rounds.
 * decideFight() owns both armies; Battle changes them through references, so the losses are
 * already in them when fight() returns, and the stars follow from the attacker's power before and
 * after. All chance comes from the seed, and the order of the draws is part of the result: one
 * draw more or less changes everything after it.
 */
#include "kite/rule/campaign/fight.h"

#include <algorithm>
#include <cmath>
#include <random>

#include "kite/config/table.h"

namespace kite {
namespace {

constexpr double salvoShare = 0.15;  // of a squad's power
constexpr double scatter = 0.15;     // of a salvo, up and down
constexpr double criticalChance = 0.1, criticalDamage = 1.5;
constexpr double threeStarLoss = 0.25, twoStarLoss = 0.5;  // of the attacker's power, at most
constexpr std::int32_t lastRound = 60;                     // whoever has not won by then has lost

// A squad in the fight. Damage that destroys no whole unit stays with it.
struct Fighter {
  // This refers into the army that decideFight() holds, which must not move or change its size
  // while the battle runs.
  Squad& squad;
  std::int32_t side;
  double health = double(squad.units.amount) * squad.strength;

  bool stands() const { return squad.units.amount > 0; }
  // Returns what it had to take.
  double suffer(double damage, FightHit& hit) {
    // The cap lets fire() see from the returned value how much of the damage found no target.
    damage = std::min(damage, health);
    health -= damage;
    // A damaged unit still counts as whole. Ten units of strength 50 have 500 health; after 120
    // damage 380 is left, which is 7.6 units, so 8 remain and 2 are lost. The small deduction
    // keeps a rounding error from saving a unit that has no health left.
    const auto left = std::int64_t(std::ceil(health / squad.strength - 1e-6));
    hit.damage += std::llround(damage);
    hit.lost += squad.units.amount - left;
    squad.units.amount = left;
    return damage;
  }
};

class Battle {
 public:
  Battle(Army& attacker, Army& defender, std::uint32_t seed) : _lots(seed) {
    for (auto& squad : attacker) _fighters.push_back({squad, 0});
    for (auto& squad : defender) _fighters.push_back({squad, 1});
    // Initiative belongs to the whole troop, so the first squad speaks for all. An empty army has
    // no first squad, and the lead stays 0.
    if (!attacker.empty() && !defender.empty())
      _lead = double(attacker.front().initiative) - double(defender.front().initiative);
  }

  std::vector<FightSalvo> fight() {
    std::vector<FightSalvo> salvos;
    for (std::int32_t round = 1; round <= lastRound; ++round) {
      for (const Fighter* fighter : drawOrder()) {
        // This is asked before each shot, so the fight ends with the salvo that destroys the last
        // squad. An army that is empty from the start gives no salvos.
        if (held(0).empty() || held(1).empty()) return salvos;
        // The order was drawn at the start of the round, so it can still name squads that have
        // fallen since.
        if (fighter->stands()) salvos.push_back(fire(*fighter, round));
      }
    }
    return salvos;
  }

 private:
  // The distributions of the standard library differ from one make of it to the next.
  double draw() { return double(_lots()) / (double(std::mt19937::max()) + 1); }

  // Each squad goes into a random gap among those already placed, which makes all orders equally
  // likely. With a lead of 30, that side then moves to the front as a whole in 30 of 100 rounds,
  // and from 100 on in every round. The partition is stable, so the drawn order within each side
  // remains.
  std::vector<const Fighter*> drawOrder() {
    std::vector<const Fighter*> order;
    for (const auto& fighter : _fighters)
      order.insert(order.begin() + std::ptrdiff_t(draw() * double(order.size() + 1)), &fighter);
    if (_lead != 0 && draw() * 100 < std::abs(_lead)) {
      const std::int32_t first = _lead > 0 ? 0 : 1;
      std::ranges::stable_partition(order, [=](auto* fighter) { return fighter->side == first; });
    }
    return order;
  }

  std::vector<std::int32_t> held(std::int32_t side) const {
    std::vector<std::int32_t> places;
    for (const auto& fighter : _fighters)
      if (fighter.side == side && fighter.stands()) places.push_back(fighter.squad.units.index);
    return places;
  }

  // The place must come from held() for the same side, because the result of the search is used
  // without a test.
  Fighter& at(std::int32_t side, std::int32_t place) {
    return *std::ranges::find_if(_fighters, [&](auto& fighter) {
      return fighter.side == side && fighter.squad.units.index == place && fighter.stands();
    });
  }

  FightSalvo fire(const Fighter& from, std::int32_t round) {
    // The names are bound by position and must follow the order of the members of Squad.
    const auto& [units, kind, strength, restraint, initiative] = from.squad;
    const std::int32_t other = 1 - from.side;
    FightSalvo salvo{round, from.side, units.index, draw() < criticalChance};
    // Ten units of strength 100 give 150, scattered between 127.5 and 172.5.
    double force = double(units.amount) * strength * salvoShare * (1 + scatter * (2 * draw() - 1));
    if (salvo.critical) force *= criticalDamage;

    // What destroyed squads leave over goes on to the next, so that decoys gain nothing.
    std::map<std::int32_t, FightHit> hits;
    // Each pass spreads the remaining force over the places now in reach, so tanks get to the back
    // row once the front has fallen. A pass either spends the force or destroys a squad, which
    // ends the loop; the threshold ignores what rounding leaves over.
    while (force > 0.01 && !held(other).empty()) {
      const auto places = reachOf(kind, units.index, held(other));
      const double share = force / double(places.size());
      for (const auto place : places) {
        Fighter& target = at(other, place);
        const double gain = restrains(kind, target.squad.kind) ? 1 + double(restraint) / 1e4 : 1;
        hits[place].location = place;
        // The damage taken is converted back into force. With a share of 100 and a gain of 1.5, a
        // squad with 90 health takes 90 of the 150 offered; that costs 60, and 40 go on to the
        // next pass.
        force -= target.suffer(share * gain, hits[place]) / gain;
      }
    }
    for (const auto& [place, hit] : hits) salvo.hitList.push_back(hit);
    return salvo;
  }

  std::vector<Fighter> _fighters;
  double _lead = 0;  // in initiative, of the attacker
  std::mt19937 _lots;
};

}  // namespace

bool restrains(std::int32_t kind, std::int32_t other) {
  constexpr auto kinds = std::size(restraintCycle);
  for (std::size_t i = 0; i < kinds; ++i)
    if (restraintCycle[i] == kind) return restraintCycle[(i + 1) % kinds] == other;
  return false;
}

// From place 2 with 1, 3 and 4 held, tanks reach 1 and 3, infantry 1, and aircraft 1 and 4. The
// row counts before the distance to the side, and of two equally near places the one listed first
// is taken.
std::vector<std::int32_t> reachOf(std::int32_t kind, std::int32_t from,
                                  std::vector<std::int32_t> held) {
  if (held.empty() || kind == MissileKind) return held;
  const auto row = [](std::int32_t place) { return (place - 1) / rowPlaces; };
  const auto file = [](std::int32_t place) { return (place - 1) % rowPlaces; };
  const auto nearest = std::ranges::min(held, {}, [&](std::int32_t place) {
    return std::pair(row(place), std::abs(file(place) - file(from)));
  });
  std::erase_if(held, [&](std::int32_t place) {
    if (kind == TankKind) return row(place) != row(nearest);
    return kind == AircraftKind ? file(place) != file(nearest) : place != nearest;
  });
  return held;
}

Squad squadOf(const WeaponUnit& units, const WuQiCfg& unit, const PropertySum& bonuses) {
  // Each property helps either in dealing damage or in bearing it, so it counts half.
  double rate = 1;
  // A bonus of 2000 is 20 percent and adds 0.1 to the rate.
  for (const char* name : {"gongji", "hp", "mingzhong", "shanbi", "baoji", "kangbao"})
    rate += double(bonuses.of(name)) / 1e4 / 2;
  // These are flat amounts in hundredths, measured against the unit's own value: 1000 on a unit
  // with 50 is 10 of 50, and half of that adds 0.1. A unit without such a value would divide by
  // zero.
  for (const auto& [name, own] : {std::pair{"gongjiNum", unit.gongji}, {"hpNum", unit.hp}})
    if (own > 0) rate += double(bonuses.of(name)) / 100 / double(own) / 2;
  // A point of these is worth as much as a percent of attack or hit points.
  for (const char* name : {"chuanci", "fanghu", "baolie", "jianren", "atomAtk", "atomDef"})
    rate += double(bonuses.of(name)) / 1e4 / 2;
  rate += double(bonuses.of("atomAtk")) / 1e4 / 2 * double(unit.atomRate) / 1e4;
  // The lower bound of 1 keeps later divisions by the strength defined.
  return {units, unit.leixing, std::max(double(unit.zhanli) * rate, 1.0)};
}

Army armyOf(const std::vector<WeaponUnit>& lineUp) {
  Army army;
  for (const auto& units : lineUp) {
    const auto* unit = config<WuQiCfg>().find(units.id);
    if (unit && units.amount > 0) army.push_back(squadOf(units, *unit, PropertySum(*unit)));
  }
  return army;
}

std::int64_t powerOf(const Army& army) {
  constexpr double most = 1e18;
  double power = 0;
  for (const auto& squad : army) power += double(squad.units.amount) * squad.strength;
  // The cap keeps the sum within the range of 64 bits before it is rounded.
  return std::llround(std::min(power, most));
}

std::int32_t mainKindOf(const Army& army) {
  std::map<std::int32_t, double> powers;
  double all = 0;
  for (const auto& squad : army) {
    const auto power = double(squad.units.amount) * squad.strength;
    powers[squad.kind] += power;
    all += power;
  }
  // No more than one kind can pass half. Two kinds with exactly half each give 0.
  for (const auto& [kind, power] : powers)
    if (power * 2 > all) return kind;
  return 0;
}

void strengthen(Army& army, const std::vector<ItemCount>& properties) {
  for (auto& squad : army) {
    const auto* unit = config<WuQiCfg>().find(squad.units.id);
    if (!unit) continue;
    PropertySum sum(*unit);
    const auto plain = squadOf(squad.units, *unit, sum).strength;
    sum.add(properties);
    // Only the ratio is applied, so bonuses already in the strength survive: if the plain value
    // rises from 100 to 120, a squad at 150 becomes 180.
    squad.strength *= squadOf(squad.units, *unit, sum).strength / plain;
  }
}

std::int64_t ammoBonus(const DanYaoCfg& ammo, std::int32_t unitId) {
  constexpr std::int64_t perQuality = 2500;
  return std::ranges::count(ammo.shiyongwuqi, unitId) > 0 ? ammo.pinzhi * perQuality : 0;
}

FightOutcome decideFight(Army attacker, Army defender, std::uint32_t seed) {
  const auto before = double(powerOf(attacker));
  auto salvos = Battle(attacker, defender, seed).fight();
  const auto after = double(powerOf(attacker));
  std::int32_t stars = 0;
  // If both sides still stand after the last round, the attacker gets no stars. Against an empty
  // defender it wins without a salvo and with three.
  if (after > 0 && powerOf(defender) == 0) {
    const double loss = 1 - after / before;
    // The limits are inclusive: of 1000 power, 750 left gives three stars and 500 gives two.
    stars = loss <= threeStarLoss ? 3 : loss <= twoStarLoss ? 2 : 1;
  }
  return {stars, std::move(salvos), std::move(attacker), std::move(defender)};
}

}  // namespace kite
