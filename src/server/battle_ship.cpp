#include "kite/rule/battle_ship.h"

#include "server/answer.h"
#include "server/ship.h"

namespace server {

const Feature battleShip([] {
  answer<ShipFleetInfoReq>([](Player& p, auto& m) {
    return ShipFleetInfoRsp{m.shipIdx, p.get<Fleet>().warships};
  });
  echo<ShipFleetWarShipQueueReq, ShipFleetWarShipQueueRsp>();
});

}  // namespace server
