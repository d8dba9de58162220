/*
 * Shows a player's points and parts, adds up the points that draws bring, and trades a carrier for
 * the one that the activity's state names. The trade looks up that carrier and checks the request
 * before it takes the parts. Then it replaces the ship in its slot, pushes the new one to the
 * player and tells the activity again.
 */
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

ShipData trade(Player& p, std::int32_t index, const HangMuCfg& row) {
  // tradedFor reads the old ship before exchange overwrites the slot, so the old weapon list
  // survives in pieces.
  ShipData& ship = p.get<Fleet>().ships.at(index);
  const auto pieces = std::exchange(ship, tradedFor(row, ship)).weaponList;
  // Weapons that have no place on the new ship go to the player: of four, with room for three, the
  // last one is given.
  for (auto at = ship.weaponList.size(); at < pieces.size(); ++at) give(p, pieces[at], 1);
  p.get<Fleet>().offers.erase(index);
  return ship;
}

const Feature trading([] {
  answer<ActTimeShipPurchaseReq>([](Player& p, auto& m) {
    Run run(p, m.id);
    const auto* row = config<HangMuCfg>().find(timeCarrier(run.state));
    const auto old = carrierAtHome(p, m.shipIndex);
    if (m.id != timeShip || !row || old.data.id == row->id) refuse(Code::Impossible);
    run.take(timeShipParts(run.state));
    p.push(ShipDataNotify{{trade(p, m.shipIndex, *row)}});
    tellAgain(p, m.id);
    return ActTimeShipPurchaseRsp{};
  });
});

}  // namespace
}  // namespace server
