/*
 * Keeps a player's buildings and lets the mines among them deliver. A request to build or upgrade
 * checks the rules, pays and begins an order; when the order is done, `finished` raises the level
 * and `changed` tells the client. The stored records hold type, level and breakthrough state,
 * while the running time is merged in from the order whenever a record goes out. Mining runs apart
 * from this on the "mines" timer, which a login starts and each delivery sets again.
 */
#include "server/build/base.h"

#include <algorithm>

#include "kite/core/find.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "kite/rule/build/storage_buff.h"
#include "kite/rule/commander/prosperity.h"
#include "kite/rule/role/edition.h"
#include "server/answer.h"
#include "server/armory/orders.h"
#include "server/bag/bag.h"
#include "server/commander/breakthroughs.h"
#include "server/commander/commander.h"
#include "server/deeds.h"
#include "server/login/language.h"
#include "server/main/absence.h"
#include "server/pay.h"
#include "server/role/payback.h"
#include "server/role/safe_lock.h"
#include "server/rows.h"

namespace server {
namespace {

constexpr std::int32_t firstLot = 208;

// The highest level at which a mine on each lot was torn down.
struct FormerMines {
  // From lot to level. An entry outlives the rebuilding of the mine, so that levels reached before
  // don't count as a deed twice.
  std::map<std::int32_t, std::int32_t> levels;
};

// Fills in a copy, so that the order's times reach the reader but not the stored base. Without an
// order the record goes out as it is stored.
BuildingRecord recordOf(Player& p, std::int32_t id) {
  auto record = required(p.read<Base>().buildings, id);
  if (ordersOf(p, TimerKind::Building, id) > 0) {
    const auto& order = orderAt(p, TimerKind::Building, id);
    record.leftTime = order.timeLeft(p.world);
    record.totalTime = order.total;
    record.isHelped = order.helped;
  }
  return record;
}

std::vector<BuildingRecord> allRecords(Player& p) {
  std::vector<BuildingRecord> records;
  // The loop walks its own copy of the base, which the range-for keeps alive until it ends.
  for (const auto& [id, building] : Base(p.read<Base>()).buildings)
    records.push_back(recordOf(p, id));
  return records;
}

// Places that the control center has opened since; they wait to be built on.
std::vector<std::int32_t> openPlaces(Base& base) {
  // `at` throws without a control center, so `first` puts one in before it calls this.
  const auto level = base.buildings.at(ControlCentre).lv;
  std::vector<std::int32_t> opened;
  for (const auto& place : config<JianZhuCfg>()) {
    if (place.lv_1 > level || base.buildings.contains(place.id)) continue;
    // Entering the place here keeps a second call from returning it again, so a caller has to pass
    // on what it gets.
    base.buildings[place.id] = {.id = place.id, .type = place.type};
    opened.push_back(place.id);
  }
  return opened;
}

// After a breakthrough order the level stays as it is, and `isTuPo` remains Running until
// BuildTupoReq turns it to Done.
void finished(Player& p, const Order& order) {
  auto& building = p.get<Base>().buildings.at(order.place);
  if (building.isTuPo == Running) return;  // a breakthrough waits for the player
  ++building.lv;
  // A mine that is built again counts from where the former one stood.
  const auto& former = p.read<FormerMines>().levels;
  // If a mine of level 10 was torn down, the new one counts as a deed from level 11 on. Prosperity
  // is gained at each level regardless, because tearing down took it away for each level.
  if (const auto mine = former.find(order.place);
      mine == former.end() || building.lv > mine->second)
    did(p, Deed::BuildingUpgraded, 1, building.type);
  gainProsperity(p.role, prosperityOfLevel);
}

void changed(Player& p, const Order& order, Change change) {
  auto& building = p.get<Base>().buildings.at(order.place);
  if (change == Change::Cancelled) {
    building.isTuPo = building.isTuPo == Running ? None : building.isTuPo;
    // `upgrade` gave the lot its type before the first level was built, so a cancelled first step
    // has to make it an empty lot again.
    if (building.lv == 0 && isMine(building.type)) building.type = EmptyLot;
  }
  showBuilding(
      p, order.place,
      change == Change::Finished ? BuildUpgrateNotify::Finished : BuildUpgrateNotify::Changed);
}

// The result is zero or negative when the player already holds as much as the storage takes, or
// more; callers must check for that.
std::int64_t roomFor(Player& p, std::int32_t resource) {
  const auto isCovered = [&p](std::int32_t buffId) {
    const auto* buff = config<BuffCfg>().find(buffId);
    return buff && p.read<Commander>().buffs.contains(buff->fugai_type);
  };
  return withStorageBuff(storageCap(resource, ownerOf(p)), isCovered) -
         owned(p, NeedKind::Resource, resource);
}

}  // namespace

// Mines deliver for the time since they did so last, at most for a day, and as far as there is
// room. For up to a week beyond that day, the player can claim half of what they would have made.
void deliverMined(Player& p) {
  constexpr double pause = 60, longest = 86400, longestMissed = 7 * 86400;
  auto& base = p.get<Base>();
  // A `mined` of 0 means that nothing was ever delivered, and then a full day counts.
  const double passed = base.mined > 0 ? p.world.now - base.mined : longest;
  // After 100000 seconds away, 86400 are delivered and 13600 are missed, of which half, 6800
  // seconds' worth, is owed further down. What earlier deliveries of the same stop used up is
  // taken off the day first.
  const double seconds = std::min(passed, longest - base.minedInStop);
  // The sum grows only while the world's clock is more than a minute behind the present. Once it
  // has caught up, the next stop has a whole day again.
  base.minedInStop = p.world.present - p.world.now > pause ? base.minedInStop + seconds : 0;
  const double missed = std::min(passed - seconds, longestMissed);
  if (base.mined > 0) noteMining(p, seconds);
  const bool isFirst = std::exchange(base.mined, p.world.now) == 0;
  for (const auto& [id, building] : base.buildings) {
    const auto* row = config<JianZhuShengJiCfg>().find(building.type);
    if (!row || row->mined == 0) continue;
    const auto yield = hourlyYield(*row, building.lv, ownerOf(p));
    const auto yieldOf = [&](double time) { return std::int64_t(double(yield) * time / 3600); };
    // What finds no room is lost and isn't owed. The claim for missed time below doesn't depend on
    // room, so a full store still earns it.
    if (const auto room = roomFor(p, row->mined); room > 0) {
      const auto amount = std::min(yieldOf(seconds), room);
      give(p, row->mined, amount);
      if (!isFirst) noteMined(p, row->mined, amount);
    }
    if (const auto lost = yieldOf(missed / 2); lost > 0) oweForAbsence(p, row->mined, lost);
  }
  // After a stop, they still deliver hour by hour for that day, and in the minute before anything
  // else of the player's was due, since troops come home and boosts end meanwhile.
  const double left = longest - base.minedInStop;
  const double next = std::min(
      {p.world.deadlines.nextOf(p.id, "mines"), p.world.now + secondsOfHour, p.world.present});
  // The last full minute before `next`: 630 seconds give ceil(9.5) = 10 minutes, but exactly 600
  // give only 9. Without a stop to make up for, the present is at most a minute off, this is zero
  // or less, and the line below falls back to 60 seconds.
  const double quiet = std::ceil((next - p.world.now) / pause - 1) * pause;
  left > 0 ? p.later(std::max(pause, std::min(quiet, left)), "mines") : p.again(pause, "mines");
}

std::map<std::int32_t, BuildingRecord> Base::first() {
  // Naming `buildings` here is essential: its default initializer is a call of this very function,
  // which would never end.
  Base base{.buildings = {{ControlCentre, {.id = ControlCentre, .type = 1, .lv = 1}}}};
  openPlaces(base);
  for (auto& [id, building] : base.buildings)
    if (building.type != EmptyLot) building.lv = 1;
  // This comes after `openPlaces` and the loop, so it replaces whatever they left on that lot.
  base.buildings[firstLot] = {.id = firstLot, .type = IronMine, .lv = 1};
  return base.buildings;
}

std::int32_t buildingLevel(Player& p, std::int32_t id) {
  const auto* building = findIn(p.read<Base>().buildings, id);
  return building ? building->lv : 0;
}

// Builders are judged by the orders' remaining times, which only `allRecords` fills in; the stored
// buildings wouldn't show that one is at work.
bool hasFreeBuilder(Player& p, double within) {
  return isBuilderFree(allRecords(p), p.role.jianZaoDL, within);
}

bool canUpgradeAny(Player& p) {
  return std::ranges::any_of(p.read<Base>().buildings, [&p, owner = ownerOf(p)](const auto& one) {
    const auto& building = one.second;
    return hasBuilding(languageOf(p.state()), building.type) && isUpgradable(building, owner);
  });
}

void upgrade(Player& p, const BuildUpgrateReq& wanted) {
  auto& building = required(p.get<Base>().buildings, wanted.id);
  if (!hasFreeBuilder(p)) refuse(Code::NoQueue);
  if (isBusy(recordOf(p, wanted.id))) refuse(Code::Impossible);
  if (building.type == EmptyLot) {
    const auto owned = std::ranges::count(allRecords(p), wanted.type, &BuildingRecord::type);
    if (!isMine(wanted.type) || !mineAllowed(buildingLevel(p, ControlCentre), int(owned)))
      refuse(Code::Impossible);
    // The type has to be set before `nextStep`, which then sees the lot as the mine it is to
    // become.
    building.type = wanted.type;
  }
  const auto step = nextStep(building);
  if (!step) refuse(Code::Impossible);
  if (awaitsBreakThrough(building)) {
    if (!p.get<Breakthroughs>().isComplete(Chain::Buildings)) refuse(Code::NotAllowed);
    // Marks the coming order as a breakthrough, which is how `finished` knows not to raise the
    // level.
    building.isTuPo = Running;
  }
  // The order keeps what was paid.
  begin(p, {.kind = std::int32_t(TimerKind::Building),
            .place = wanted.id,
            .total = getRealNeedTime(step->time, TimerKind::Building, p.role),
            .paid = pay(p, step->needs, Pay(wanted.useGold == 1))});
}

void showBuilding(Player& p, std::int32_t id, std::int32_t reason) {
  BuildUpgrateNotify push{{recordOf(p, id)}, reason};
  // A higher control center may have opened places, and the client hears of them in the same
  // message.
  for (const auto opened : openPlaces(p.get<Base>()))
    push.buildDatas.push_back(recordOf(p, opened));
  p.push(push);
}

// setBuildLevel BUILDING LEVEL; without them every building rises by one level.
static void setBuildLevel(Player& p, const Words& words) {
  auto& buildings = p.get<Base>().buildings;
  if (words.size() == 0) {
    // This is a snapshot, so places that `showBuilding` opens on the way don't rise in the same
    // round.
    for (const auto& building : allRecords(p)) {
      if (building.type == EmptyLot || isBusy(building) || !nextStep(building)) continue;
      ++buildings.at(building.id).lv;
      showBuilding(p, building.id);
    }
    return;
  }
  const auto& place = requiredRow<JianZhuCfg>(words.number(0));
  auto& building = buildings[place.id];
  // An id of 0 shows that the map has just made this entry, so it still needs its id and type.
  if (building.id == 0) building = {.id = place.id, .type = place.type};
  building.lv = words.number(1);
  showBuilding(p, place.id);
}

const Feature base([] {
  command("setBuildLevel", setBuildLevel);
  orderKind(TimerKind::Building, {finished, changed});
  atLogin([](Player& p, PlayerLoginRes& record) {
    record.buildData = allRecords(p);
    // Counting starts at the first login; otherwise the delivery below would bring a full day's
    // yield at once.
    if (p.get<Base>().mined == 0) p.get<Base>().mined = p.world.now;
    p.later(0, "mines");
  });
  due("mines", [](Player& p, auto) { deliverMined(p); });

  answer<BuildUpgrateReq>([](Player& p, auto& m) {
    upgrade(p, m);
    return BuildUpgrateRes{1, recordOf(p, m.id)};
  });
  answer<BuildAccUpgrateReq>([](Player& p, auto& m) {
    finishNow(p, orderAt(p, TimerKind::Building, m.id),
              freeSeconds(required(p.read<Base>().buildings, m.id), p.role.vip));
  });
  answer<BuildCancelUpgrateReq>(
      [](Player& p, auto& m) { cancel(p, orderAt(p, TimerKind::Building, m.id)); });
  answer<BuildTupoReq>([](Player& p, auto& m) {
    auto& building = required(p.get<Base>().buildings, m.id);
    // Running without an order means that the breakthrough's time is over and only the player's
    // confirmation is awaited.
    if (building.isTuPo != Running || ordersOf(p, TimerKind::Building, m.id) > 0)
      refuse(Code::Impossible);
    building.isTuPo = Done;
    showBuilding(p, m.id);
    return BuildTupoRsp{m.id};
  });
  answer<BuildDismantleReq>([](Player& p, auto& m) {
    passSafeLock(p);
    auto& building = required(p.get<Base>().buildings, m.id);
    if (!isMine(building.type) || ordersOf(p, TimerKind::Building, m.id) > 0)
      refuse(Code::Impossible);
    gainProsperity(p.role, -building.lv * prosperityOfLevel);
    // The level must be noted before the record is overwritten. The greater value is kept, so
    // tearing down a low mine later doesn't lower the mark.
    auto& former = p.get<FormerMines>().levels[m.id];
    former = std::max(former, building.lv);
    building = {.id = m.id, .type = EmptyLot};
    showBuilding(p, m.id);
  });
  answer<BuildAddQueueReq>([](Player& p, auto&) {
    // The price is asked before the count of builders goes up, since it is worked out from the
    // role.
    const auto price = queuePrice(p.role);
    if (!price) refuse(Code::NoQueue);
    take(p, GameDef::ITEM_GOLD, *price);
    ++p.role.jianZaoDL;
    return BuildAddQueueRsp{1};
  });
});

}  // namespace server
