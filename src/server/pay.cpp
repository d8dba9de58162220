#include "server/pay.h"

#include "kite/rule/item.h"
#include "kite/rule/role.h"
#include "server/bag.h"
#include "server/base.h"

namespace server {

using namespace kite;

std::int64_t owned(Player& p, NeedKind kind, std::int32_t id) {
  switch (kind) {
    case NeedKind::Level: {
      if (id == PlayerLevel) return levelOf(p.role);
      if (id == MilitaryRank) return p.role.junXian;
      const auto& buildings = p.get<Base>().buildings;
      const auto found = buildings.find(id);
      return found == buildings.end() ? 0 : found->second.lv;
    }
    case NeedKind::Chapter:
    case NeedKind::Weapon:
    case NeedKind::Skill:
      return 0;
    case NeedKind::Item:
    case NeedKind::Resource:
      break;
  }
  if (const auto* resource = resourceItem(id)) return p.role.*resource->attribute;
  std::int64_t sum = 0;
  for (const auto& [pos, item] : p.get<Bag>().base) sum += item.itemId == id ? item.count : 0;
  return sum;
}

std::vector<ItemCount> pay(Player& p, const Needs& needs, Pay) {
  const auto short_ = missing(needs, [&](auto kind, auto id) { return owned(p, kind, id); });
  if (!short_.empty()) refuse(Code::TooFew);
  std::vector<ItemCount> taken;
  for (const auto& [kind, id, amount] : needs) {
    if (kind != NeedKind::Item && kind != NeedKind::Resource) continue;
    take(p, id, amount);
    taken.push_back({id, amount});
  }
  return taken;
}

}  // namespace server
