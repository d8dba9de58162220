/*
 * Answers requests for the strongest troop, the numbered plans and the defences of a player. Plans
 * and defences are kept in Formations, and a line-up passes checkLineUp before it is stored there.
 * The strongest troop is worked out anew for each request from idle officers, stock and ships, and
 * is not stored.
 */
#include "kite/message/troop/formation.h"

#include "kite/rule/campaign/fight.h"
#include "kite/rule/officer/officer.h"
#include "kite/rule/troop/troop.h"
#include "server/answer.h"
#include "server/armory/armory.h"
#include "server/campaign/fight.h"
#include "server/deeds.h"
#include "server/officer/officers.h"
#include "server/ship/ship.h"

namespace server {

// Plans by number, and line-ups by map.
struct Formations {
  std::map<std::int32_t, WeaponFormation> plans;
  // Key 0 is for map id 0, key 1 for all other maps.
  std::map<std::int32_t, SetDefWeaponReq> defences;
};

static void checkName(const std::string& name) {
  constexpr std::size_t longest = 128;  // bytes
  if (name.size() > longest) refuse(Code::Impossible);
}

// Officers with equal ratings stay in the order of `serving`, so the cut at troopPlaces picks the
// same ones each time.
static std::vector<OfficerView> bestFreeOfficers(Player& p) {
  std::vector<OfficerView> officers;
  for (const auto& [id, info] : p.get<Officers>().serving) {
    const auto officer = officerView(info);
    if (officer && !officer->isLogistics() && info.status == 0) officers.push_back(*officer);
  }
  std::ranges::stable_sort(officers, std::greater(), ratingOf);
  if (std::ssize(officers) > troopPlaces)
    officers.erase(officers.begin() + troopPlaces, officers.end());
  return officers;
}

// The best officers, the units that they can lead, and the carrier that adds most to these.
static MaxPowerTroopRsp strongestTroop(Player& p) {
  WeaponFormation troop;
  // Officers are placed before units, because their capacity limits how many units bestChunks may
  // take.
  std::int64_t capacity = p.role.daiBing;
  for (std::int32_t place = 0; const auto& officer : bestFreeOfficers(p)) {
    troop.generalUnitList.push_back({++place, officer.info.id});
    capacity += capacityOf(officer);
  }
  std::vector<WeaponRecord> stock;
  for (const auto& [id, amount] : p.get<Armory>().stock) stock.push_back({id, amount});
  for (std::int32_t place = 0; const auto& chunk : bestChunks(stock, capacity, &WuQiCfg::zhanli))
    troop.unitList.push_back({++place, chunk.weapon->id, chunk.num});

  // The power without a carrier is the one to beat.
  MaxPowerTroopRsp best{troop.unitList, troop.generalUnitList, 0, troopPower(p, troop)};
  for (const auto& [index, ship] : p.get<Fleet>().ships) {
    troop.shipIndex = index;
    const auto power = troopPower(p, troop);
    // Equal power still takes the ship: a carrier that adds nothing is preferred to none, and of
    // equal ones the last stays.
    if (ship.status != 0 || power < best.power) continue;
    best.shipIndex = index;
    best.power = power;
  }
  return best;
}

const Feature formation([] {
  answer<MaxPowerTroopReq>([](Player& p, auto&) { return strongestTroop(p); });
  answer<WeaponFormationReq>([](Player& p, auto&) {
    WeaponFormationRsp answer;
    for (const auto& [id, plan] : p.get<Formations>().plans) answer.formationList.push_back(plan);
    return answer;
  });
  answer<FormatWeaponReq>([](Player& p, auto& m) {
    constexpr std::int32_t most = 5;
    // The checks stand before the assignment below, which would create a plan under whatever
    // number was sent.
    if (m.formation.id < 1 || m.formation.id > most) refuse(Code::Impossible);
    checkName(m.formation.name);
    checkLineUp(p, m.formation);
    did(p, Deed::FormationSaved);
    return FormatWeaponRsp{p.get<Formations>().plans[m.formation.id] = m.formation};
  });
  answer<FormationRenameReq>([](Player& p, auto& m) {
    checkName(m.name);
    p.get<Formations>().plans.at(m.idx).name = m.name;
    return FormationRenameRsp{m.idx, m.name};
  });
  answer<WeaponDefInfoReq>([](Player& p, auto& m) {
    // Looking up a defence that was never set adds an empty one, and the answer is then empty too.
    const auto& defence = p.get<Formations>().defences[m.mapId == 0 ? 0 : 1];
    return WeaponDefInfoRsp{
        m.mapId, 0, defence.unitList, defence.generalUnitList, defence.shipIndex, defence.ammoInfo};
  });
  answer<SetDefWeaponReq>([](Player& p, auto& m) {
    checkLineUp(p, {.unitList = m.unitList,
                    .shipIndex = m.shipIndex,
                    .generalUnitList = m.generalUnitList,
                    .ammoInfo = m.ammoInfo});
    // All maps but 0 share one defence, yet the answer repeats the map id as it was sent.
    p.get<Formations>().defences[m.mapId == 0 ? 0 : 1] = m;
    did(p, Deed::DefenceSet);
    return SetDefWeaponRsp{m.mapId, 0, m.unitList, m.generalUnitList, m.shipIndex, m.ammoInfo};
  });
});

}  // namespace server
