#include "kite/manager/owned.h"

#include "kite/kit/things.h"
#include "kite/manager/bag_manager.h"
#include "kite/manager/role_manager.h"

namespace kite {

std::int64_t ownedAmount(NeedKind kind, std::int32_t id) {
  switch (kind) {
    case NeedKind::Level:
      return id == PlayerLevel ? the<RoleManager>().getLevel() : the<RoleManager>().getProperty(id);
    case NeedKind::Chapter:
    case NeedKind::Weapon:
    case NeedKind::Skill:
      return the<Things>().find(kind, id).owned;
    case NeedKind::Item:
    case NeedKind::Resource:
      break;
  }
  return the<BagManager>().getBaseItemAmount(id);
}

}  // namespace kite
