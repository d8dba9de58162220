/*
 * Decides which units stand as models in the base, from the player's stored choice or, without a
 * usable one, from the common units they own. Reading filters the choice anew each time, and the
 * order and index methods build on that result. Editing happens on a working copy in the session
 * that reaches storage only through saveTempShowWeaponList.
 */
#include "kite/manager/armory/shown_weapons.h"

#include "engine/storage.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/role/role_manager.h"

namespace kite {
namespace {

std::string storageKey() {
  return std::to_string(the<RoleManager>().getRoleId()) + "SHOW_WEAPON_LIST";
}

bool isUnlocked(std::int32_t id) {
  return config<WuQiCfg>().find(id) && the<RoleManager>().checkLevelXianzhi(LevelGate(2), id).open;
}

// Until the player chooses, the base shows the best of the common units that they own.
ShownWeapons::Ids commonUnits() {
  constexpr std::int32_t firstItemId = 20000000, bestByDefault = 3;
  ShownWeapons::Ids ids;
  for (const auto& [id, amount] : the<ArmoryManager>().getWeaponList()) {
    if (ids.size() == ShownWeapons::most) break;
    // isUnlocked comes before the look at pinzhi because it also makes sure that the unit has a
    // table row.
    if (amount > 0 && id < firstItemId && isUnlocked(id) &&
        ArmoryManager::getWeaponCfgById(id)->pinzhi <= bestByDefault)
      ids.insert(id);
  }
  return ids;
}

}  // namespace

ShownWeapons::Ids ShownWeapons::getShowWeaponList() const {
  std::vector<std::int32_t> chosen;
  // A stored list of more than 16 units counts as unusable, just like an unreadable one.
  if (!readStored(the<engine::Storage>().text(storageKey()), chosen) || chosen.size() > most)
    return commonUnits();
  // Locked units are left out of the answer but stay in storage, so they return once their gate
  // opens.
  std::erase_if(chosen, std::not_fn(isUnlocked));
  return {chosen.begin(), chosen.end()};
}

std::vector<std::int32_t> ShownWeapons::getShowWeaponListByOrder() const {
  const auto shown = getShowWeaponList();
  std::vector ids(shown.begin(), shown.end());
  std::ranges::sort(ids, {}, [](std::int32_t id) {
    const auto* unit = config<WuQiCfg>().find(id);
    // Sorts by leixing, then the higher pinzhi, then the higher id: within one leixing, ids 5 and
    // 7 of quality 3 and id 10 of quality 2 come out as 7, 5, 10.
    return std::tuple(unit ? int(unit->leixing) : 0, unit ? -unit->pinzhi : 0, -id);
  });
  return ids;
}

std::optional<std::int32_t> ShownWeapons::getShowWeaponIndex(std::int32_t id) const {
  constexpr std::int32_t first = 501;
  const auto ids = getShowWeaponListByOrder();
  const auto found = std::ranges::find(ids, id);
  if (found == ids.end()) return {};
  // The third unit in order gets 503. The number belongs to the place, so it can shift when the
  // selection changes.
  return first + std::int32_t(found - ids.begin());
}

void ShownWeapons::setTempShowWeaponListById(std::int32_t id, bool isShown) {
  if (!_session->working) return;
  // No limit is applied here; callers compare countTempShowWeaponList with `most`, since a longer
  // saved list is not used when read.
  _session->working->erase(id);
  if (isShown) _session->working->insert(id);
}

bool ShownWeapons::isTempWeaponShow(std::int32_t id) const {
  return _session->working && _session->working->contains(id);
}

std::size_t ShownWeapons::countTempShowWeaponList() const {
  return _session->working ? _session->working->size() : 0;
}

void ShownWeapons::saveTempShowWeaponList() {
  if (!_session->working) return;
  // The parentheses matter: with braces the vector would hold the two iterators instead of the
  // ids.
  const std::vector chosen(_session->working->begin(), _session->working->end());
  the<engine::Storage>().setText(storageKey(), storedText(chosen));
}

const ManagerRow<ShownWeapons> shownWeaponsRow;

}  // namespace kite
