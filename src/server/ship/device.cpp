/*
 * Handles the weapon devices: activating them and raising their level, stars, jinjie and
 * components. Each request changes a record in Devices::owned, and the costs come from the rule
 * functions as an optional that is empty when there is no further step. The levels depend on the
 * other steps, since jinjie sets the level cap and canPromoteDevice decides when jinjie may rise.
 * Every owned device adds to the units of every troop.
 */
#include "server/ship/device.h"

#include "kite/message/bag/bag.h"
#include "kite/rule/ship/device.h"
#include "server/answer.h"
#include "server/armory/unit_bonus.h"
#include "server/bag/bag.h"
#include "server/deeds.h"
#include "server/rows.h"

namespace server {
namespace {

DeviceRecord& deviceOf(Player& p, std::int32_t id) { return required(p.get<Devices>().owned, id); }

const DeviceCfg& rowOf(std::int32_t id) { return requiredRow<DeviceCfg>(id); }

// An empty cost means that the highest step is reached, so callers can pass on the result of a
// rule function without looking at it.
void pay(Player& p, const std::optional<ItemCount>& cost) {
  if (!cost) refuse(Code::DeviceAtMax);
  take(p, cost->id, cost->count);
}

// One stack has to hold the whole amount; stacks of the same item are not added up. An empty cost
// counts as not payable, where pay would refuse.
bool canPay(const Player& p, const std::optional<ItemCount>& cost) {
  return cost && std::ranges::any_of(p.read<Bag>().base, [&](auto& place) {
           return place.second.itemId == cost->id && place.second.count >= cost->count;
         });
}

PodUpLvRsp levelUp(Player& p, const PodUpLvReq& request) {
  auto& device = deviceOf(p, request.podid);
  const auto& items = deviceCommon().daojExp;
  // Only the items listed in daojExp can be fed, and the count in that list is what one of them is
  // worth.
  const auto item = std::ranges::find(items, request.itemId, &ItemCount::id);
  if (item == items.end() || request.itemCnt < 1) refuse(Code::Impossible);
  if (device.level >= getTopLvByQuality(device.jinjie)) refuse(Code::DeviceAtLevelCap);
  // The number taken is what feedDevice returns and not simply the number asked for.
  take(p, item->id, feedDevice(device, item->count, request.itemCnt));
  return {0, device.podid, device.level, device.exp};
}

// With partid 0, each component that can be paid for rises by one level; otherwise only the one
// named.
PodPartJJRsp upgradeComponents(Player& p, const PodPartJJReq& request) {
  auto& device = deviceOf(p, request.podid);
  PodPartJJRsp answer;
  for (const auto id : rowOf(device.podid).zujianid) {
    const auto level = componentLevel(device, id);
    const auto cost = nextComponentCost(id, level);
    // Asked anew for each component, after the payments for those before it. With 25 of an item
    // and three components that cost 10 each, two rise and the third is left out.
    if (request.partid == 0 ? !canPay(p, cost) : request.partid != id) continue;
    pay(p, cost);
    setComponentLevel(device, answer.list.emplace_back(ComponentEntry{id, level + 1}));
  }
  // An empty list means that nothing could be paid for, or that the named component does not
  // belong to this device.
  if (answer.list.empty()) refuse(request.partid == 0 ? Code::TooFew : Code::Impossible);
  return answer;
}

const Feature devices([] {
  answer<PodInfoReq>([](Player& p, auto&) {
    PodInfoRsp all;
    for (const auto& [id, device] : p.read<Devices>().owned) all.lst.push_back(device);
    return all;
  });
  answer<PodActivityReq>([](Player& p, auto& m) {
    const auto& row = rowOf(m.podid);
    // emplace leaves a device that is already owned as it was, and isNew tells the two cases apart
    // before anything is paid.
    const auto [at, isNew] = p.get<Devices>().owned.emplace(row.id, newDevice(row));
    if (!isNew) refuse(Code::Impossible);
    pay(p, row.suiPian);
    did(p, Deed::DeviceActivated, 1, row.id);
    return PodActivityRsp{at->second};
  });
  answer<PodUpLvReq>(levelUp);
  answer<PodUpStarReq>([](Player& p, auto& m) {
    auto& device = deviceOf(p, m.podid);
    pay(p, nextStarCost(device));
    return PodUpStarRsp{0, m.podid, ++device.star};
  });
  answer<PodJJReq>([](Player& p, auto& m) {
    auto& device = deviceOf(p, m.podid);
    if (device.jinjie >= rowOf(m.podid).pinzhi) refuse(Code::DeviceAtMax);
    if (!canPromoteDevice(device)) refuse(Code::ComponentsTooLow);
    // The cap on levels follows jinjie, so gainLevels has to run after the rise: only then can
    // experience kept at the old cap turn into levels. The client hears of the level separately,
    // and only if it changed.
    ++device.jinjie;
    const auto before = device.level;
    gainLevels(device);
    if (device.level > before) p.push(PodUpLvRsp{0, m.podid, device.level, device.exp});
    return PodJJRsp{0, m.podid, device.jinjie};
  });
  answer<PodPartJJReq>(upgradeComponents);

  measures(Deed::DeviceLevel, [](const State& role, auto) {
    // Without a device the measure is 0.
    std::int64_t highest = 0;
    for (const auto& [id, device] : role.get<Devices>().owned)
      highest = std::max<std::int64_t>(highest, device.level);
    return highest;
  });
  addsToUnits([](const State& role, auto&, PropertySum& sum) {
    for (const auto& [id, device] : role.get<Devices>().owned) addDevice(sum, device);
  });
});

}  // namespace
}  // namespace server
