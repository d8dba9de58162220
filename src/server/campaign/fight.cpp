/*
 * Fights a player's troop against an enemy and books what follows from it. A FightReq goes to the
 * handler registered for its type, which can call fight(): this checks the line-up, builds both
 * armies, lets decideFight() settle the battle from a random seed, and then wears the ammunition,
 * counts deeds and books losses. The checks come first because the later steps rely on them, and
 * the armies are built before anything is worn or lost. Officers, stock, injured units, ammunition
 * and morale are all state of the player.
 */
#include "server/campaign/fight.h"

#include <set>

#include "kite/core/clashes.h"
#include "kite/core/random.h"
#include "kite/message/armory/armory.h"
#include "kite/message/corps/war.h"
#include "kite/rule/armory/stock.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/campaign/chapter.h"
#include "kite/rule/campaign/fight.h"
#include "kite/rule/commander/commander.h"
#include "kite/rule/common.h"
#include "kite/rule/officer/officer.h"
#include "kite/rule/rates.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/armory/armory.h"
#include "server/armory/unit_bonus.h"
#include "server/commander/commander.h"
#include "server/deeds.h"
#include "server/officer/officers.h"
#include "server/rows.h"
#include "server/ship/crystal.h"
#include "server/ship/ship.h"

namespace server {
namespace {

// What the troop's ammunition adds to the attack of a unit.
std::int64_t ammoBonusOf(const State& role, const WeaponFormation& troop, std::int32_t unitId) {
  const auto* ammo = config<DanYaoCfg>().find(troop.ammoInfo.key);
  return ammo && hasAmmo(role, troop) ? ammoBonus(*ammo, unitId) : 0;
}

// A counter works only once the skill that opens it for this kind of unit has all its chips;
// having the skill is not enough.
bool knowsCounter(const Commander& commander, std::int32_t kind) {
  const auto skill = commander.skills.find(skillThatOpens(Opens::Counter, kind));
  return skill != commander.skills.end() && hasAllChips(skill->second);
}

// Places run from 1 to troopPlaces and may be left empty, but none may be used twice. The member
// pointer lets units and officers share the check, as they name their place differently.
template <class Placed>
void checkPlaces(const std::vector<Placed>& list, std::int32_t Placed::* place) {
  std::set<std::int32_t> taken;
  for (const auto& placed : list)
    if (placed.*place < 1 || placed.*place > troopPlaces || !taken.insert(placed.*place).second)
      refuse(Code::Impossible);
}

std::vector<OfficerView> combatOfficers(const State& role, const std::vector<GeneralUnit>& named) {
  std::vector<OfficerView> officers;
  for (const auto& [id, info] : role.get<Officers>().serving) {
    if (std::ranges::count(named, id, &GeneralUnit::id) == 0) continue;
    // Logistics officers are left out as well, so naming one makes the sizes below differ and is
    // refused.
    if (const auto officer = officerView(info); officer && !officer->isLogistics())
      officers.push_back(*officer);
  }
  // An officer who is named twice, or does not serve the player, is missing here.
  if (officers.size() != named.size()) refuse(Code::Impossible);
  return officers;
}

// The carrier's fleet fires along with the troop. Its force helps only in dealing damage, so it
// counts half, and it never replaces the troop.
void addFleet(Army& army, const Carrier& carrier) {
  constexpr double most = 0.1;
  // A fleet with a force of 1000 beside a troop with a power of 10000 gives 5 percent; from 2000
  // on it stays at the limit of 10. The gain is worked out before the loop changes the strength it
  // is measured by, so the squads share one factor.
  const auto gain = std::min(most, fleetForce(carrier) / double(powerOf(army)) / 2);
  for (auto& squad : army) squad.strength *= 1 + gain;
}

constexpr std::int64_t fullMorale = 10000;

// Victories and defeats change it, and each day it is full again.
void changeMorale(Player& p, std::int64_t points) {
  if (!isStandIn(p)) p.role.shiQi = std::clamp<std::int64_t>(p.role.shiQi + points, 0, fullMorale);
}

// Built at the first call, so a handler that another file registers during start-up finds the map
// ready, in whatever order the files are initialised.
auto& fightKinds() {
  static std::map<std::int32_t, void (*)(Player&, const FightReq&)> kinds;
  return kinds;
}

const Feature fights([] {
  due("day", [](Player& p, auto) { changeMorale(p, fullMorale); });
  answer<FightReq>([](Player& p, auto& m) { required(fightKinds(), m.type)(p, m); });
  // Asked while a troop is put together, so it refuses nothing.
  answer<TroopPowerReq>([](Player& p, auto& m) {
    if (m.unitList.size() > troopPlaces) m.unitList.resize(troopPlaces);
    // For another role only the bare units are weighed, without the bonuses that officers, ship or
    // ammunition would bring.
    if (m.roleId != p.id) return TroopPowerRsp{m.roleId, powerOf(armyOf(m.unitList))};
    return TroopPowerRsp{m.roleId, troopPower(p, {.unitList = m.unitList,
                                                  .shipIndex = m.shipIndex,
                                                  .generalUnitList = m.generalUnitList,
                                                  .ammoInfo = m.ammoInfo})};
  });
});

}  // namespace

Enemy monsterEnemy(std::int32_t monsterId) {
  const auto& row = requiredRow<GuaiWuCfg>(monsterId);
  return {row.name, lineUp(monsterId)};
}

WeaponFormation lineUpOf(const FightReq& request) {
  WeaponFormation troop{.shipIndex = request.shipIndex,
                        .generalUnitList = request.generalUnitList,
                        .ammoInfo = request.ammoInfo};
  for (const auto& [place, id, amount] : request.fightUnit)
    troop.unitList.push_back({place, id, amount});
  return troop;
}

// Turns the listed units into squads with the role's bonuses. squadOf() makes each squad anew from
// the sum of its properties, so initiative and restraint are set after it. The fleet comes last
// because its gain is measured against the finished army.
Army ownArmy(const State& role, const WeaponFormation& troop, std::int64_t attackBonus) {
  Army army = armyOf(troop.unitList);
  const auto initiative = effectOf(role, troop.generalUnitList, INITIATIVE);
  std::map<std::int32_t, PropertySum> bonuses;  // squads of the same unit share most of them
  for (auto& squad : army) {
    const auto& unit = *config<WuQiCfg>().find(squad.units.id);
    auto known = bonuses.find(unit.id);
    if (known == bonuses.end())
      known = bonuses.emplace(unit.id, bonusesFor(unit, role, troop)).first;
    // A copy, because crystals depend on the squad's place and must not leak into other squads of
    // the same unit.
    PropertySum sum = known->second;
    addCrystals(sum, role, squad.units.index);
    sum.add(attackProperty, ammoBonusOf(role, troop, unit.id) + attackBonus);
    squad = squadOf(squad.units, unit, sum);
    squad.initiative = initiative;
    if (knowsCounter(role.get<Commander>(), squad.kind)) squad.restraint = counterBonus;
  }
  if (const auto carrier = role.get<Fleet>().carrier(troop.shipIndex)) addFleet(army, *carrier);
  return army;
}

// Both armies must list the same squads in the same order, as they are compared by index. What
// fell is split into injured units, which can be repaired, and lost ones; the two add up to the
// amount.
std::vector<FightLoss> bookLosses(Player& p, const Army& before, const Army& after,
                                  std::int64_t repairRate, UnitsAre where) {
  std::map<std::int32_t, std::int64_t> fallen;
  // Summed by unit before rounding up, so the split into squads doesn't matter: at a rate of 5000,
  // losses of 3 and 5 give 4 injured together, but would give 5 if rounded one by one.
  for (std::size_t i = 0; i < before.size(); ++i)
    fallen[before[i].units.id] += before[i].units.amount - after[i].units.amount;

  // Uses the morale from before this battle, as it changes only at the end.
  if (const auto* morale = moraleRow(p.role.shiQi)) repairRate -= morale->sunbinglv;
  auto& armory = p.get<Armory>();
  std::vector<FightLoss> losses;
  WeaponInjuredNotify push;
  for (const auto& [id, amount] : fallen) {
    if (amount == 0) continue;
    // The limits also hold when morale pushes the rate below 0 or a rate lies above 10000.
    const auto injured = std::clamp<std::int64_t>(part(amount, repairRate, Round::Up), 0, amount);
    if (where == UnitsAre::InStock) armory.stock[id] -= amount;
    // The notice carries the new total of injured units, not just those added now.
    if (injured > 0) push.injuredList.push_back({id, armory.injured[id] += injured});
    losses.push_back({id, amount - injured, injured});
  }
  if (!push.injuredList.empty()) p.push(push);
  // Any power left in the own army counts as a victory here.
  changeMorale(p, powerOf(after) > 0 ? commonCfg("moraleVictory") : -commonCfg("moraleDefeat"));
  return losses;
}

void fightKind(FightType type, void (*handler)(Player&, const FightReq&),
               std::source_location where) {
  claimName("fight " + std::to_string(int(type)), placeText(where));
  // There is one handler for each type; the type is claimed with the place of the call before it
  // is stored.
  fightKinds()[type] = handler;
}

// The value is the piece's index in the player's ammunition and the key its kind. Both must match,
// since the index alone could name a piece of another kind.
bool hasAmmo(const State& role, const WeaponFormation& lineUp) {
  const auto& pieces = role.get<Ammunition>().pieces;
  const auto piece = pieces.find(std::int32_t(lineUp.ammoInfo.value));
  return piece != pieces.end() && piece->second.id == lineUp.ammoInfo.key;
}

void wearAmmo(Player& p, const WeaponFormation& troop) {
  const auto served = [&](auto& units) { return ammoBonusOf(p.state(), troop, units.id) > 0; };
  // Ammunition that adds nothing to any unit of the troop is not worn. A bonus above 0 also means
  // that hasAmmo() held, so at() below finds the piece.
  if (std::ranges::none_of(troop.unitList, served)) return;
  const auto index = std::int32_t(troop.ammoInfo.value);
  auto& pieces = p.get<Ammunition>().pieces;
  auto& piece = pieces.at(index);
  --piece.value1;
  // Sent before the piece is erased, so the player is told of the 0 and the reference is still
  // valid.
  p.push(AmmoInfoNotify{{piece}});
  if (piece.value1 <= 0) pieces.erase(index);
}

void checkLineUp(Player& p, const WeaponFormation& lineUp) { checkLineUp(p.state(), lineUp, {}); }

static void checkOverlap(const WeaponFormation& one, const WeaponFormation& other) {
  // A 0 means none, so two troops without a ship or ammunition don't clash over it.
  const auto isShared = [](auto mine, auto theirs) { return mine != 0 && mine == theirs; };
  const auto servesThere = [&](const GeneralUnit& officer) {
    return std::ranges::count(other.generalUnitList, officer.id, &GeneralUnit::id) > 0;
  };
  if (isShared(one.shipIndex, other.shipIndex) ||
      (isShared(one.ammoInfo.key, other.ammoInfo.key) &&
       one.ammoInfo.value == other.ammoInfo.value) ||
      std::ranges::any_of(one.generalUnitList, servesThere))
    refuse(Code::WarTroopsOverlap);
}

void checkLineUp(const State& role, const WeaponFormation& lineUp,
                 const std::vector<WeaponUnit>& stored,
                 const std::vector<WeaponFormation>& others) {
  checkPlaces(lineUp.unitList, &WeaponUnit::index);
  checkPlaces(lineUp.generalUnitList, &GeneralUnit::location);
  if (lineUp.shipIndex != 0 && !role.get<Fleet>().carrier(lineUp.shipIndex))
    refuse(Code::Impossible);

  // The capacity limits each squad by itself, not the troop as a whole: the role's own share plus
  // that of each officer.
  std::int64_t capacity = role.get<Role>().daiBing;
  for (const auto& officer : combatOfficers(role, lineUp.generalUnitList))
    capacity += capacityOf(officer);
  // A copy to count down on; the real stock changes only in bookLosses(). Units in the other
  // line-ups are taken off first, so none is promised twice.
  auto stock = role.get<Armory>().stock;
  for (const auto& other : others) {
    checkOverlap(lineUp, other);
    for (const auto& units : other.unitList) stock[units.id] -= units.amount;
  }
  stock = covering(std::move(stock), stored);
  for (const auto& [place, id, amount] : lineUp.unitList) {
    if (amount < 1 || !config<WuQiCfg>().find(id)) refuse(Code::Impossible);
    if (amount > capacity) refuse(Code::OverCapacity);
    // Squads of the same unit draw on one number: with 100 in stock, squads of 60 and 50 fail at
    // the second.
    if ((stock[id] -= amount) < 0) refuse(Code::TooFewUnits);
  }

  if (lineUp.ammoInfo.key != 0 && !hasAmmo(role, lineUp)) refuse(Code::Impossible);
}

std::int64_t troopPower(Player& p, const WeaponFormation& lineUp) {
  return powerOf(ownArmy(p.state(), lineUp));
}

FightResV2 fight(Player& p, const FightReq& request, const Enemy& enemy, std::int64_t repairRate,
                 std::int64_t attackBonus) {
  const auto troop = lineUpOf(request);
  if (troop.unitList.empty()) refuse(Code::NoTroop);
  checkLineUp(p, troop);
  // Only a real fight asks for officers with status 0; checkLineUp() alone accepts the others.
  for (const auto& officer : combatOfficers(p.state(), troop.generalUnitList))
    if (officer.info.status != 0) refuse(Code::Impossible);

  const Army own = ownArmy(p.state(), troop, attackBonus), other = armyOf(enemy.lineUp);
  auto outcome = decideFight(own, other, std::uint32_t(random(0, UINT32_MAX)));
  // Only now, because the last use of a piece erases it and ownArmy() would then find no bonus.
  wearAmmo(p, troop);
  did(p, Deed::Fought, 1, request.type);
  // The comparison serves as the count, 1 for a victory and 0 for a defeat.
  did(p, Deed::Won, outcome.stars > 0, request.type);
  for (std::size_t i = 0; i < other.size(); ++i)
    did(p, Deed::UnitsDestroyed, other[i].units.amount - outcome.defender[i].units.amount);
  if (outcome.stars > 0) earnMerit(p);
  // Members are initialised in the order written, so the losses are booked here and the notice of
  // injured units goes out before the caller can send the result.
  return {.result = outcome.stars > 0,
          .fightReward = {.star = outcome.stars},
          .lossList = bookLosses(p, own, outcome.attacker, repairRate),
          .record = {.attacker = {p.role.jueSeMing, p.role.touXiang, powerOf(own), troop.unitList,
                                  request.generalUnitList},
                     .defender = {enemy.name, 0, powerOf(other), enemy.lineUp},
                     .salvoList = std::move(outcome.salvos)}};
}

FightSweepRsp swept(Player& p, const FightSweepReq& request, FightResV2 result) {
  FightSweepRsp answer{result.result, std::move(result.fightReward), result.foggyStar,
                       std::move(result.lossList)};
  // The injured include those of earlier battles, not just of this sweep, and the price covers
  // them too.
  if (request.goldRepair != 1 || p.get<Armory>().injured.empty()) return answer;
  const auto price = repairPrice(p, GameDef::ITEM_GOLD);
  const bool affordable = price <= p.role.jinBi;
  if (affordable) {
    repair(p, GameDef::ITEM_GOLD);
    answer.repairGold = price;
  }
  // Sent also when the gold falls short; then nothing is repaired and repairGold is left unset.
  p.push(SweepFixInjuredRsp{affordable});
  return answer;
}

}  // namespace server
