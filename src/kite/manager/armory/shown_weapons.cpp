#include "kite/manager/armory/shown_weapons.h"

#include "engine/storage.h"
#include "kite/config/armory/armory.h"
#include "kite/manager/role/role_manager.h"

namespace kite {
namespace {

std::string storageKey() {
  return std::to_string(the<RoleManager>().getRoleId()) + "SHOW_WEAPON_LIST";
}

void store(const ShownWeapons::Ids& ids) {
  the<engine::Storage>().setText(storageKey(), storedText(std::vector(ids.begin(), ids.end())));
}

bool isUnlocked(std::int32_t id) {
  return config<WuQiCfg>().find(id) && the<RoleManager>().checkLevelXianzhi(LevelGate(2), id).open;
}

}  // namespace

const ShownWeapons::Ids& ShownWeapons::getShowWeaponList() {
  constexpr std::int32_t firstItemId = 20000000, bestByDefault = 3;
  if (_session->shown) return *_session->shown;
  auto& shown = _session->shown.emplace();
  if (std::vector<std::int32_t> stored;
      readStored(the<engine::Storage>().text(storageKey()), stored)) {
    std::ranges::copy_if(stored, std::inserter(shown, shown.end()), isUnlocked);
    return shown;
  }
  for (const auto& unit : config<WuQiCfg>())
    if (unit.id < firstItemId && unit.pinzhi <= bestByDefault && isUnlocked(unit.id))
      shown.insert(unit.id);
  store(shown);
  return shown;
}

std::vector<std::int32_t> ShownWeapons::getShowWeaponListByOrder() {
  std::vector ids(getShowWeaponList().begin(), getShowWeaponList().end());
  std::ranges::sort(ids, {}, [](std::int32_t id) {
    const auto* unit = config<WuQiCfg>().find(id);
    return std::tuple(unit ? int(unit->leixing) : 0, unit ? -unit->pinzhi : 0, -id);
  });
  return ids;
}

std::optional<std::int32_t> ShownWeapons::getShowWeaponIndex(std::int32_t id) {
  constexpr std::int32_t first = 501;
  const auto ids = getShowWeaponListByOrder();
  const auto found = std::ranges::find(ids, id);
  if (found == ids.end()) return {};
  return first + std::int32_t(found - ids.begin());
}

void ShownWeapons::setTempShowWeaponListById(std::int32_t id, bool isShown) {
  if (!_session->working) return;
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
  _session->shown = _session->working;
  store(*_session->shown);
}

const ManagerRow<ShownWeapons> shownWeaponsRow;

}  // namespace kite
