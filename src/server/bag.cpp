/*
 * Adds goods to a player and reports the bag. give() sends resources to fields of the role and
 * everything else to the base bag. When a bag has changed, its earlier state is compared with the
 * present one and only the places that differ are pushed.
 */
#include "server/bag.h"

#include "kite/message/bag.h"
#include "server/answer.h"

namespace server {
namespace {

// Returns the role's own field, so the caller can add to it in place. A null pointer means an
// ordinary item.
std::int64_t* resource(Role& role, std::int32_t itemId) {
  switch (itemId) {
    case 20000001:
      return &role.jinBi;
    case 20000002:
      return &role.baoShi;
    case 20000003:
      return &role.tie;
    case 20000004:
      return &role.you;
    case 20000005:
      return &role.tong;
    case 20000006:
      return &role.gui;
    default:
      return nullptr;
  }
}

std::vector<ItemData> listOf(const Bag::Places& places) {
  std::vector<ItemData> list;
  for (const auto& [pos, item] : places) list.push_back(item);
  return list;
}

// Emptied places are told with their item and a count of 0.
std::vector<ItemData> changes(const Bag::Places& before, const Bag::Places& now) {
  std::vector<ItemData> list;
  for (const auto& [pos, item] : before) {
    // A place that still exists is left to the second loop, even if its item is another one now.
    if (now.contains(pos)) continue;
    list.push_back(item);
    list.back().count = 0;
  }
  for (const auto& [pos, item] : now) {
    const auto was = before.find(pos);
    if (was == before.end() || !sameFields(was->second, item)) list.push_back(item);
  }
  return list;
}

}  // namespace

void give(Player& p, std::int32_t itemId, std::int64_t count) {
  if (std::int64_t* held = resource(p.role, itemId)) {
    *held += count;
    return;
  }
  auto& places = p.get<Bag>().base;
  // Places come in ascending order, so this moves past each taken one and stops at the first gap:
  // 1, 2, 4 gives 3.
  std::int32_t free = 1;
  for (auto& [pos, item] : places) {
    if (item.itemId == itemId) {
      item.count += count;
      return;
    }
    if (pos == free) ++free;
  }
  places[free] = {.pos = free, .itemId = itemId, .count = count};
}

const Feature bag([] {
  answer<BagInfoReq>([](Player& p, auto&) {
    const auto& bag = p.get<Bag>();
    return BagInfoRsp{listOf(bag.base), listOf(bag.equip), listOf(bag.part), 100};
  });
  changed<Bag>([](Player& p, const Bag& before) {
    const auto& bag = p.get<Bag>();
    p.push(BagChangeNotify{changes(before.base, bag.base), changes(before.equip, bag.equip),
                           changes(before.part, bag.part)});
  });
});

}  // namespace server
