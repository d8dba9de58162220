/*
 * Looks up how much the player has of a need by passing its kind and id to the manager that keeps
 * the count. The id is read according to the kind.
 */
#include "kite/manager/owned.h"

#include "kite/kit/things.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/role/role_manager.h"

namespace kite {

std::int64_t ownedAmount(NeedKind kind, std::int32_t id) {
  switch (kind) {
    case NeedKind::Level:
      if (id == PlayerLevel) return the<RoleManager>().getLevel();
      if (id == PrestigeLevel) return role().shengWangLv;
      if (id == MilitaryRank) return role().junXian;
      // An id that is none of the three special levels is taken as a building.
      return the<BuildManager>().getArmoryBuildLevelById(id);
    case NeedKind::Weapon:
      return the<ArmoryManager>().getWeaponAmount(id);
    case NeedKind::Chapter:
    case NeedKind::Skill:
      return the<Things>().find(kind, id).owned;
    case NeedKind::Item:
    case NeedKind::Resource:
      break;
  }
  // An id without a configuration row is counted as a base item, not as equipment.
  const auto* item = BagManager::getItemConfig(id);
  const bool isEquipment = item && item->bag_type != 1;
  return isEquipment ? the<BagManager>().getEquipAmount(id)
                     : the<BagManager>().getBaseItemAmount(id);
}

}  // namespace kite
