/*
 * Derives from the building records what the player should see or do next: the models and signs in
 * the scene, the queue at the screen's edge, and lists sorted by urgency. The records are only
 * read here. showBuildings() also refreshes the queue and books its own next run for when a step
 * becomes free to finish. The sort keys are tuples in which false precedes true, so a condition
 * that should come first is negated.
 */
#include "kite/event/build.h"
#include "kite/event/guide.h"
#include "kite/event/scene.h"
#include "kite/kit/edition.h"
#include "kite/kit/lang.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/tips_word_manager.h"
#include "kite/manager/armory_manager.h"
#include "kite/manager/bag_manager.h"
#include "kite/manager/build_manager.h"
#include "kite/manager/main_manager.h"
#include "kite/manager/owned.h"
#include "kite/manager/role_manager.h"
#include "kite/manager/scene_manager.h"
#include "kite/manager/world_manager.h"

// The base as a whole: what to build next, what waits, and how the scene shows it.
namespace kite {

void BuildManager::showBuildings() {
  std::vector<SceneBuilding> shown;
  double soonest = 0;  // until a sign changes by itself
  for (const auto& building : getBuildDatas()) {
    const auto* place = getBuildingCfgById(building.id);
    const auto* type = getBuildingTypeCfg(building.type);
    if (!type) continue;
    const auto step = nextStep(building);
    const double left = building.leftTime.left();
    // Seconds until finishing is free: 500 left with 300 free give 200. The smallest positive
    // value over all buildings sets the next refresh, and 0 in soonest means none was found yet.
    const double paid = left - double(getFreeTime(building));
    if (left > 0 && paid > 0) soonest = soonest > 0 ? std::min(soonest, paid) : paid;
    const bool idle = !isBusy(building) && step && canBuild(*step).empty();
    std::string sign;
    // The signs are tried in turn and a later match replaces an earlier one, so a breakthrough
    // that has run its time shows its star above all.
    if (left > 0 && paid <= 0) sign = "stopwatch";
    if (building.lv == 0 && !isBusy(building) && building.type != EmptyLot) sign = "hammer-drop";
    if (building.isTuPo == Running && left <= 0) sign = "round-star";
    shown.push_back({.id = building.id,
                     .at = {float(place->coordinate.x), float(place->coordinate.y)},
                     .kind = building.lv > 0 ? type->model : "plot",
                     .level = building.lv,
                     .name = getBuildName(building.id),
                     .leftTime = building.leftTime,
                     .totalTime = building.totalTime,
                     .raisable = idle && building.lv > 0,
                     .sign = sign});
  }
  the<SceneManager>().setBuildings(std::move(shown));
  showQueue();
  // The old call is dropped even if no new one follows, so at most one is pending. The extra 0.1
  // seconds make sure that the free span has begun when it runs.
  removeCaller("free");
  if (soonest > 0)
    addCaller(
        "free", [this] { showBuildings(); }, 1, soonest + 0.1);
}

// At the edge of the main screen: each builder with his work, or without.
void BuildManager::showQueue() const {
  std::vector<MainQueue> builders;
  for (const auto& building : getBuildDatas()) {
    if (!isBusy(building)) continue;
    // The id is copied into the callback because the record is only good until the next message. A
    // total of at least 1 keeps a share of it from being divided by 0.
    builders.push_back({.icon = "hammer-drop",
                        .leftTime = building.leftTime,
                        .totalTime = std::max<std::int64_t>(building.totalTime, 1),
                        .tapped = [id = building.id] { open(BuildMod{id}); }});
  }
  // One entry without a time for each free place; a tap on it opens the list of what to build.
  for (int i = getFreeListNum(); i > 0; --i)
    builders.push_back({.icon = "hammer-drop", .tapped = [] { open(QuickBuildMod{}); }});
  the<MainManager>().showQueues(1, std::move(builders));
}

BuildManager::Records BuildManager::getQuickBuildInfo(QuickList list) const {
  const auto listed = [&](const BuildingRecord& building) {
    const auto* type = getBuildingTypeCfg(building.type);
    if (!type || !the<RoleManager>().checkLevelXianzhi(LevelGate::Building, building.id).open)
      return false;
    if (building.type == AmmoPlant && !isvorqa16()) return false;
    // The table numbers its lists one lower than the enum: Base is 2 and matches 1, Resources is 3
    // and matches 2.
    if (list != QuickList::All) return type->kuaisu_jianzao == int(list) - 1;
    return building.type == EmptyLot || nextStep(building) != std::nullopt;
  };
  const auto urgency = [&](const BuildingRecord& building) {
    const auto step = nextStep(building);
    const bool can = building.type == EmptyLot || (step && canBuild(*step).empty());
    const auto left = building.leftTime.sent;
    // Running breakthroughs come first, then timed work with the shortest first, then what can be
    // built, lower levels ahead. Without the test for 0, idle buildings would precede one with 60
    // seconds. The id settles ties. The time is the one sent, not the one still running down.
    return std::tuple(building.isTuPo != Running, left == 0, left, !can, building.lv, building.id);
  };
  return _session->buildings.view(listed, urgency);
}

// Each building gets one state and the highest wins: one that could end free (2) and one that
// could be helped (3) give 3. Within a building the free span is tested first, so it counts as 2
// even if help is possible.
int BuildManager::getBuildState() const {
  int highest = 0;
  for (const auto& building : getBuildDatas()) {
    const auto state = [&] {
      if (building.leftTime.sent <= 0) return building.isTuPo == Running ? 4 : 0;
      if (building.lv == 0) return 0;
      if (building.leftTime.left() <= double(getFreeTime(building))) return 2;
      return the<RoleManager>().isInGroup() && building.isHelped == 0 ? 3 : 1;
    };
    highest = std::max(highest, state());
  }
  return highest;
}

std::vector<std::int32_t> BuildManager::getNewArmoryList() const {
  constexpr std::int32_t freeSpeedUp = 24000132;
  const bool canFree = the<BagManager>().getBaseItemAmount(freeSpeedUp) > 0;
  std::vector<std::int32_t> factories(std::begin(factoryIds), std::end(factoryIds));
  const auto order = [&](std::int32_t id) {
    const bool works = !the<ArmoryManager>().getProduceUnitsByBuildId(id).empty();
    const bool idle = isBuilt(id) && !works;
    // With the item in the bag, working factories lead and idle ones follow; without it the first
    // key is true for all and idle ones lead. Higher levels go first within a group, and the
    // stable sort leaves equals in the order of factoryIds.
    return std::tuple(!(works && canFree), !idle, -getArmoryBuildLevelById(id));
  };
  std::stable_sort(factories.begin(), factories.end(),
                   [&](auto a, auto b) { return order(a) < order(b); });
  return factories;
}

void BuildManager::jumpToEmptyResource() const {
  the<SceneManager>().stopScroll();
  // Without an empty lot the id is 0, which has no building row, so the tip is shown and the guide
  // cleared instead of moving.
  if (const auto* lot = getBuildingCfgById(hasEmptyResource())) {
    const engine::Point place{float(lot->coordinate.x), float(lot->coordinate.y)};
    return the<WorldManager>().changeScene(BASE_SCENE, place, WorldManager::Move::Glide);
  }
  the<TipsWordManager>().showKey("guide_37");
  dispatchEvent(EventName::CLEAR_GUIDE{});
}

}  // namespace kite
