#include "kite/message/formation.h"

#include "server/answer.h"

namespace server {

// Plans by number, and line-ups by map.
struct Formations {
  std::map<std::int32_t, WeaponFormation> plans;
  std::map<std::int32_t, SetDefWeaponReq> defences;
};

const Feature formation([] {
  answer<WeaponFormationReq>([](Player& p, auto&) {
    WeaponFormationRsp answer;
    for (const auto& [id, plan] : p.get<Formations>().plans) answer.formationList.push_back(plan);
    return answer;
  });
  answer<FormatWeaponReq>([](Player& p, auto& m) {
    constexpr std::int32_t most = 20;
    if (m.formation.id < 1 || m.formation.id > most) refuse(Code::Impossible);
    return FormatWeaponRsp{p.get<Formations>().plans[m.formation.id] = m.formation};
  });
  answer<FormationRenameReq>([](Player& p, auto& m) {
    p.get<Formations>().plans.at(m.idx).name = m.name;
    return FormationRenameRsp{m.idx, m.name};
  });
  answer<WeaponDefInfoReq>([](Player& p, auto& m) {
    const auto& defence = p.get<Formations>().defences[m.mapId == 0 ? 0 : 1];
    return WeaponDefInfoRsp{
        m.mapId, 0, defence.unitList, defence.generalUnitList, defence.shipIndex, defence.ammoInfo};
  });
  answer<SetDefWeaponReq>([](Player& p, auto& m) {
    p.get<Formations>().defences[m.mapId == 0 ? 0 : 1] = m;
    return SetDefWeaponRsp{m.mapId, 0, m.unitList, m.generalUnitList, m.shipIndex, m.ammoInfo};
  });
});

}  // namespace server
