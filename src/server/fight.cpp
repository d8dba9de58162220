/*
 * Puts a player's troop together from a request, lets it fight and books what the fight costs.
 * ownedTroop checks the request against what the player has, ownArmy turns the troop into squads
 * with their bonuses, and decideFight settles the outcome, after which ammunition and armory are
 * charged. Saved line-ups go through the same ownership check without a fight. Power estimates
 * skip the checks and leave out whatever the player lacks.
 */
#include "server/fight.h"

#include <cmath>
#include <set>

#include "kite/core/random.h"
#include "kite/message/armory.h"
#include "kite/rule/fight.h"
#include "kite/rule/item.h"
#include "kite/rule/officer.h"
#include "kite/rule/rates.h"
#include "kite/rule/role.h"
#include "kite/rule/ship.h"
#include "server/answer.h"
#include "server/armory.h"
#include "server/commander.h"
#include "server/equipment.h"
#include "server/officers.h"
#include "server/ship.h"

namespace server {
namespace {

constexpr std::int32_t attackProperty = 136, hpProperty = 135;

// What a request names, as far as the player has it.
struct Troop {
  std::vector<WeaponUnit> units;
  std::vector<OfficerView> officers;
  std::optional<Carrier> carrier;
  // Null when the request names no ammunition. It points into the configuration, so it outlives
  // the player's piece, which wearAmmo may erase.
  const DanYaoCfg* ammo = nullptr;
};

// Goes through the serving officers rather than the names, so each appears at most once, and
// unknown or logistics officers drop out silently. If id 7 is named twice, one view comes back for
// two names, and ownedTroop refuses on the differing sizes.
std::vector<OfficerView> combatOfficers(Player& p, const std::vector<GeneralUnit>& named) {
  std::vector<OfficerView> officers;
  for (const auto& [id, info] : p.get<Officers>().serving) {
    if (std::ranges::count(named, id, &GeneralUnit::id) == 0) continue;
    if (const auto officer = officerView(info); officer && !officer->isLogistics())
      officers.push_back(*officer);
  }
  return officers;
}

void addSkills(PropertySum& sum, const OfficerView& officer) {
  for (const auto& skill : skillsOf(officer))
    for (const auto& [property, value] : skill.cfg->xiaoguo) sum.add(property, value, skill.lv);
}

// What strengthens the player's units in whichever troop they are.
void addCommander(PropertySum& sum, Player& p) {
  p.get<Commander>().addTo(sum);
  if (const auto* row = config<FanRongDuLvLCfg>().find(std::int32_t(p.role.fanRongLv)))
    sum.add(row->shuxing);
  sum.add(p.get<Equipment>().bonuses());
  const auto rank = rankBonus(p.role);
  // The rank's bonuses are fractions, while the sum takes whole numbers. Rounding matters: as a
  // double, 0.29 * 100 lies just below 29, and a plain cast would make it 28.
  sum.add(attackProperty, std::llround(rank.gongji * 100));
  sum.add(hpProperty, std::llround(rank.hp * 100));
  // Logistics officers work for every troop without being named, whereas combatOfficers leaves
  // them out. No officer's skills are therefore added twice.
  for (const auto& [id, info] : p.get<Officers>().serving)
    if (const auto officer = officerView(info); officer && officer->isLogistics())
      addSkills(sum, *officer);
}

Army ownArmy(Player& p, const Troop& troop) {
  Army army = armyOf(troop.units);
  // The auras depend on the troop as a whole, so they are worked out once for all squads.
  const auto auras = p.get<Commander>().aurasOf(troop.units);
  for (auto& squad : army) {
    const auto& unit = *config<WuQiCfg>().find(squad.units.id);
    // Each squad needs a sum of its own, because it starts from the unit's own values and the
    // ammunition bonus differs by unit.
    PropertySum sum(unit);
    addCommander(sum, p);
    sum.add(auras);
    for (const auto& officer : troop.officers) {
      for (const auto& property : propertiesOf(officer)) sum.add(property.propId, property.bonus);
      addSkills(sum, officer);
    }
    if (troop.carrier) addBonuses(sum, *troop.carrier);
    if (troop.ammo) sum.add(attackProperty, ammoBonus(*troop.ammo, unit.id));
    squad = squadOf(squad.units, unit, sum);
  }
  return army;
}

template <class Placed>
void checkPlaces(const std::vector<Placed>& list) {
  // Units and officers are checked in separate calls, so a unit and an officer may have the same
  // place number. As places must differ and lie within 1 to troopPlaces, this limits the length of
  // the list too.
  std::set<std::int32_t> taken;
  for (const auto& placed : list)
    if (placed.location < 1 || placed.location > troopPlaces ||
        !taken.insert(placed.location).second)
      refuse(Code::Impossible);
}

Troop ownedTroop(Player& p, const FightReq& request) {
  checkPlaces(request.fightUnit);
  checkPlaces(request.generalUnitList);
  Troop troop{.officers = combatOfficers(p, request.generalUnitList),
              .carrier = p.get<Fleet>().carrier(request.shipIndex)};
  // One who is named twice, or is not among them, is missing here.
  if (troop.officers.size() != request.generalUnitList.size()) refuse(Code::Impossible);
  if (request.shipIndex != 0 && !troop.carrier) refuse(Code::Impossible);

  // The capacity holds for each squad, not for their total. With a daiBing of 100 and one officer
  // who adds 50, every squad may have up to 150 units.
  std::int64_t capacity = p.role.daiBing;
  for (const auto& officer : troop.officers) capacity += capacityOf(officer);
  // A copy, used as a tally: nothing is taken from the armory here. Two squads of 60 of the same
  // unit against a stock of 100 leave 40, then -20, and the second is refused. A unit that is not
  // in stock counts as 0.
  auto stock = p.get<Armory>().stock;
  for (const auto& [place, id, amount] : request.fightUnit) {
    if (amount < 1 || !config<WuQiCfg>().find(id)) refuse(Code::Impossible);
    if (amount > capacity) refuse(Code::OverCapacity);
    if ((stock[id] -= amount) < 0) refuse(Code::TooFewUnits);
    troop.units.push_back({place, id, amount});
  }

  // An ammoId of 0 means no ammunition, and the index is then ignored. Otherwise the piece at that
  // index must still be of the kind that the client named.
  if (const auto [ammoId, index] = request.ammoInfo; ammoId != 0) {
    const auto& pieces = p.get<Ammunition>().pieces;
    const auto piece = pieces.find(std::int32_t(index));
    if (piece == pieces.end() || piece->second.id != ammoId) refuse(Code::Impossible);
    troop.ammo = config<DanYaoCfg>().find(piece->second.id);
  }
  return troop;
}

// Stricter than ownedTroop, because this troop really fights: it needs at least one squad, and
// officers whose status is 0. A line-up that is merely saved may lack both.
Troop checkedTroop(Player& p, const FightReq& request) {
  if (request.fightUnit.empty()) refuse(Code::NoTroop);
  Troop troop = ownedTroop(p, request);
  for (const auto& officer : troop.officers)
    if (officer.info.status != 0) refuse(Code::Impossible);
  return troop;
}

// A piece that served nobody stays as it is.
void wearAmmo(Player& p, const Troop& troop, std::int32_t index) {
  // This dereferences troop.ammo, so the null check below has to come before its first call.
  const auto served = [&](auto& units) { return ammoBonus(*troop.ammo, units.id) > 0; };
  if (!troop.ammo || std::ranges::none_of(troop.units, served)) return;
  auto& pieces = p.get<Ammunition>().pieces;
  auto& piece = pieces.at(index);
  // One fight costs one use, however many squads the piece served. The push must come before the
  // erase, which ends the life of piece; the client thus also hears of the last use.
  --piece.value1;
  p.push(AmmoInfoNotify{{piece}});
  if (piece.value1 <= 0) pieces.erase(index);
}

std::vector<FightLoss> bookLosses(Player& p, const Army& before, const Army& after,
                                  std::int64_t repairRate) {
  // Squads of the same unit are added up, so that rounding happens once per unit id. Both armies
  // must list their squads in the same order, as they are compared by index.
  std::map<std::int32_t, std::int64_t> fallen;
  for (std::size_t i = 0; i < before.size(); ++i)
    fallen[before[i].units.id] += before[i].units.amount - after[i].units.amount;

  auto& armory = p.get<Armory>();
  std::vector<FightLoss> losses;
  WeaponInjuredNotify push;
  for (const auto& [id, amount] : fallen) {
    if (amount == 0) continue;
    // All the fallen leave the stock, and the injured are kept apart until repaired. If 10 fell
    // and the rate yields 4, the loss reads 6 gone and 4 injured. The clamp keeps an excessive
    // rate from returning more than fell.
    const auto injured = std::clamp<std::int64_t>(part(amount, repairRate, Round::Up), 0, amount);
    armory.stock[id] -= amount;
    // The push carries the new total of injured units, not just those of this fight.
    if (injured > 0) push.injuredList.push_back({id, armory.injured[id] += injured});
    losses.push_back({id, amount - injured, injured});
  }
  if (!push.injuredList.empty()) p.push(push);
  return losses;
}

const Feature fights([] {
  // Asked while a troop is put together, so it refuses nothing.
  answer<TroopPowerReq>([](Player& p, auto& m) {
    if (m.unitList.size() > troopPlaces) m.unitList.resize(troopPlaces);
    // For another role, the power is that of the bare units, since the bonuses at hand are this
    // player's.
    if (m.roleId != p.id) return TroopPowerRsp{m.roleId, powerOf(armyOf(m.unitList))};
    return TroopPowerRsp{m.roleId, troopPower(p, {.unitList = m.unitList,
                                                  .shipIndex = m.shipIndex,
                                                  .generalUnitList = m.generalUnitList})};
  });
});

}  // namespace

// Recasts the line-up as a fight request to reuse ownedTroop. The troop is thrown away; what
// counts is that a bad line-up is refused.
void checkLineUp(Player& p, const WeaponFormation& lineUp) {
  FightReq request{.shipIndex = lineUp.shipIndex,
                   .generalUnitList = lineUp.generalUnitList,
                   .ammoInfo = lineUp.ammoInfo};
  for (const auto& [place, id, amount] : lineUp.unitList)
    request.fightUnit.push_back({place, id, amount});
  ownedTroop(p, request);
}

// Ammunition is left out, so a fight with it can start from a higher power than this.
std::int64_t troopPower(Player& p, const WeaponFormation& lineUp) {
  return powerOf(ownArmy(p, {lineUp.unitList, combatOfficers(p, lineUp.generalUnitList),
                             p.get<Fleet>().carrier(lineUp.shipIndex)}));
}

FightResV2 fight(Player& p, const FightReq& request, const Enemy& enemy, std::int64_t repairRate) {
  const Troop troop = checkedTroop(p, request);
  // The own army stays unchanged as the state before the fight: the losses are measured against
  // it, and the record shows its power.
  const Army own = ownArmy(p, troop), other = armyOf(enemy.lineUp);
  auto outcome = decideFight(own, other, std::uint32_t(random(0, UINT32_MAX)));
  wearAmmo(p, troop, std::int32_t(request.ammoInfo.value));
  return {.result = outcome.stars > 0,
          .fightReward = {.star = outcome.stars},
          .lossList = bookLosses(p, own, outcome.attacker, repairRate),
          .record = {.attacker = {p.role.jueSeMing, p.role.touXiang, powerOf(own), troop.units,
                                  request.generalUnitList},
                     .defender = {enemy.name, 0, powerOf(other), enemy.lineUp},
                     .salvoList = std::move(outcome.salvos)}};
}

FightSweepRsp swept(Player& p, const FightSweepReq& request, FightResV2 result) {
  FightSweepRsp answer{result.result, std::move(result.fightReward), result.foggyStar,
                       std::move(result.lossList)};
  // The fight has already booked its losses, so its injured are among those to be repaired here.
  if (request.goldRepair != 1 || p.get<Armory>().injured.empty()) return answer;
  const auto price = repairPrice(p, GameDef::ITEM_GOLD);
  const bool affordable = price <= p.role.jinBi;
  // Without enough gold nothing is repaired, and the push tells the client so.
  if (affordable) {
    repair(p, GameDef::ITEM_GOLD);
    answer.repairGold = price;
  }
  p.push(SweepFixInjuredRsp{affordable});
  return answer;
}

}  // namespace server
