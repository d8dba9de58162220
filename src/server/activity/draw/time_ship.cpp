#include "kite/message/activity/services.h"
#include "kite/rule/activity/draw/assembly.h"
#include "server/activity/run.h"
#include "server/activity/tokens.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/pay.h"
#include "server/ship/ship.h"

// The time ship: its points, its parts, and the carrier that is given for them.
namespace server {
namespace {

const std::string points = "token" + std::to_string(timePoint);

const RulesRow ship(timeShip,
                    {.prepare =
                         [](Run& run) {
                           run.state.setParam(3, tokensHeld(run, timePoint));
                           for (const auto& part : timeShipParts(run.state))
                             run.state.put(part.id).value = owned(run.p, NeedKind::Item, part.id);
                         },
                     .drawn = [](Run& run, auto&, auto& answer) { run.add(points, answer.wuZi); }});

// The new carrier keeps the level, the refits and the equipment of the old one, as far as it has
// room for them.
ShipData refounded(Player& p, const Carrier& old, const HangMuCfg& row) {
  ShipData& ship = p.get<Fleet>().ships.at(old.data.index);
  const ShipData fresh = newShip(row);
  ship.id = fresh.id;
  ship.grade = fresh.grade;
  ship.resetExp = 0;
  ship.qualityList = fresh.qualityList;
  for (auto& quality : ship.qualityList)
    for (const auto& former : old.data.qualityList)
      if (former.proId == quality.proId) quality.gaizaoValue = former.gaizaoValue;
  ship.level = std::clamp(ship.level, 1, row.gaijin_max);
  for (; std::ssize(ship.weaponList) > row.jinengshangxian; ship.weaponList.pop_back())
    give(p, ship.weaponList.back(), 1);
  p.get<Fleet>().offers.erase(ship.index);
  return ship;
}

const Feature trade([] {
  answer<ActTimeShipPurchaseReq>([](Player& p, auto& m) {
    Run run(p, m.id);
    const auto* row = config<HangMuCfg>().find(timeCarrier(run.state));
    const auto old = carrierAtHome(p, m.shipIndex);
    if (m.id != timeShip || !row || old.data.id == row->id) refuse(Code::Impossible);
    run.take(timeShipParts(run.state));
    p.push(ShipDataNotify{{refounded(p, old, *row)}});
    tellAgain(p, m.id);
    return ActTimeShipPurchaseRsp{};
  });
});

}  // namespace
}  // namespace server
