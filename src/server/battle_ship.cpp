/*
 * Places, merges, breaks up and builds a player's warships. They lie in one list, Fleet::warships,
 * where shipIdx and index together name a place and shipIdx 0 is the depot. The handlers change
 * that list directly, and the changed<Fleet> hook compares it with its former state and pushes the
 * difference. A production takes its queue from 0 through running to finished, moved on by an
 * order, and the new ship enters the depot only when the player collects it.
 */
#include "kite/rule/battle_ship.h"

#include "kite/rule/item.h"
#include "kite/rule/role.h"
#include "server/answer.h"
#include "server/bag.h"
#include "server/orders.h"
#include "server/pay.h"
#include "server/ship.h"

namespace server {
namespace {

constexpr std::int32_t depot = 0;
constexpr std::int32_t running = 1, finished = 2;  // states of a production

auto at(std::int32_t shipIdx, std::int32_t index) {
  return [=](const WarShipInfo& ship) { return ship.shipIdx == shipIdx && ship.index == index; };
}

// The pointer goes into the list and is void once a ship is added or erased.
WarShipInfo* find(Player& p, std::int32_t shipIdx, std::int32_t index) {
  auto& ships = p.get<Fleet>().warships;
  const auto found = std::find_if(ships.begin(), ships.end(), at(shipIdx, index));
  return found == ships.end() ? nullptr : &*found;
}

WarShipInfo& held(Player& p, std::int32_t shipIdx, std::int32_t index) {
  auto* ship = find(p, shipIdx, index);
  if (!ship) refuse(Code::Impossible);
  return *ship;
}

// Takes the lowest free place, counted from 1: with 1, 2 and 4 taken it gets 3. It changes the
// ship's place alone, so a new ship still has to be added to the list.
void toDepot(Player& p, WarShipInfo& ship) {
  std::int32_t free = 1;
  while (find(p, depot, free)) ++free;
  ship.shipIdx = depot;
  ship.index = free;
}

WarShips lying(Player& p, bool inDepot) {
  auto ships = p.get<Fleet>().warships;
  std::erase_if(ships, [=](auto& ship) { return (ship.shipIdx == depot) != inDepot; });
  return ships;
}

const ZhanjianCfg& rowOf(std::int32_t id) {
  const auto* row = config<ZhanjianCfg>().find(id);
  if (!row) refuse(Code::Impossible);
  return *row;
}

// The best that can be made of what is put in.
const ZhanjianCfg* productOf(const ShipFleetWarShipProduceReq& order) {
  // Each row whose four costs are covered replaces the one before, so the last such row of the
  // table wins; null if there is none.
  const ZhanjianCfg* best = nullptr;
  for (const auto& row : config<ZhanjianCfg>()) {
    const auto& price = row.zaojia;
    if (order.baoShi >= price.baoShi && order.tong >= price.tong && order.tie >= price.tie &&
        order.you >= price.you) {
      best = &row;
    }
  }
  return best;
}

ShipFleetWarShipQueueRsp queuesOf(Player& p) {
  ShipFleetWarShipQueueRsp answer;
  for (const auto& [idx, queue] : p.get<Fleet>().queues) answer.warShipPrdList.push_back(queue);
  return answer;
}

// Two of a kind and level become one of the next.
bool raise(Player& p, std::int32_t shipIdx, std::int32_t index) {
  // A copy, since erasing the other ship moves the entries behind it; that is also why the raised
  // ship is looked up again by place.
  const auto ship = held(p, shipIdx, index);
  // The length of lvluprate is the highest level: with 5 entries a ship stops at 5.
  if (std::size_t(ship.lv) >= rowOf(ship.id).lvluprate.size()) return false;
  auto& ships = p.get<Fleet>().warships;
  const auto other = std::find_if(ships.begin(), ships.end(), [&](auto& each) {
    return each.shipIdx == depot && each.id == ship.id && each.lv == ship.lv &&
           !at(shipIdx, index)(each);
  });
  if (other == ships.end()) return false;
  ships.erase(other);
  ++held(p, shipIdx, index).lv;
  return true;
}

}  // namespace

const Feature battleShip([] {
  // Ships are compared by place. One that moves is reported as deleted from its old place, if that
  // is now empty, and as changed at its new one.
  changed<Fleet>([](Player& p, const Fleet& before) {
    ShipFleetWarShipNotify change;
    for (const auto& ship : before.warships)
      if (!find(p, ship.shipIdx, ship.index)) change.delWarShipList.push_back(ship);
    for (const auto& ship : p.get<Fleet>().warships) {
      const auto was = std::find_if(before.warships.begin(), before.warships.end(),
                                    at(ship.shipIdx, ship.index));
      if (was == before.warships.end() || !sameFields(*was, ship))
        change.warShipList.push_back(ship);
    }
    if (!change.delWarShipList.empty() || !change.warShipList.empty()) p.push(change);
  });
  answer<ShipFleetInfoReq>([](Player& p, auto&) { return ShipFleetInfoRsp{0, lying(p, false)}; });
  answer<ShipFleetDepotInfoReq>(
      [](Player& p, auto&) { return ShipFleetDepotInfoRsp{lying(p, true)}; });

  answer<ShipFleetUsedWarShipReq>([](Player& p, auto& m) {
    auto* before = find(p, m.shipIdx, m.idx);
    if (m.opType == 1) {
      auto& ship = held(p, m.oldShipIdx, m.oldIdx);
      if (!p.get<Fleet>().ships.contains(m.shipIdx) || rowOf(ship.id).caowei != m.idx)
        refuse(Code::Impossible);
      // The one in the way leaves first, or two ships would share the place. If it is the same
      // ship, the next lines simply put it back.
      if (before) toDepot(p, *before);
      ship.shipIdx = m.shipIdx;
      ship.index = m.idx;
    } else {
      toDepot(p, held(p, m.shipIdx, m.idx));
    }
    return ShipFleetUsedWarShipRsp{m.opType};
  });
  answer<ShipFleetWarShipUpgradeReq>([](Player& p, auto& m) {
    // The first step must succeed; with opeType 1 more follow until no equal ship is left in the
    // depot or the level is at its top.
    if (!raise(p, m.shipIdx, m.idx)) refuse(Code::Impossible);
    while (m.opeType == 1 && raise(p, m.shipIdx, m.idx)) {
    }
    const auto& ship = held(p, m.shipIdx, m.idx);
    return ShipFleetWarShipUpgradeRsp{ship.id, ship.lv, m.opeType};
  });
  answer<ShipFleetWarShipDecomposeReq>([](Player& p, auto& m) {
    const auto among = [](const auto& list, std::int32_t value) {
      return std::find(list.begin(), list.end(), value) != list.end();
    };
    // erase_if tests each ship exactly once, so its parts are given once. Both lists must match,
    // so an empty one breaks up nothing.
    std::erase_if(p.get<Fleet>().warships, [&](auto& ship) {
      const auto& row = rowOf(ship.id);
      if (ship.shipIdx != depot || !among(m.colorList, row.pinzhi) || !among(m.typeList, row.type))
        return false;
      for (const auto& [id, count] : row.fenjie) give(p, id, count);
      return true;
    });
    return ShipFleetWarShipDecomposeRsp{};
  });

  // The client hears of each change of its queues by their whole list.
  orderKind(TimerKind::WarShip, {[](Player& p, const Order& order) {
                                   p.get<Fleet>().queues[order.place].state = finished;
                                 },
                                 [](Player& p, const Order&, Change) { p.push(queuesOf(p)); }});
  answer<ShipFleetWarShipQueueReq>([](Player& p, auto&) { return queuesOf(p); });
  answer<ShipFleetWarShipProduceReq>([](Player& p, auto& m) {
    const auto* product = productOf(m);
    auto& queue = p.get<Fleet>().queues[m.prdIdx];
    if (!product || queue.state != 0 || m.prdIdx < 1 || m.prdIdx > commonCfg("zhanjianbuild"))
      refuse(Code::Impossible);
    using namespace GameDef;
    // What was put in is paid in full, even beyond the price of the row chosen.
    pay(p, needsOf({{ITEM_GEM, m.baoShi},
                    {ITEM_COPPER, m.tong},
                    {ITEM_IRON, m.tie},
                    {ITEM_PETROLEUM, m.you}}));
    queue = {m.prdIdx, running, std::int64_t(p.world.now) + product->time, product->id};
    begin(p, {.kind = std::int32_t(TimerKind::WarShip), .place = m.prdIdx, .total = product->time});
    return ShipFleetWarShipProduceRsp{};
  });
  answer<ShipFleetWarShipSpeedReq>([](Player& p, auto& m) {
    finishNow(p, orderAt(p, TimerKind::WarShip, m.idx));
    return ShipFleetWarShipSpeedRsp{m.idx, std::int64_t(p.world.now)};
  });
  answer<ShipFleetWarShipFinishReq>([](Player& p, auto& m) {
    auto& queue = p.get<Fleet>().queues.at(m.idx);
    if (queue.state != finished) refuse(Code::Impossible);
    queue.state = 0;
    // Not in the list yet while toDepot looks for a place, so it can't stand in its own way.
    WarShipInfo made{.id = queue.warShipCfgId};
    toDepot(p, made);
    p.get<Fleet>().warships.push_back(made);
    return ShipFleetWarShipFinishRsp{m.idx, made.id};
  });
});

}  // namespace server
