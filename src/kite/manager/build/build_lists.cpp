/*
 * Ranks the player's buildings and factories for the lists and shortcuts that need a single best
 * choice. It works only on the session's building records and on the orders that ArmoryManager
 * holds, and changes neither. Id 0 stands for no suitable factory where a search can fail.
 */
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/role/gates.h"

// The base as a whole: what to build next, what waits, and where to produce.
namespace kite {

BuildManager::Records BuildManager::getQuickBuildInfo(QuickList list) const {
  const auto listed = [&](const BuildingRecord& building) {
    const auto* type = getBuildingTypeCfg(building.type);
    if (!type || !the<RoleManager>().checkLevelXianzhi(LevelGate::Building, building.id).open)
      return false;
    // Each special list matches the table's number plus one: a list of value 3 takes the types
    // with kuaisu_jianzao 2.
    if (list != QuickList::All) return type->kuaisu_jianzao == int(list) - 1;
    // At the top level a building without a finished break-through is listed only while that is
    // running.
    if (building.lv >= MaxLv && building.isTuPo != Done) return building.isTuPo == Running;
    return building.type == EmptyLot || nextStep(building);
  };
  const auto urgency = [&](const BuildingRecord& building) {
    const bool can = building.type == EmptyLot || checkCanUpgrade(building);
    const auto left = building.leftTime.sent;
    // Smaller goes first, and false before true. A running break-through leads, then timers from
    // short to long, then idle buildings: those that can be raised before those that can't, low
    // levels first. The id settles ties.
    return std::tuple(building.isTuPo != Running, left == 0, left, !can, building.lv, building.id);
  };
  return _session->buildings.view(listed, urgency);
}

BuildState BuildManager::getBuildState(const BuildingRecord& building) const {
  using enum BuildState;
  // The qualifier is needed, since Running alone would name the BuildState here.
  if (building.leftTime.sent <= 0)
    return building.isTuPo == kite::Running ? BreakThroughWaits : Idle;
  // Tested before the help: with 240 seconds left and 300 free, the building ends for free and
  // asks nobody.
  if (building.leftTime.left() <= double(getFreeTime(building))) return EndsFree;
  return the<RoleManager>().isInGroup() && building.isHelped == 0 ? WantsHelp : Running;
}

BuildState BuildManager::getBuildState() const {
  auto highest = BuildState::Idle;
  for (const auto& building : getBuildDatas())
    if (building.lv > 0) highest = std::max(highest, getBuildState(building));
  // The order of the enumerators decides which state wins. Without any built building it stays
  // Idle.
  return highest;
}

std::vector<BuildManager::Factory> BuildManager::getNewArmoryList() const {
  std::vector<Factory> factories;
  for (const auto id : factoryIds) {
    auto& factory = factories.emplace_back(Factory{.id = id, .lv = getArmoryBuildLevelById(id)});
    // A factory that isn't built stays in the result, with no orders and dl 0.
    if (factory.lv == 0) continue;
    factory.list = the<ArmoryManager>().getProduceUnitsByBuildId(id);
    std::ranges::stable_sort(factory.list, {}, [](auto& order) { return -order.leftTime.left(); });
    if (factory.list.empty()) factory.dl = the<RoleManager>().getRoleUpLevelCfg().shengChanDL;
  }
  // Idle factories come first, then the others, each group from high level to low. Idle ones of
  // level 5 and 8 and a busy one of level 12 give 8, 5, 12.
  std::ranges::stable_sort(factories, {},
                           [](auto& factory) { return std::tuple(factory.dl == 0, -factory.lv); });
  return factories;
}

std::int32_t BuildManager::getWorkingArmoryId() const {
  auto factories = getNewArmoryList();
  std::erase_if(factories, [](auto& factory) { return factory.lv == 0; });
  if (factories.empty()) return 0;
  // Busy factories are preferred here although the list puts idle ones first; the first idle one
  // is taken only if none works.
  const auto working =
      std::ranges::find_if(factories, [](auto& factory) { return !factory.list.empty(); });
  return (working == factories.end() ? factories.front() : *working).id;
}

std::int32_t BuildManager::getNewMaxArmoryId() const {
  // On equal levels the earlier id wins, and an id comes back even if nothing is built.
  return std::ranges::max(factoryIds, {}, [this](auto id) { return getArmoryBuildLevelById(id); });
}

std::pair<std::int32_t, std::int32_t> BuildManager::getArmoryBuildMaxLevel() const {
  // Only levels above 1 replace this start, so two factories of level 1 give {1, 0}.
  std::pair<std::int32_t, std::int32_t> highest{1, 0};
  for (const auto id : {factoryIds[0], factoryIds[1]})
    if (const auto lv = getArmoryBuildLevelById(id); lv > highest.first) highest = {lv, id};
  return highest;
}

std::pair<BuildManager::Pick, std::int32_t> BuildManager::getArmoryBuildMaxLevelAndId() const {
  const auto *first = getBuildDataById(factoryIds[0]), *second = getBuildDataById(factoryIds[1]);
  if (!first || !second) return {Pick::Only, first ? first->id : second ? second->id : 0};
  const auto firsts = the<ArmoryManager>().getProduceUnitsByBuildId(first->id);
  const auto seconds = the<ArmoryManager>().getProduceUnitsByBuildId(second->id);
  // If just one is idle, it is taken whatever the levels are.
  if (firsts.empty() != seconds.empty()) return {Pick::Idle, (firsts.empty() ? first : second)->id};
  if (!firsts.empty()) {
    // Both are busy, and the first order of each is compared: with 600 against 200 the second
    // factory is picked. Equal times pick the first.
    const bool later = firsts.front().leftTime.sent > seconds.front().leftTime.sent;
    return {Pick::Sooner, (later ? second : first)->id};
  }
  if (first->lv == second->lv) return {Pick::Equal, first->id};
  if (second->lv == 0) return {Pick::Only, first->id};
  return {Pick::Higher, (first->lv > second->lv ? first : second)->id};
}

}  // namespace kite
