/*
 * Holds what a player can claim for nothing and hands it out on request. oweForAbsence() fills the
 * list of items owed, which one request shows and another pays out and empties. Free repairs are
 * worked out from the armory at each request, so the offer shown and the repair done follow the
 * same rule.
 */
#include "server/role/payback.h"

#include "kite/message/armory/armory.h"
#include "kite/rule/need.h"
#include "server/answer.h"
#include "server/armory/armory.h"
#include "server/bag/bag.h"
#include "server/build/base.h"

// What the player can claim for nothing: compensation for an absence, and a newcomer's repairs.
namespace server {

struct Paybacks {
  std::map<std::int32_t, std::int64_t> forAbsence;
  std::int32_t freeRepairs = 3;
};

namespace {

std::vector<KeyInt64> amountList(const std::map<std::int32_t, std::int64_t>& amounts) {
  std::vector<KeyInt64> list;
  // Entries that have come down to zero are not shown.
  for (const auto& [id, amount] : amounts)
    if (amount > 0) list.push_back({id, amount});
  return list;
}

InjuredWeaponFreeFixRsp freeRepairOffer(Player& p) {
  constexpr std::int32_t lastLevel = 10;
  if (buildingLevel(p, ControlCentre) > lastLevel) return {};
  return {p.read<Paybacks>().freeRepairs, amountList(p.read<Armory>().injured)};
}

const Feature paybacks([] {
  answer<OfflineDataPaybackInfoReq>([](Player& p, auto&) {
    return OfflineDataPaybackInfoRsp{amountList(p.read<Paybacks>().forAbsence)};
  });
  answer<GetOfflinePaybackReq>([](Player& p, auto&) {
    // The list is emptied as it is taken, so that a second claim finds nothing to give.
    for (const auto& [itemId, count] : std::exchange(p.get<Paybacks>().forAbsence, {}))
      give(p, itemId, count);
    return OfflineDataPaybackInfoRsp{};
  });

  answer<InjuredWeaponFreeFixReq>([](Player& p, auto&) { return freeRepairOffer(p); });
  answer<GetInjuredPaybackReq>([](Player& p, auto&) {
    const auto [times, injured] = freeRepairOffer(p);
    // A free repair is used up only if something is injured.
    if (times > 0 && !injured.empty()) {
      --p.get<Paybacks>().freeRepairs;
      // Goes over a copy, since heal() may change the list of the injured while the loop runs.
      for (const auto& [id, amount] : std::map(p.read<Armory>().injured)) heal(p, id, amount);
      p.push(FixInjuredRsp{});
    }
    return GetInjuredPaybackRsp{};
  });
});

}  // namespace

void oweForAbsence(Player& p, std::int32_t itemId, std::int64_t count) {
  constexpr std::int32_t storageBoost = 70200001;  // the mines need room again
  auto& owed = p.get<Paybacks>().forAbsence;
  owed[itemId] += count;
  // Set, not added: after two calls with 10 and 5 of an item, 15 of it are owed but still one
  // boost.
  owed[storageBoost] = 1;
}

}  // namespace server
