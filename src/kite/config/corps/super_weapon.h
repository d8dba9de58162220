#pragma once
#include "kite/config/corps/corps.h"

namespace kite {

// A family of super weapons.
struct SuperWeaponListCfg {
  std::int32_t id = 0;
  std::int32_t order = 0;
  std::int32_t level = 1;  // of the corps's super weapon building
  // 1: it is for the chief, for deputies, for the marked leader. None of them: for every member.
  std::int32_t commander = 0, Deputy = 0, leader = 0;
};

struct SuperWeaponCfg {
  std::int32_t id = 0;  // family * 100 + level
  std::int32_t usetype = 1;
  std::string name, desc, icon;
  std::int32_t color = 1;
  std::int32_t buff = 0;
  // The prosperity that a missile destroys, or the seconds for which a relocation is open.
  std::int64_t value = 0;

  void check(TableCheck& check) const {
    check.exists("SuperWeaponListCfg", id / 100);
    check.exists("BuffCfg", buff);
  }
};

// How a weapon is made.
struct SuperWeaponTecCfg {
  std::int32_t id = 0;
  std::int32_t weaponId = 0;
  std::int32_t level = 1;  // of the building
  std::int64_t time = 0;
  std::vector<ItemCount> cost;

  void check(TableCheck& check) const {
    check.exists("SuperWeaponCfg", weaponId);
    checkCorpsItems(check, cost);
  }
};

}  // namespace kite
