/*
 * Builds the lists of units that the factory and catalog screens show. The factory list takes one
 * kind from _made and hides what the player's level or the factory's breakthrough does not allow
 * yet; the catalog takes the ordinary units of all kinds and splits them into pages. Both start
 * from a copy of a table index and erase from the copy, so the shared index stays whole.
 */
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/role/gates.h"

// The units that a factory lists, and the catalog of all.
namespace kite {

constexpr std::int32_t firstSpecial = 20000000;  // units from here on stand in no catalog

std::vector<const WuQiCfg*> ArmoryManager::getWeaponCfgByLeiXingAndSort(int kind) {
  auto weapons = _made[kind];
  // Kinds 1 to 4 match factoryIds 0 to 3. Another kind has no factory, so its units with
  // shifoutupo 1 stay hidden.
  const auto* factory =
      kind >= 1 && kind <= 4 ? the<BuildManager>().getBuildDataById(factoryIds[kind - 1]) : nullptr;
  const bool brokenThrough = factory && factory->isTuPo == Done;
  std::erase_if(weapons, [&](const WuQiCfg* weapon) {
    return (weapon->shifoutupo == 1 && !brokenThrough) ||
           !the<RoleManager>().checkLevelXianzhi(LevelGate::Weapon, weapon->id).open;
  });
  return weapons;
}

std::vector<const WuQiCfg*> ArmoryManager::getWeaponArrByOrder(int page) {
  static TableIndex<WuQiCfg> catalogue{
      {.order = [](auto& row) { return Keys(row.pinzhi, row.paixu); },
       .only = [](auto& row) { return row.id < firstSpecial; }}};
  auto weapons = catalogue[0];
  std::erase_if(weapons, [&](const WuQiCfg* weapon) {
    // Page 1 keeps wuqifenye 1, page 2 keeps every other value, and any other page number keeps
    // all.
    return (page == 1 || page == 2) && (weapon->wuqifenye == 1) != (page == 1);
  });
  return weapons;
}

std::vector<std::vector<WeaponRecord>> ArmoryManager::getWeaponDataByOrder(int page) {
  constexpr std::size_t columns = 4;
  std::vector<std::vector<WeaponRecord>> lines;
  for (const auto* weapon : getWeaponArrByOrder(page)) {
    if (!the<RoleManager>().checkLevelXianzhi(LevelGate::Weapon, weapon->id).open) continue;
    // A line is begun only when a unit needs it, so none is empty: nine units give lines of 4, 4
    // and 1.
    if (lines.empty() || lines.back().size() == columns) lines.emplace_back();
    lines.back().push_back({weapon->id, getWeaponAmount(weapon->id)});
  }
  return lines;
}

bool ArmoryManager::boolWeaponOrder(int page, const WuQiCfg& weapon) {
  return weapon.ziwuqi == 1 || (weapon.id < firstSpecial && weapon.wuqifenye == page);
}

int ArmoryManager::getWeaponPageIndex(std::int32_t id) {
  const auto* weapon = getWeaponCfgById(id);
  if (!weapon) return 0;
  const auto listed = getWeaponCfgByLeiXingAndSort(weapon->leixing);
  // Compares addresses, so both sides must point to rows of the same table. A unit hidden from the
  // list gives 0, just like an unknown one.
  const auto found = std::find(listed.begin(), listed.end(), weapon);
  return found == listed.end() ? 0 : int(found - listed.begin()) + 1;
}

}  // namespace kite
