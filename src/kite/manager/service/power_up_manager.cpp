/*
 * Fetches the player's values for the power hints, supplies a troop to show with them, and leads
 * from a hint to the screen where it can be followed. goToModeleById checks building, group and
 * level in turn, and the first one that fails ends the call with a tip or another window.
 */
#include "kite/manager/service/power_up_manager.h"

#include "kite/kit/screen/jump.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/task_jump.h"
#include "kite/manager/troop/troop_manager.h"

namespace kite {

void PowerUpManager::registerAll() {
  on<PowerPromoteRsp>(replace(_session->values, &PowerPromoteRsp::infoList),
                      set(_session->powerRank, &PowerPromoteRsp::powerRank));
  // The player follows the hints from their window, and comes back to it.
  on<PlayerAttrNotify>([this](auto&) {
    if (the<ModuleManager>().isOpen("PowerUpMod")) PowerPromoteReqInfoList();
  });
}

std::vector<WeaponRecord> PowerUpManager::getTroop() {
  // A separate TroopManager, filled from the last attack. maxPower picks the troop only when that
  // one cannot attack.
  TroopManager troop;
  troop.initTroop(Formation::Attack);
  troop.useTroopInfo(*the<LastAttack>().troop, *the<LastAttack>().fullPlace);
  if (!troop.canAttack()) troop.maxPower();
  std::vector<WeaponRecord> places;
  // Places count from 1 and each one is added, so place 1 is at index 0 of the result.
  for (int place = 1; place <= troopPlaces; ++place) {
    const auto& slot = troop.getWeaponInfoByLoc(place);
    places.push_back({slot.weaponId, slot.num});
  }
  return places;
}

void PowerUpManager::goToModeleById(std::int32_t id) {
  constexpr std::int32_t factoryModule = 6;
  const auto* hint = config<ZDLpromoteCfg>().find(id);
  if (!hint) return;
  auto& base = the<BuildManager>();
  if (hint->jianzhuid != 0 && !base.isBuilt(hint->jianzhuid))
    return base.showNotOpenTip(hint->jianzhuid);
  if (hint->team != 0 && !the<RoleManager>().isInGroup())
    return the<ModuleManager>().open("CreateTeamMod");

  // Four numbers: module, level, index and subIndex. An index or subIndex of 0 is not passed on,
  // so 3, 10, 2, 0 opens module 3 from level 10 with index 2 alone.
  const auto way = jumpNumbers(hint->gomod, 4);
  const auto [module, level, index, subIndex] = std::tuple(way[0], way[1], way[2], way[3]);
  if (the<RoleManager>().getLevel() < level) return showTip(hint->piaozi, level);
  Jump jump{.module = module};
  if (module == factoryModule) {
    const auto factories = base.getNewArmoryList();
    // The factory module gets the id of the first factory in place of an index. Without a factory
    // it opens with no data.
    if (!factories.empty()) jump.loadData = {{"id", factories.front().id}};
  } else if (index != 0) {
    jump.loadData = {{"index", index}};
    if (subIndex != 0) jump.loadData.emplace_back("subIndex", subIndex);
  }
  go(jump);
}

const ManagerRow<PowerUpManager> powerUpManagerRow;

}  // namespace kite
