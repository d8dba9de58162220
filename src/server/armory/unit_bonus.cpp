#include "server/armory/unit_bonus.h"

#include "kite/message/armory/armory.h"
#include "kite/rule/campaign/fight.h"
#include "server/answer.h"
#include "server/armory/armory.h"

namespace server {
namespace {

std::vector<BonusSource>& sources() {
  static std::vector<BonusSource> all;
  return all;
}

// The power of a single unit, with the bonuses that it has in any troop.
std::int64_t unitPower(const WuQiCfg& unit, const State& role) {
  return std::llround(squadOf({}, unit, bonusesFor(unit, role)).strength);
}

WeaponPowerListRsp powerList(const Player& p) {
  WeaponPowerListRsp list;
  for (const auto& unit : config<WuQiCfg>())
    list.weaponPowerList.push_back({unit.id, unitPower(unit, p.state()), unit.zaizhong});
  return list;
}

}  // namespace

void addsToUnits(BonusSource source) { sources().push_back(std::move(source)); }
const std::vector<BonusSource>& bonusSources() { return sources(); }

PropertySum bonusesFor(const WuQiCfg& unit, const State& role, const WeaponFormation& troop) {
  PropertySum sum(unit);
  for (const auto& source : sources()) source(role, troop, sum);
  return sum;
}

const Feature unitPowers([] {
  addsPower([](const State& role) {
    std::int64_t power = 0;
    const auto& armory = role.get<Armory>();
    for (const auto* units : {&armory.stock, &armory.away})
      for (const auto& [id, amount] : *units)
        if (const auto* unit = config<WuQiCfg>().find(id)) power += unitPower(*unit, role) * amount;
    return power;
  });
  answer<WeaponPowerListReq>([](Player& p, auto&) { return powerList(p); });
  // Whatever strengthens units shows in the player's power.
  changed<Role>([](Player& p, const Role& before) {
    if (p.role.zhanDouLi != before.zhanDouLi) p.push(powerList(p));
  });
});

}  // namespace server
