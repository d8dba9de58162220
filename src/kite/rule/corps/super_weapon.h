/*
 * Sorts super weapons into families and decides by building level and post which members may
 * handle them.
 */
#pragma once
#include "kite/config/corps/super_weapon.h"
#include "kite/message/corps/corps.h"

namespace kite {

constexpr std::int32_t trackerFamily = 251101, missileFamily = 251104, relocationFamily = 251106;
constexpr std::size_t superWeaponQueuePlaces = 2;

// The last two digits tell the weapons of a family apart: 25110103 belongs to 251101.
constexpr std::int32_t superWeaponFamily(std::int32_t weaponId) { return weaponId / 100; }

// Whether a member may make and use the weapons of a family.
inline bool isFamilyOpen(const SuperWeaponListCfg& family, std::int32_t buildingLevel,
                         std::int64_t post, bool isLeader) {
  // The building level binds everyone, whatever the post. After that one matching flag is enough,
  // and a family with no flags is open to all members.
  if (family.level > buildingLevel) return false;
  return (!family.commander && !family.Deputy && !family.leader) ||
         (family.commander && post == GameDef::CORPS_POS_1) ||
         (family.Deputy && post == GameDef::CORPS_POS_2) || (family.leader && isLeader);
}

}  // namespace kite
