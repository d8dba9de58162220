/*
 * Keeps a player's warships, which lie in the depot or in the slots of carriers, and the queues
 * that build them. A ship is known by its place, the pair of shipIdx and index, so no two ships
 * may share one; mount and toDepot see to that. After a change of the fleet, the places before and
 * after are compared and the differences pushed. A queue goes from idle (0) to running, to
 * finished when its order ends, and back to idle when the ship is collected.
 */
#include "kite/rule/ship/battle_ship.h"

#include "kite/rule/bag/item.h"
#include "kite/rule/common.h"
#include "server/answer.h"
#include "server/armory/orders.h"
#include "server/bag/bag.h"
#include "server/deeds.h"
#include "server/pay.h"
#include "server/rows.h"
#include "server/ship/ship.h"

namespace server {

// What the player's docks have built.
struct Launches {
  // Each kind once, in the order of its first launch.
  std::vector<std::int32_t> kinds;
  // The oldest comes first, and noteLaunch keeps at most logLength of them.
  std::vector<WarShipLog> latest;
};

namespace {

constexpr std::size_t logLength = 6;
// The shipIdx of ships that are on no carrier.
constexpr std::int32_t depot = 0;
constexpr std::int32_t running = 1, finished = 2;  // states of a production

auto at(std::int32_t shipIdx, std::int32_t index) {
  return [=](const WarShipInfo& ship) { return ship.shipIdx == shipIdx && ship.index == index; };
}

// The pointer leads into the fleet's vector, so it holds only until a ship is added or erased.
// Moving ships between places leaves it valid.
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

void toDepot(Player& p, WarShipInfo& ship) {
  // Takes the lowest free number from 1 on: with 1, 2 and 4 taken, the ship gets 3.
  std::int32_t free = 1;
  while (find(p, depot, free)) ++free;
  ship.shipIdx = depot;
  ship.index = free;
}

WarShips lying(Player& p, bool inDepot) {
  // A copy, so callers can move the real ships while they go through it.
  auto ships = p.read<Fleet>().warships;
  std::erase_if(ships, [=](auto& ship) { return (ship.shipIdx == depot) != inDepot; });
  return ships;
}

const ZhanjianCfg& rowOf(std::int32_t id) { return requiredRow<ZhanjianCfg>(id); }

// The dearest that can be made of what is put in.
const ZhanjianCfg* productOf(const ShipFleetWarShipProduceReq& order) {
  const auto total = [](const auto& price) {
    return price.baoShi + price.tong + price.tie + price.you;
  };
  const ZhanjianCfg* best = nullptr;
  for (const auto& row : config<ZhanjianCfg>()) {
    const auto& price = row.zaojia;
    const bool isPaid = order.baoShi >= price.baoShi && order.tong >= price.tong &&
                        order.tie >= price.tie && order.you >= price.you;
    // Among rows that are fully covered the highest plain sum of the four resources wins, and the
    // earlier row wins a tie. If rows of 100 and 180 are both covered, the one of 180 is built.
    if (isPaid && (!best || total(price) > total(best->zaojia))) best = &row;
  }
  return best;
}

// Into the slot of its kind; what was there goes into the depot. Carriers that are away keep
// theirs.
void mount(Player& p, WarShipInfo& ship, std::int32_t shipIdx) {
  // Both carriers are checked before anything moves: the one that receives the ship and the one
  // that would lose it.
  carrierAtHome(p, shipIdx);
  if (ship.shipIdx != depot) carrierAtHome(p, ship.shipIdx);
  const auto slot = rowOf(ship.id).caowei;
  // The slot is cleared first, or two ships would share a place. A ship coming from the depot
  // still holds its number meanwhile, so the one it replaces gets another.
  if (auto* before = find(p, shipIdx, slot)) toDepot(p, *before);
  ship.shipIdx = shipIdx;
  ship.index = slot;
}

void fillSlots(Player& p, std::int32_t shipIdx) {
  auto waiting = lying(p, true);
  // Best first, by pinzhi, then level, then id, so the first ship that fits an empty slot is the
  // best one for it.
  std::ranges::stable_sort(waiting, std::greater(), [](auto& ship) {
    return std::tuple(rowOf(ship.id).pinzhi, ship.lv, ship.id);
  });
  // Only empty slots are filled, so nothing returns to the depot and the numbers in the copied
  // list stay right.
  for (const auto& ship : waiting)
    if (!find(p, shipIdx, rowOf(ship.id).caowei)) mount(p, held(p, depot, ship.index), shipIdx);
}

void noteLaunch(Player& p, std::int32_t id) {
  auto& [kinds, latest] = p.get<Launches>();
  // The client gets the list of kinds only when a new one joins it.
  if (std::ranges::count(kinds, id) == 0) {
    kinds.push_back(id);
    p.push(ShipFleetOwnIdRsp{kinds});
  }
  latest.push_back({std::int64_t(p.world.now), id});
  if (latest.size() > logLength) latest.erase(latest.begin());
}

ShipFleetWarShipQueueRsp queuesOf(Player& p) {
  ShipFleetWarShipQueueRsp answer;
  for (const auto& [idx, queue] : p.read<Fleet>().queues) answer.warShipPrdList.push_back(queue);
  return answer;
}

// Two of a kind and level become one of the next.
bool raise(Player& p, std::int32_t shipIdx, std::int32_t index) {
  // A copy on purpose: the erase below shifts the ships in the vector, and a reference could then
  // show another one. The ship is looked up again by its place for the same reason.
  const auto ship = held(p, shipIdx, index);
  // The number of entries in lvluprate is the last level: with 5 entries, level 4 can still become
  // 5, but 5 goes no further.
  if (std::size_t(ship.lv) >= rowOf(ship.id).lvluprate.size()) return false;
  auto& ships = p.get<Fleet>().warships;
  // The ship used up has to lie in the depot, so mounted ones are not consumed. The last condition
  // keeps a depot ship from being its own partner.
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

void takeOffWarships(Player& p, std::int32_t index) {
  for (auto& ship : p.get<Fleet>().warships)
    if (ship.shipIdx == index) toDepot(p, ship);
}

const Feature battleShip([] {
  changed<Fleet>([](Player& p, const Fleet& before) {
    ShipFleetWarShipNotify change;
    // Ships are compared by place, so one that moved from depot 1 to an empty slot is reported as
    // deleted there and as new in the slot. A place that merely changed its ship appears in the
    // second list alone.
    for (const auto& ship : before.warships)
      if (!find(p, ship.shipIdx, ship.index)) change.delWarShipList.push_back(ship);
    for (const auto& ship : p.read<Fleet>().warships) {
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
    carrierAtHome(p, m.shipIdx);
    if (m.opType == 1) {
      auto& ship = held(p, m.oldShipIdx, m.oldIdx);
      // mount picks the slot by the ship's kind, so a request for another slot is refused rather
      // than redirected.
      if (rowOf(ship.id).caowei != m.idx) refuse(Code::Impossible);
      mount(p, ship, m.shipIdx);
    } else {
      toDepot(p, held(p, m.shipIdx, m.idx));
    }
    return ShipFleetUsedWarShipRsp{m.opType};
  });
  answer<ShipFleetQuickTakeOffReq>([](Player& p, auto& m) {
    carrierAtHome(p, m.shipIdx);
    m.opType == std::int32_t(AllSlots::TakeOff) ? takeOffWarships(p, m.shipIdx)
                                                : fillSlots(p, m.shipIdx);
    return ShipFleetQuickTakeOffRsp{m.opType};
  });
  answer<ShipFleetUseFormulaReq>([](Player& p, auto& m) {
    // All are found before the first moves, because places that it leaves are taken again.
    std::vector<WarShipInfo*> members;
    for (const auto& [shipIdx, index] : m.locShifts) members.push_back(&held(p, shipIdx, index));
    // The pointers stay valid, as mount changes places but never the size of the vector.
    for (auto* ship : members) mount(p, *ship, m.shipIdx);
    return ShipFleetUseFormulaRsp{};
  });
  answer<ShipFleetWarShipUpgradeReq>([](Player& p, auto& m) {
    if (m.shipIdx != depot) carrierAtHome(p, m.shipIdx);
    // The first step has to succeed; with opeType 1 further ones follow until no partner is left
    // or the last level is reached. Spare ships are not merged with each other: three spares of
    // level 1 raise a ship of level 1 only to 2.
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
    std::erase_if(p.get<Fleet>().warships, [&](auto& ship) {
      const auto& row = rowOf(ship.id);
      // A ship has to match both lists, so an empty list selects nothing. Mounted ships are kept.
      if (ship.shipIdx != depot || !among(m.colorList, row.pinzhi) || !among(m.typeList, row.type))
        return false;
      for (const auto& [id, count] : row.fenjie) give(p, id, count);
      return true;
    });
    return ShipFleetWarShipDecomposeRsp{};
  });
});

const Feature shipyard([] {
  // The client hears of each change of its queues by their whole list.
  orderKind(TimerKind::WarShip, {[](Player& p, const Order& order) {
                                   // The place of the order is the key of the queue. The ship
                                   // itself is made only when the player collects it.
                                   p.get<Fleet>().queues[order.place].state = finished;
                                 },
                                 [](Player& p, const Order&, Change) { p.push(queuesOf(p)); }});
  answer<ShipFleetWarShipQueueReq>([](Player& p, auto&) { return queuesOf(p); });
  answer<ShipFleetWarShipProduceReq>([](Player& p, auto& m) {
    const auto* product = productOf(m);
    auto& queue = p.get<Fleet>().queues[m.prdIdx];
    // A finished queue is refused as well until its ship has been collected.
    if (!product || queue.state != 0 || m.prdIdx < 1 || m.prdIdx > commonCfg("zhanjianbuild"))
      refuse(Code::Impossible);
    using namespace GameDef;
    // All that was put in is paid, even where the product costs less.
    pay(p, needsOf({{ITEM_GEM, m.baoShi},
                    {ITEM_COPPER, m.tong},
                    {ITEM_IRON, m.tie},
                    {ITEM_PETROLEUM, m.you}}));
    // The queue holds the end time for the client, while the order started below brings the actual
    // finish; both use the product's time.
    queue = {m.prdIdx, running, std::int64_t(p.world.now) + product->time, product->id};
    begin(p, {.kind = std::int32_t(TimerKind::WarShip), .place = m.prdIdx, .total = product->time});
    return ShipFleetWarShipProduceRsp{};
  });
  answer<ShipFleetWarShipSpeedReq>([](Player& p, auto& m) {
    finishNow(p, orderAt(p, TimerKind::WarShip, m.idx));
    return ShipFleetWarShipSpeedRsp{m.idx, std::int64_t(p.world.now)};
  });
  answer<ShipFleetWarShipFinishReq>([](Player& p, auto& m) {
    auto& queue = required(p.get<Fleet>().queues, m.idx);
    if (queue.state != finished) refuse(Code::Impossible);
    queue.state = 0;
    WarShipInfo made{.id = queue.warShipCfgId};
    // The new ship gets its free depot number before it joins the fleet, so it never shares a
    // place with another.
    toDepot(p, made);
    p.get<Fleet>().warships.push_back(made);
    did(p, Deed::WarshipBuilt, 1, made.id);
    noteLaunch(p, made.id);
    return ShipFleetWarShipFinishRsp{m.idx, made.id};
  });
  answer<ShipFleetOwnIdReq>(
      [](Player& p, auto&) { return ShipFleetOwnIdRsp{p.read<Launches>().kinds}; });
  answer<ShipFleetPrdLogReq>(
      [](Player& p, auto& m) { return ShipFleetPrdLogRsp{m.cate, p.get<Launches>().latest}; });
});

}  // namespace server
