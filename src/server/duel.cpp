/*
 * Fights out duels, stores each as a report and counts who still needs it. duel() draws a seed,
 * lets decideFight() settle the fight and stores both troops as they were before it, since
 * replay() works the salvos out again from these and the seed. The lists of roles and events and
 * holdReport() each add one to the report's keepers; releaseReport() takes one away and erases the
 * report when none is left.
 */
#include "server/duel.h"

#include "kite/core/random.h"
#include "server/answer.h"
#include "server/calendar.h"
#include "server/campaign/fight.h"
#include "server/deeds.h"
#include "server/names.h"
#include "server/troop/formations.h"

namespace server {
namespace {

constexpr std::size_t reportsOfRole = 50, reportsOfNobody = 100;

// The reports that a role or an event keeps, oldest first. Id 0 keeps those that concern neither.
struct KeptReports {
  std::int64_t id = 0;
  std::int32_t run = 0;  // of an event
  std::vector<std::int64_t> reports;
};

// Releases the oldest beyond the given number: of 51 with 50 allowed, 51 - 50 = 1 goes. SIZE_MAX
// lets all stay, 0 drops all.
void keepNewest(World& world, KeptReports& kept, std::size_t most) {
  const auto old =
      std::span(kept.reports).first(kept.reports.size() - std::min(most, kept.reports.size()));
  // This comes before the erase, since the span looks into the same vector.
  for (const auto id : old) releaseReport(world, id);
  kept.reports.erase(kept.reports.begin(), kept.reports.begin() + std::ssize(old));
}

void keepReport(World& world, DuelReport& report, std::int32_t event) {
  const auto keep = [&](std::int64_t keeper, std::size_t most, std::int32_t run = 0) {
    auto& kept = world.all<KeptReports>().put(keeper);
    // The first report of a new run clears out those of the run before. For roles the run stays 0,
    // so nothing is cleared here.
    if (std::exchange(kept.run, run) != run) keepNewest(world, kept, 0);
    kept.reports.push_back(report.id);
    ++report.keepers;
    keepNewest(world, kept, most);
  };
  for (const RoleId owner : {report.attacker.owner, report.defender.owner})
    if (isHuman(owner)) keep(owner, reportsOfRole);
  if (event != 0) {
    keep(event, SIZE_MAX, stageOf(world, event).run);
    admit(report.readers, Audience::of({TopicKind::Everyone}));
  }
  if (report.keepers == 0) keep(0, reportsOfNobody);
}

bool isHumanHere(const World& world, RoleId id) { return isHuman(id) && findRole(world, id); }

FightSide sideOf(const Troop& troop) {
  return {troop.name, troop.head, troop.power(), troop.units(), troop.officers};
}

}  // namespace

std::vector<WeaponUnit> Troop::units() const {
  std::vector<WeaponUnit> all;
  for (const Squad& squad : army)
    if (squad.units.amount > 0) all.push_back(squad.units);
  return all;
}

Troop troopOf(const State& role, const WeaponFormation& lineUp) {
  return {role.roleId,           role.get<Role>().jueSeMing, role.get<Role>().touXiang,
          ownArmy(role, lineUp), lineUp.generalUnitList,     lineUp.shipIndex};
}

Troop strongestTroopOf(const State& role) { return troopOf(role, strongestLineUp(role)); }

Troop defenceOf(const State& role, std::int32_t mapId) {
  return troopOf(role, defenceLineUp(role, mapId));
}

Troop monsterTroop(std::int64_t id, std::string name, const std::vector<WeaponUnit>& lineUp) {
  return {.owner = id, .name = std::move(name), .army = armyOf(lineUp)};
}

std::int64_t unitsIn(const Army& army) {
  std::int64_t sum = 0;
  for (const Squad& squad : army) sum += squad.units.amount;
  return sum;
}

Duel duel(World& world, const Troop& attacker, const Troop& defender, DuelTerms terms) {
  const auto seed = std::uint32_t(random(0, UINT32_MAX));
  // Places that are wiped out neither fire nor are hit, so they can stay in their armies.
  auto outcome = decideFight(attacker.army, defender.army, seed);
  auto& report = world.all<DuelReport>().add();
  // The whole row is replaced, so the id that it has from add() must be written back.
  report = {report.id, world.now, terms.purpose, outcome.stars, seed, attacker, defender};
  for (Troop* troop : {&report.attacker, &report.defender})
    troop->name = nameToday(world, troop->owner, troop->name);
  keepReport(world, report, terms.event);

  // Starts from the troops as given and then swaps in the armies that are left; the report keeps
  // the full ones.
  Duel result{report.id, outcome.stars, attacker, defender};
  result.attacker.army = std::move(outcome.attacker);
  result.defender.army = std::move(outcome.defender);
  if (isHumanHere(world, attacker.owner)) {
    Player p(world, attacker.owner);
    did(p, Deed::DuelFought, 1, terms.purpose);
    // A lost fight passes 0 as the amount, which did() ignores.
    did(p, Deed::DuelWon, result.attackerWon(), terms.purpose);
    // The loss is the difference between before and after: 500 units with 120 left make 380
    // destroyed.
    did(p, Deed::UnitsDestroyed, unitsIn(defender.army) - unitsIn(result.defender.army));
  }
  if (isHumanHere(world, defender.owner)) {
    Player p(world, defender.owner);
    did(p, Deed::UnitsDestroyed, unitsIn(attacker.army) - unitsIn(result.attacker.army));
  }
  return result;
}

const DuelReport* findReport(const World& world, std::int64_t id) {
  return world.all<DuelReport>().find(id);
}

void holdReport(World& world, std::int64_t id) {
  if (findReport(world, id)) ++world.all<DuelReport>().change(id).keepers;
}

void releaseReport(World& world, std::int64_t id) {
  auto reports = world.all<DuelReport>();
  // A report in the lists of both owners goes only when the second lets go, if nothing else holds
  // it. An id that is already gone is ignored.
  if (reports.find(id) && --reports.change(id).keepers <= 0) reports.erase(id);
}

void openReport(World& world, std::int64_t id, const Audience& readers) {
  if (findReport(world, id)) admit(world.all<DuelReport>().change(id).readers, readers);
}

bool mayWatch(const World& world, RoleId reader, const DuelReport& report) {
  return reader == report.attacker.owner || reader == report.defender.owner ||
         isAmong(world, reader, report.readers);
}

// The armies must go in the same order as in duel(), attacker first, or a different fight could
// come out.
FightRecord replay(const DuelReport& report) {
  return {sideOf(report.attacker), sideOf(report.defender),
          decideFight(report.attacker.army, report.defender.army, report.seed).salvos};
}

}  // namespace server
