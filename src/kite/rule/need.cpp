/*
 * Turns prices into needs, finds what an owner lacks of them, and prices the gap in gold. The
 * steps follow each other: needsOf, then missing with the owner's counts, then goldFor on the
 * rest. Payments returned in part are worked out here as well.
 */
#include "kite/rule/need.h"

#include "kite/config/armory/armory.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/common.h"
#include "kite/rule/rates.h"
#include "kite/rule/role/role.h"

namespace kite {
namespace {

// Gold for 1000 of a resource; none for what gold does not buy.
std::optional<std::int64_t> goldPrice(const Need& need) {
  if (need.kind != NeedKind::Resource) return {};
  switch (need.id) {
    case GameDef::ITEM_GEM:
      return commonCfg("cost_Jing");
    case GameDef::ITEM_IRON:
      return commonCfg("cost_Tie");
    case GameDef::ITEM_PETROLEUM:
      return commonCfg("cost_Shiyou");
    case GameDef::ITEM_COPPER:
      return commonCfg("cost_Dian");
    case GameDef::ITEM_SILICON:
      return commonCfg("cost_Gui");
    default:
      return {};
  }
}

}  // namespace

Needs needsOf(const std::vector<ItemCount>& price, std::int64_t pieces) {
  Needs needs;
  for (const auto& [id, count] : price) {
    // Resources are tested first, then weapons; any other id is taken for an item.
    const auto kind = resourceItem(id)             ? NeedKind::Resource
                      : config<WuQiCfg>().find(id) ? NeedKind::Weapon
                                                   : NeedKind::Item;
    needs.push_back({kind, id, count * pieces});
  }
  return needs;
}

// Owning 30 of 100 leaves a need of 70; what is covered drops out, so an empty result means all is
// there.
Needs missing(const Needs& needs, const Owner& owner) {
  Needs missing;
  for (const auto& [kind, id, count] : needs) {
    const std::int64_t owned = owner(kind, id);
    if (owned < count) missing.push_back({kind, id, count - owned});
  }
  return missing;
}

std::optional<std::int64_t> goldFor(const Needs& missing) {
  std::int64_t sum = 0;
  for (const auto& need : missing) {
    const auto price = goldPrice(need);
    // One thing without a gold price makes the whole gap unpayable.
    if (!price) return {};
    sum += need.count * *price;
  }
  // Rounded once, over the sum: two gaps of 100 at a price of 4 make 800 and cost 1 gold, not 2.
  return divided(sum, 1000, Round::Up);
}

std::vector<ItemCount> refund(std::vector<ItemCount> paid, std::int64_t rate) {
  for (auto& [id, count] : paid) count = part(count, rate, Round::Down);
  // Small amounts can round down to 0 and are dropped.
  std::erase_if(paid, [](auto& item) { return item.count == 0; });
  return paid;
}

}  // namespace kite
