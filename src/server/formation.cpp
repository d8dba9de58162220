/*
 * Keeps the line-ups a player saves: numbered plans, and defences for the maps. Both are run
 * through checkLineUp before they are stored, so a player can save only what he has at that
 * moment. Nothing is set aside for them, and the units may be gone later.
 */
#include "kite/message/formation.h"

#include "server/answer.h"
#include "server/fight.h"

namespace server {

// Plans by number, and line-ups by map.
struct Formations {
  // Keys run from 1 to 5, as FormatWeaponReq admits no others.
  std::map<std::int32_t, WeaponFormation> plans;
  std::map<std::int32_t, SetDefWeaponReq> defences;
};

static void checkName(const std::string& name) {
  constexpr std::size_t longest = 128;  // bytes
  // The limit counts bytes, so of characters that take three bytes each, 42 fit.
  if (name.size() > longest) refuse(Code::Impossible);
}

const Feature formation([] {
  answer<WeaponFormationReq>([](Player& p, auto&) {
    WeaponFormationRsp answer;
    for (const auto& [id, plan] : p.get<Formations>().plans) answer.formationList.push_back(plan);
    return answer;
  });
  answer<FormatWeaponReq>([](Player& p, auto& m) {
    constexpr std::int32_t most = 5;
    if (m.formation.id < 1 || m.formation.id > most) refuse(Code::Impossible);
    checkName(m.formation.name);
    checkLineUp(p, m.formation);
    return FormatWeaponRsp{p.get<Formations>().plans[m.formation.id] = m.formation};
  });
  answer<FormationRenameReq>([](Player& p, auto& m) {
    checkName(m.name);
    // Only a saved plan can be renamed: at() throws for other numbers, where [] would add an empty
    // plan.
    p.get<Formations>().plans.at(m.idx).name = m.name;
    return FormationRenameRsp{m.idx, m.name};
  });
  answer<WeaponDefInfoReq>([](Player& p, auto& m) {
    // All maps other than 0 share one defence, so 3 and 7 give the same line-up. Before one is
    // set, this creates an empty one.
    const auto& defence = p.get<Formations>().defences[m.mapId == 0 ? 0 : 1];
    return WeaponDefInfoRsp{
        m.mapId, 0, defence.unitList, defence.generalUnitList, defence.shipIndex, defence.ammoInfo};
  });
  answer<SetDefWeaponReq>([](Player& p, auto& m) {
    checkLineUp(p, {.unitList = m.unitList,
                    .shipIndex = m.shipIndex,
                    .generalUnitList = m.generalUnitList,
                    .ammoInfo = m.ammoInfo});
    p.get<Formations>().defences[m.mapId == 0 ? 0 : 1] = m;
    return SetDefWeaponRsp{m.mapId, 0, m.unitList, m.generalUnitList, m.shipIndex, m.ammoInfo};
  });
});

}  // namespace server
