/*
 * Ties a player's prosperity to their power and unit bonuses, and answers the requests to raise
 * its level and to buy back lost points. A recovery is priced from the points already repaired, so
 * each one adds to Repairs, which the login record reports and the day's turn sets back to zero.
 * Requests with a map id are handed to that map's own repair instead.
 */
#include "kite/rule/commander/prosperity.h"

#include "kite/message/commander/commander.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/commander/commander.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/armory/unit_bonus.h"
#include "server/build/base.h"
#include "server/pay.h"
#include "server/world/map_war.h"

namespace server {

struct Repairs {
  std::int64_t points = 0;  // since the last midnight; they make the next ones dearer
};

namespace {

// Gives 0 when the base has no building of the type; two of them at levels 3 and 5 give 5.
std::int64_t highestBuilding(Player& p, std::int32_t type) {
  std::int32_t highest = 0;
  for (const auto& [id, building] : p.read<Base>().buildings)
    if (building.type == type) highest = std::max(highest, building.lv);
  return highest;
}

}  // namespace

const Feature prosperity([] {
  // setFanRong VALUE: prosperity, as after a raid
  command("setFanRong",
          [](Player& p, auto& words) { setProsperity(p.role, words.number(0), p.role.fanRongLv); });
  addsPower([](const State& role) {
    const auto* row = config<FanRongDuLvLCfg>().find(std::int32_t(role.get<Role>().fanRongLv));
    return row ? powerOf(row->shuxing) : 0;
  });
  addsToUnits([](const State& role, auto&, auto& sum) { addProsperity(sum, role.get<Role>()); });
  atLogin(
      [](Player& p, PlayerLoginRes& record) { record.fangrongXiuli = p.read<Repairs>().points; });
  answer<ProsperActivateReq>([](Player& p, auto& m) {
    const auto level = [&](std::int32_t type) { return highestBuilding(p, type); };
    // Levels go up one at a time: at level 4 only a request for 5 gets past this test.
    if (m.lv != p.role.fanRongLv + 1 || !canActivateProsperity(m.lv, p.role, level))
      refuse(Code::Impossible);
    setProsperity(p.role, p.role.fanRong, m.lv);
    return ProsperActivateRsp{m.lv};
  });
  answer<ProsperRecoverReq>([](Player& p, auto& m) {
    if (m.mapId != 0) {
      const auto& repair = mapWarOn(m.mapId).repair;
      if (!repair) refuse(Code::Impossible);
      repair(p, m);
      return ProsperRecoverRsp{p.read<Repairs>().points};
    }
    auto& repairs = p.get<Repairs>();
    const auto lost = recovery(p.role.fanRong, p.role.fanRongMax, repairs.points);
    if (lost.points == 0) refuse(Code::Impossible);
    // Type 1 pays in gold, and every other value pays in gems.
    pay(p, needsOf({m.type == 1 ? ItemCount{GameDef::ITEM_GOLD, lost.gold}
                                : ItemCount{GameDef::ITEM_GEM, lost.gems}}));
    setProsperity(p.role, p.role.fanRong + lost.points, p.role.fanRongLv);
    // Added after the price was worked out, so a recovery makes only the later ones dearer.
    repairs.points += lost.points;
    return ProsperRecoverRsp{repairs.points};
  });
  due("day", [](Player& p, auto) {
    constexpr std::int32_t pricesFall = 100;
    // The exchange clears the points and tells whether there were any, so only players whose price
    // falls get the notice.
    if (std::exchange(p.get<Repairs>().points, 0) > 0) p.push(TimeTriggerNotify{pricesFall});
  });
});

}  // namespace server
