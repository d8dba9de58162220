/*
 * Builds the strongest line-up a role can field, and stores, cuts and reports plans and defences.
 * strongestTroop picks officers, then units, then a carrier, from what the Muster admits and other
 * line-ups leave over. presentLineUp falls back on it when a stored line-up is empty or grows with
 * the army. defenceLineUp cuts a defence placed by hand to what is at home, while toldDefence
 * shows it as stored. refitDefences rewrites the stored defences when units turn into another
 * type.
 */
#include "kite/message/troop/formation.h"

#include "kite/rule/campaign/fight.h"
#include "kite/rule/officer/officer.h"
#include "kite/rule/troop/troop.h"
#include "server/answer.h"
#include "server/armory/armory.h"
#include "server/armory/orders.h"
#include "server/armory/unit_bonus.h"
#include "server/campaign/fight.h"
#include "server/deeds.h"
#include "server/officer/officers.h"
#include "server/ship/ship.h"
#include "server/troop/formations.h"

namespace server {

// Has to run before a plan is stored, since the assignment creates the slot if it is missing.
static void checkPlanSlot(std::int32_t slot) {
  constexpr std::int32_t most = 5;
  if (slot < 1 || slot > most) refuse(Code::Impossible);
}

void checkPlanName(const std::string& name) {
  constexpr std::size_t longest = 128;  // bytes
  if (name.size() > longest) refuse(Code::Impossible);
}

// The status of an officer counts only for Muster::AtHome, but a place in one of the other
// line-ups rules an officer out for every Muster.
static std::vector<OfficerView> bestOfficers(const State& role, Muster muster,
                                             const std::vector<WeaponFormation>& others) {
  const auto servesIn = [](const WeaponFormation& troop, std::int32_t id) {
    return std::ranges::count(troop.generalUnitList, id, &GeneralUnit::id) > 0;
  };
  std::vector<OfficerView> officers;
  for (const auto& [id, info] : role.get<Officers>().serving) {
    const auto officer = officerView(info);
    const bool isBusy =
        (info.status != 0 && muster == Muster::AtHome) ||
        std::ranges::any_of(others, [&](auto& troop) { return servesIn(troop, id); });
    if (officer && !officer->isLogistics() && !isBusy) officers.push_back(*officer);
  }
  std::ranges::stable_sort(officers, std::greater(), ratingOf);
  if (std::ssize(officers) > troopPlaces)
    officers.erase(officers.begin() + troopPlaces, officers.end());
  return officers;
}

// Counts on a copy of the stock, so callers may subtract from the result freely.
static std::map<std::int32_t, std::int64_t> unitsOf(const State& role, Muster muster) {
  const auto& armory = role.get<Armory>();
  auto units = armory.stock;
  const auto add = [&](const auto& more) {
    for (const auto& [id, amount] : more) units[id] += amount;
  };
  if (muster != Muster::AtHome) add(armory.away);
  if (muster == Muster::Everybody) add(armory.injured);
  return units;
}

// The others are line-ups that must be able to stand beside this one: their officers, units and
// carriers are not used again.
StrongestTroop strongestTroop(const State& role, Muster muster,
                              const std::vector<WeaponFormation>& others) {
  WeaponFormation troop;
  // Grows with each officer placed and then limits the units, so officers have to come first.
  std::int64_t capacity = role.get<Role>().daiBing;
  for (std::int32_t place = 0; const auto& officer : bestOfficers(role, muster, others)) {
    troop.generalUnitList.push_back({++place, officer.info.id});
    capacity += capacityOf(officer);
  }
  auto units = unitsOf(role, muster);
  // The others may hold more than there is: 120 placed of 100 leaves -20. Such units are skipped
  // when the stock list is made.
  for (const auto& other : others)
    for (const auto& placed : other.unitList) units[placed.id] -= placed.amount;
  std::vector<WeaponRecord> stock;
  for (const auto& [id, amount] : units)
    if (amount > 0) stock.push_back({id, amount});
  const auto worth = [&](const WuQiCfg& unit) { return unitPower(unit, role); };
  for (std::int32_t place = 0; const auto& chunk : bestChunks(stock, capacity, worth))
    troop.unitList.push_back({++place, chunk.weapon->id, chunk.num});

  std::vector<std::int32_t> carriers;
  for (const auto& [index, ship] : role.get<Fleet>().ships)
    if ((ship.status == 0 || muster != Muster::AtHome) &&
        std::ranges::count(others, index, &WeaponFormation::shipIndex) == 0)
      carriers.push_back(index);
  // Index 0 also gives the loop below one pass, so that officers and units are returned even
  // without a carrier.
  if (carriers.empty()) carriers = {0};  // every carrier is better than none
  StrongestTroop best;
  for (const auto index : carriers) {
    troop.shipIndex = index;
    const auto power = powerOf(ownArmy(role, troop));
    // Among carriers of equal power the last one tried wins.
    if (power >= best.power) best = {troop, power};
  }
  return best;
}

WeaponFormation strongestLineUp(const State& role, Muster muster,
                                const std::vector<WeaponFormation>& others) {
  return strongestTroop(role, muster, others).lineUp;
}

// Units that are away or injured count here, and so do officers with a status other than 0.
WeaponFormation tournamentDefault(const State& role) {
  return strongestLineUp(role, Muster::Everybody);
}

// Of a stored line-up that is empty or grows, only the ammoInfo is kept. Officers, units and
// carrier are chosen anew at each call, so the result follows the army without being stored.
WeaponFormation presentLineUp(const State& role, const WeaponFormation& stored, Muster muster) {
  if (!stored.unitList.empty() && stored.growth != GrowsWithArmy) return stored;
  auto best = strongestLineUp(role, muster);
  best.ammoInfo = stored.ammoInfo;
  best.growth = GrowsWithArmy;
  return best;
}

// A line-up of power 400 is outgrown when the strongest has 900, as 800 < 900; one of 450 is not.
// A growing one is the strongest by itself and needs no comparison.
bool isOutgrown(const State& role, const WeaponFormation& lineUp, Muster muster) {
  if (lineUp.growth == GrowsWithArmy) return false;
  return 2 * powerOf(ownArmy(role, lineUp)) < strongestTroop(role, muster).power;
}

// Whatever mark was stored with a line-up placed by hand is replaced by a fresh comparison, since
// the army may have changed after it was saved.
WeaponFormation toldLineUp(const State& role, const WeaponFormation& stored, Muster muster) {
  auto lineUp = presentLineUp(role, stored, muster);
  if (lineUp.growth != GrowsWithArmy)
    lineUp.growth = isOutgrown(role, lineUp, muster) ? Outgrown : PlacedByHand;
  return lineUp;
}

// An empty result can mean that the defence was never set or that it was set without content;
// toldDefence looks into the map to tell these apart.
static WeaponFormation storedDefence(const State& role, std::int32_t mapId) {
  const auto& defences = role.get<Formations>().defences;
  const auto set = defences.find(mapId == 0 ? 0 : 1);
  if (set == defences.end()) return {};
  // The binding must name all fields in their declared order, so a field added to SetDefWeaponReq
  // has to be added here as well.
  const auto& [map, unitList, generalUnitList, shipIndex, ammoInfo, growth] = set->second;
  return {.unitList = unitList,
          .shipIndex = shipIndex,
          .generalUnitList = generalUnitList,
          .ammoInfo = ammoInfo,
          .growth = growth};
}

WeaponFormation defenceLineUp(const State& role, std::int32_t mapId) {
  auto lineUp = presentLineUp(role, storedDefence(role, mapId), Muster::AtHome);
  // This one was just built from what is at home, so there is nothing to cut.
  if (lineUp.growth == GrowsWithArmy) return lineUp;
  // Who is away with a march can't defend the base as well.
  constexpr std::int32_t away = 1;
  const auto& serving = role.get<Officers>().serving;
  std::erase_if(lineUp.generalUnitList, [&](auto& placed) {
    const auto officer = serving.find(std::int32_t(placed.id));
    return officer == serving.end() || officer->second.status == away;
  });
  // A carrier that is gone is treated like one that is away: the defence stands without it.
  const auto carrier = role.get<Fleet>().carrier(lineUp.shipIndex);
  if (!carrier || carrier->data.status == away) lineUp.shipIndex = 0;
  auto stock = role.get<Armory>().stock;
  // Each place takes its units off the copied stock, so two places can't count the same ones. With
  // 100 at home, places of 70 and 50 become 70 and 30.
  for (WeaponUnit& units : lineUp.unitList) {
    units.amount = std::min(units.amount, stock[units.id]);
    stock[units.id] -= units.amount;
  }
  std::erase_if(lineUp.unitList, [](auto& units) { return units.amount <= 0; });
  return lineUp;
}

static WeaponDefInfoRsp toldDefence(const Player& p, std::int32_t mapId) {
  // The page of a defense that was never set begins empty. For one that was set without units, it
  // shows the strongest, which defends all the same.
  auto defence = storedDefence(p.state(), mapId);
  // The mark is taken from the cut line-up, though the stored one is shown. A defence whose units
  // are mostly away can therefore be told as Outgrown with all its places still filled.
  const auto present = defenceLineUp(p.state(), mapId);
  const bool isSet = p.read<Formations>().defences.contains(mapId == 0 ? 0 : 1);
  if (isSet && present.growth == GrowsWithArmy)
    defence = present;
  else if (!defence.unitList.empty())
    defence.growth = isOutgrown(p.state(), present, Muster::AtHome) ? Outgrown : PlacedByHand;
  return {mapId,
          0,
          defence.unitList,
          defence.generalUnitList,
          defence.shipIndex,
          defence.ammoInfo,
          defence.growth};
}

// Changes places of the old unit to the new one in each stored defence. A place changes as a whole
// and keeps its amount. The stock must already have an entry for `to`, as `at` throws without one.
void refitDefences(Player& p, ItemCount old, std::int32_t to) {
  // Those on marches still have their places, and orders that are canceled give old ones back.
  auto all = unitsOf(p.state(), Muster::Everybody);
  for (const auto& order : p.read<Orders>().all)
    for (const auto& paid : order.paid) all[paid.id] += paid.count;
  const auto atHome = p.read<Armory>().stock.at(to);
  for (auto& [map, defence] : p.get<Formations>().defences) {
    // Each defence starts from the full numbers, because the same units may be placed in both.
    auto left = all, home = p.read<Armory>().stock;
    auto moving = old.count;
    // Places that already hold the new unit keep it, so their amounts are taken off before any old
    // place may claim them.
    for (const auto& placed : defence.unitList)
      if (placed.id == to) left[to] -= placed.amount;
    for (auto& placed : defence.unitList) {
      if (placed.id != old.id) continue;
      // Say 60 of 100 were refitted, all are at home, and two places hold 50 each. The first has
      // kept 40 and ready 60, so it changes. The second has kept 40 but ready 10, so it stays old,
      // and defenceLineUp later cuts it to 40.
      const auto kept = std::min(left[old.id], placed.amount), ready = std::min(left[to], atHome);
      // While others are away or injured, only as many are replaced as were refitted.
      const bool isShort = kept < placed.amount || (home[old.id] < placed.amount && moving > 0);
      // The new units need not fill the place, but must fill it at least as well as the old ones
      // left.
      if (isShort && ready > 0 && ready >= kept) {
        placed.id = to;
        moving -= placed.amount;
      }
      // Later places see only what this one leaves. The numbers may fall below 0, which then
      // counts as short.
      home[placed.id] -= placed.amount;
      left[placed.id] -= placed.amount;
    }
    // In a war, the client keeps the defenders out of the player's marches.
    p.push(toldDefence(p, map));
  }
}

const Feature formation([] {
  answer<MaxPowerTroopReq>([](Player& p, auto&) {
    const auto [best, power] = strongestTroop(p.state());
    return MaxPowerTroopRsp{best.unitList, best.generalUnitList, best.shipIndex, power};
  });
  answer<WeaponFormationReq>([](Player& p, auto&) {
    WeaponFormationRsp answer;
    for (const auto& [id, plan] : p.read<Formations>().plans) answer.formationList.push_back(plan);
    return answer;
  });
  answer<FormatWeaponReq>([](Player& p, auto& m) {
    // The checks precede did and the assignment, so that a refused plan is neither counted as a
    // deed nor stored.
    checkPlanSlot(m.formation.id);
    checkPlanName(m.formation.name);
    checkLineUp(p, m.formation);
    did(p, Deed::FormationSaved);
    return FormatWeaponRsp{p.get<Formations>().plans[m.formation.id] = m.formation};
  });
  answer<FormationRenameReq>([](Player& p, auto& m) {
    checkPlanName(m.name);
    checkPlanSlot(m.idx);
    // An empty slot has nothing to name yet; the client sends the name again when it saves there.
    auto& plans = p.get<Formations>().plans;
    if (plans.contains(m.idx)) plans.at(m.idx).name = m.name;
    return FormationRenameRsp{m.idx, m.name};
  });
  answer<WeaponDefInfoReq>([](Player& p, auto& m) { return toldDefence(p, m.mapId); });
  answer<SetDefWeaponReq>([](Player& p, auto& m) {
    checkLineUp(p, {.unitList = m.unitList,
                    .shipIndex = m.shipIndex,
                    .generalUnitList = m.generalUnitList,
                    .ammoInfo = m.ammoInfo});
    // Stored as sent, even without units; an empty list makes presentLineUp choose the strongest
    // from then on.
    p.get<Formations>().defences[m.mapId == 0 ? 0 : 1] = m;
    did(p, Deed::DefenceSet);
    // Reads back what was just stored, so it has to follow the assignment.
    const auto told = toldLineUp(p.state(), storedDefence(p.state(), m.mapId), Muster::AtHome);
    // Fills in the answer only. The stored list stays empty, and the defence keeps growing with
    // the army.
    if (m.unitList.empty())
      m = {m.mapId, told.unitList, told.generalUnitList, told.shipIndex, told.ammoInfo};
    return SetDefWeaponRsp{m.mapId,     0,          m.unitList, m.generalUnitList,
                           m.shipIndex, m.ammoInfo, told.growth};
  });
});

}  // namespace server
