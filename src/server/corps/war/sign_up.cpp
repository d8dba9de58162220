#include "kite/core/random.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/role/role.h"
#include "kite/rule/troop/troop.h"
#include "server/armory/armory.h"
#include "server/bag/bag.h"
#include "server/campaign/fight.h"
#include "server/corps/war/war.h"
#include "server/rows.h"
#include "server/troop/formations.h"

namespace server {
namespace {

using namespace GameDef;

// Who takes part in one run of a war.
struct WarEntries {
  std::vector<std::int64_t> corps;
  std::map<std::int64_t, std::vector<std::int32_t>> techs;  // by corps
};

// A player's troops in one run. They count only for the corps that they were set for.
struct WarTroops {
  std::int64_t corpsId = 0;
  std::map<std::int32_t, CorpsWarTroop> set;
};

const WarTroops& troopsOf(const World& world, CorpsWarKind war, RoleId id) {
  static const WarTroops none;
  const auto& troops = readRun<WarTroops>(world, id, warEventOf(war));
  return troops.corpsId == roleAt(world, id).junTuanId ? troops : none;
}

// The members who have a troop in the war. Only a few stand-ins of a corps find the time for three.
std::vector<RoleId> warriorsOf(const World& world, CorpsWarKind war, const Corps& corps) {
  int standIns = war == ContestWar ? 4 : 10;
  std::vector<RoleId> ids;
  for (const auto& seat : corps.members) {
    if (isStandIn(seat.roleId) ? standIns-- > 0 : !troopsOf(world, war, seat.roleId).set.empty())
      ids.push_back(seat.roleId);
  }
  return ids;
}

void requireSignUpStage(const World& world, CorpsWarKind war) {
  if (stageOfWar(world, war).state != WarSignUp) refuse(Code::WarSignUpClosed);
}

// The troops of the contest are fielded side by side, each with a tactic of its own.
void checkTactic(std::int32_t tactic, int index, const WarTroops& all) {
  if (tactic == 0) return;
  if (!config<ContestTacticCfg>().find(tactic)) refuse(Code::Impossible);
  for (const auto& [other, troop] : all.set)
    if (other != index && troop.tactId == tactic) refuse(Code::WarTroopsOverlap);
}

// `source` is a technology, a tactic or a landform.
void strengthen(Troop& troop, const auto& source) {
  if (!source) return;
  for (auto& squad : troop.army)
    if (squad.kind == source->kind) squad.strength *= 1 + source->bonus / 10000.0;
}

// Forgets the player's troops before they have fought, and gives back what they cost.
void cancelTroops(Player& p, CorpsWarKind war) {
  const auto event = warEventOf(war);
  const auto set = readRun<WarTroops>(p.world, p.id, event).set;
  if (set.empty()) return;
  if (war == LocalWar) {
    for (const auto& [unitId, count] : warEntryFee(set.begin()->second.unitList))
      p.get<Armory>().stock[unitId] += count;
  }
  ofRun<WarTroops>(p, event) = {};
}

// Whether the corps takes part without signing up, as long as a stand-in leads it.
bool joinsByItself(CorpsWarKind war, const Corps& corps) {
  constexpr std::size_t crossServerCrew = 10;
  return war == LocalWar || corps.members.size() >= crossServerCrew || hasHumans(corps);
}

// A corps whose stand-in chief is replaced still takes part.
const Feature takeovers([] {
  changed<Role>([](Player& p, const Role& was) {
    const auto* corps = p.world.all<Corps>().find(was.junTuanId);
    const bool wasChief = was.junTuanPos == CORPS_POS_1 && p.role.junTuanPos != CORPS_POS_1;
    if (!isStandIn(p) || !wasChief || !corps) return;
    for (const auto war : corpsWarKinds) {
      const auto stage = stageOfWar(p.world, war).state;
      if ((stage == WarSignUp || stage == WarMuster) && joinsByItself(war, *corps) &&
          !isSignedUp(p.world, war, *corps))
        ofRun<WarEntries>(p.world, warEventOf(war)).corps.push_back(corps->id);
    }
  });
});

const Feature entryFees([] {
  onLeavingCorps([](Player& p, auto) {
    for (const auto war : corpsWarKinds) {
      const auto stage = stageOfWar(p.world, war).state;
      if (stage == WarSignUp || stage == WarMuster) cancelTroops(p, war);
    }
  });
});

// The troops as strong as they are by now, with all registered units, wherever these are, and the
// registered ammunition, even if it has been used up since.
std::map<std::int32_t, Troop> registeredTroops(State role, const WarTroops& own) {
  std::map<std::int32_t, Troop> troops;
  for (const auto& [index, troop] : own.set) {
    const auto& [ammo, piece] = troop.ammoInfo;
    role.get<Ammunition>().pieces[std::int32_t(piece)].id = ammo;
    troops[index] = troopOf(role, formationOf(troop));
  }
  return troops;
}

// A stand-in divides its strongest line-up evenly.
std::map<std::int32_t, Troop> standInTroops(const State& role, int count) {
  Troop share = troopOf(role, tournamentDefault(role));
  for (auto& squad : share.army) squad.units.amount /= count;
  std::map<std::int32_t, Troop> troops;
  for (int index = 1; index <= count && share.stands(); ++index) troops[index] = share;
  return troops;
}

}  // namespace

bool isSignedUp(const World& world, CorpsWarKind war, const Corps& corps) {
  if (war == LocalWar && corps.server != homeServer) return false;
  if (std::ranges::count(readRun<WarEntries>(world, warEventOf(war)).corps, corps.id)) return true;
  return isStandIn(chiefOf(world, corps)) && joinsByItself(war, corps);
}

bool isOwnCorpsSignedUp(Player& p, CorpsWarKind war) {
  return stageOfWar(p.world, war).state != WarOff && isSignedUp(p.world, war, corpsOf(p));
}

void signUp(Player& p, CorpsWarKind war) {
  requireSignUpStage(p.world, war);
  const Corps& corps = corpsOf(p, CORPS_POS_2);
  if (isSignedUp(p.world, war, corps)) refuse(Code::WarAlreadySignedUp);
  ofRun<WarEntries>(p.world, warEventOf(war)).corps.push_back(corps.id);
}

void withdraw(Player& p, CorpsWarKind war) {
  const Corps& corps = corpsOf(p, CORPS_POS_1);
  requireSignUpStage(p.world, war);
  if (!std::erase(ofRun<WarEntries>(p.world, warEventOf(war)).corps, corps.id))
    refuse(Code::WarNotSignedUp);
  for (const auto& seat : corps.members) {
    if (isStandIn(seat.roleId)) continue;
    Player member(p.world, seat.roleId);
    cancelTroops(member, war);
  }
}

std::vector<SignUpCorpsRow> signedUpCorps(const World& world, CorpsWarKind war) {
  std::vector<SignUpCorpsRow> rows;
  if (stageOfWar(world, war).state == WarOff) return rows;
  for (const Corps& corps : world.all<Corps>()) {
    if (!isSignedUp(world, war, corps)) continue;
    auto& row = rows.emplace_back(corps.id, corps.level(), corps.name);
    for (const auto id : warriorsOf(world, war, corps)) {
      ++row.memberAmount;
      row.powerTtl += roleAt(world, id).zhanDouLi;
    }
  }
  return rows;
}

std::vector<MemberSignUpRow> memberSignUps(Player& p, CorpsWarKind war) {
  const Corps& corps = corpsOf(p);
  std::vector<RoleId> warriors;
  if (isOwnCorpsSignedUp(p, war)) warriors = warriorsOf(p.world, war, corps);
  std::vector<MemberSignUpRow> rows;
  for (const auto& seat : corps.members) {
    const Role& role = roleAt(p.world, seat.roleId);
    rows.push_back({std::int32_t(levelOf(role)), role.jueSeMing, role.zhanDouLi,
                    std::int32_t(std::ranges::count(warriors, seat.roleId))});
  }
  return rows;
}

CorpsWarTroop warTroopOf(const Player& p, CorpsWarKind war, int index) {
  const auto& set = troopsOf(p.world, war, p.id).set;
  return set.contains(index) ? set.at(index) : CorpsWarTroop{};
}

CorpsWarTroop setWarTroop(Player& p, CorpsWarKind war, int index, CorpsWarTroop troop) {
  requireSignUpStage(p.world, war);
  if (!isOwnCorpsSignedUp(p, war)) refuse(Code::WarNotSignedUp);
  if (index < 1 || index > warTroopsOf(war)) refuse(Code::Impossible);
  // In the contest a troop may be emptied, to free its units for the others.
  if (troop.unitList.empty() && war != ContestWar) refuse(Code::WarTroopEmpty);
  auto& troops = ofRun<WarTroops>(p, warEventOf(war));
  if (troops.corpsId != p.role.junTuanId) troops = {p.role.junTuanId};
  const auto lineUp = formationOf(troop);
  // Another tactic leaves the registered troop as it is, wherever its units are by now.
  if (const auto set = troops.set.find(index); set != troops.set.end() &&
                                               set->second.tactId != troop.tactId &&
                                               isSameTroop(formationOf(set->second), lineUp)) {
    checkTactic(troop.tactId, index, troops);
    set->second.tactId = troop.tactId;
    return set->second;
  }
  // Only the contest has several troops, and tactics.
  std::vector<WeaponFormation> others;
  for (const auto& [other, set] : troops.set)
    if (other != index) others.push_back(formationOf(set));
  checkLineUp(p.state(), lineUp, warTroopOf(p, war, index).unitList, others);
  if (troop.unitList.empty()) {
    troops.set.erase(index);
    return {};
  }
  checkTactic(troop.tactId, index, troops);
  if (troop.ammoInfo.key != 0)
    troop.ammoNjd =
        required(p.read<Ammunition>().pieces, std::int32_t(troop.ammoInfo.value)).value1;
  if (war == LocalWar) {
    // The units that the last troop cost come back first.
    auto& stock = p.get<Armory>().stock;
    for (const auto& [unitId, count] : warEntryFee(troops.set[index].unitList))
      stock[unitId] += count;
    for (const auto& [unitId, count] : warEntryFee(troop.unitList))
      if ((stock[unitId] -= count) < 0) refuse(Code::TooFewUnits);
  }
  return troops.set[index] = troop;
}

std::vector<std::int32_t> contestLandforms(const World& world) {
  std::vector<std::int32_t> ids;
  for (const auto& row : config<ContestLandformCfg>()) ids.push_back(row.id);
  if (ids.empty()) return ids;
  std::ranges::rotate(ids, ids.begin() + stageOfWar(world, ContestWar).run % std::ssize(ids));
  ids.resize(warTroopsOf(ContestWar));
  return ids;
}

std::vector<std::int32_t> warTechsOf(const World& world, CorpsWarKind war, std::int64_t corpsId) {
  const auto& techs = readRun<WarEntries>(world, warEventOf(war)).techs;
  return techs.contains(corpsId) ? techs.at(corpsId) : std::vector<std::int32_t>();
}

bool tryWarTech(Player& p, CorpsWarKind war, std::int32_t key) {
  const auto stage = stageOfWar(p.world, war).state;
  if (stage != WarSignUp && stage != WarMuster) refuse(Code::WarTechClosed);
  if (!isOwnCorpsSignedUp(p, war)) refuse(Code::WarNotSignedUp);
  const auto tech = warTech(war, key);
  if (!tech) refuse(Code::Impossible);
  auto& learned = ofRun<WarEntries>(p.world, warEventOf(war)).techs[p.role.junTuanId];
  if (key != learnedWarTech(learned, key / warTechStep) + 1) refuse(Code::WarTechChanged);
  take(p, ITEM_GOLD, tech->cost);
  if (random(1, 10000) > tech->chenggong) {
    p.push(ErrCodeNotify{Code::WarTechFailed});  // a refusal would give the gold back
    return false;
  }
  learnWarTech(learned, key);
  return true;
}

std::vector<Troop> fieldedTroops(const World& world, CorpsWarKind war, const Corps& corps) {
  const auto landforms = war == ContestWar ? contestLandforms(world) : std::vector<std::int32_t>();
  const auto techs = warTechsOf(world, war, corps.id);
  std::vector<Troop> fielded;
  for (const auto id : warriorsOf(world, war, corps)) {
    const State& role = look(world, id);
    const auto& own = troopsOf(world, war, id);
    auto troops =
        isStandIn(id) ? standInTroops(role, warTroopsOf(war)) : registeredTroops(role, own);
    for (auto& [index, troop] : troops) {
      for (const auto key : techs) strengthen(troop, warTech(war, key));
      if (index <= std::ssize(landforms))
        strengthen(troop, config<ContestLandformCfg>().find(landforms[std::size_t(index - 1)]));
      if (own.set.contains(index))
        strengthen(troop, config<ContestTacticCfg>().find(own.set.at(index).tactId));
      fielded.push_back(std::move(troop));
    }
  }
  std::ranges::stable_sort(fielded, {}, &Troop::power);
  return fielded;
}

}  // namespace server
