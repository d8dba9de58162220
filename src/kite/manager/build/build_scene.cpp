/*
 * Turns the building records into what the base scene and the builders' queue on the main screen
 * show, and moves the view to a building. showBuildings makes the whole list anew, hands it to the
 * scene, has showQueue do the same for the builders, and leaves a repeating check behind. That
 * check calls showBuildings again when a sign changes or a step reaches its free seconds. Both
 * jumps end in glideTo.
 */
#include "kite/event/build/build.h"
#include "kite/event/main/guide.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/build/building_news.h"
#include "kite/manager/main/main_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"

// What the base scene and the main screen show of the buildings, and the ways there.
namespace kite {
namespace {

engine::Point pointOf(const JianZhuCfg& place) {
  return {float(place.coordinate.x), float(place.coordinate.y)};
}

// What waits for a tap there.
std::string signOf(const JianZhuCfg& place, const BuildingRecord& building, BuildState state) {
  // There is one sign for a building, so the order ranks them: a waiting breakthrough hides a free
  // finish, and both hide news from windows. At level 0 the hammer shows only until work begins.
  if (state == BuildState::BreakThroughWaits) return "round-star";
  if (state == BuildState::EndsFree) return "stopwatch";
  if (building.lv > 0) return newsSign(place);
  return isBusy(building) ? "" : "hammer-drop";
}

// Above all buildings together.
std::string newsSigns() {
  // The bar after each place keeps positions apart. With two places, a sign x on the first gives
  // "x||" and on the second "|x|", so a sign that moves is noticed as well.
  std::string signs;
  for (const auto& place : config<JianZhuCfg>()) signs += newsSign(place) + '|';
  return signs;
}

// Stops a running scroll first, so that only the glide moves the view.
void glideTo(const JianZhuCfg& place) {
  the<SceneManager>().stopScroll();
  the<WorldManager>().changeScene(BASE_SCENE, pointOf(place), WorldManager::Move::Glide);
}

}  // namespace

void BuildManager::showBuildings() {
  // Without any records each place would be drawn as locked.
  if (getBuildDatas().empty()) return;
  std::vector<SceneBuilding> shown;
  double soonest = std::numeric_limits<double>::max();  // until some work can be ended for nothing
  for (const auto& place : config<JianZhuCfg>()) {
    if (!hasBuilding(languageCode(), place.type)) continue;
    const auto* building = getBuildDataById(place.id);
    const auto* type = building ? getBuildingTypeCfg(building->type) : nullptr;
    // Holds both for a place without a record and for a record whose type has no row in the table.
    // The code below needs both pointers.
    if (!type) {
      shown.push_back({.id = place.id, .at = pointOf(place), .kind = "locked"});
      continue;
    }
    // Seconds until the free ones begin: with 400 left and 300 free it is 100, and the scene is
    // due again then. Zero or less means there is no such moment to wait for.
    const double paid = building->leftTime.left() - double(getFreeTime(*building));
    if (paid > 0) soonest = std::min(soonest, paid);
    const bool busy = isBusy(*building);
    shown.push_back({.id = place.id,
                     .at = pointOf(place),
                     .kind = building->lv > 0 ? type->model
                             : busy           ? "site"
                                              : "plot",
                     .level = building->lv,
                     .name = getBuildName(place.id),
                     .leftTime = building->leftTime,
                     .totalTime = building->totalTime,
                     .raisable = !busy && building->lv > 0 && checkCanUpgrade(*building),
                     .sign = signOf(place, *building, getBuildState(*building))});
  }
  the<SceneManager>().setBuildings(std::move(shown));
  showQueue();
  // The clock runs on while the phone sleeps, but a timer of that length would stand still. And
  // what waits in windows changes with messages of many names.
  const auto check = [this, at = getTimerS() + soonest, signs = newsSigns()] {
    // If no step has paid seconds left, `at` is out of reach and only a changed sign leads to a
    // new drawing.
    if (getTimerS() > at || newsSigns() != signs) showBuildings();
  };
  // The former check goes first, so that one remains, with the new moment and the new signs.
  removeCaller("look");
  addCaller("look", check, 0, 1);
}

// At the edge of the main screen: what each builder works on, and who is free.
void BuildManager::showQueue() const {
  std::vector<MainQueue> builders;
  for (const auto& building : _session->buildings.view(isBusy)) {
    // The taps keep the id and not the record, which may be gone by the time of the tap.
    const auto id = building.id;
    // A total of 0 is passed on as 1, so that it can serve as a divisor.
    MainQueue queue{.icon = "hammer-drop",
                    .leftTime = building.leftTime,
                    .totalTime = std::max<std::int64_t>(building.totalTime, 1),
                    .tapped = [id] { open(BuildMod{id}); }};
    const auto state = getBuildState(building);
    if (state == BuildState::EndsFree) {
      queue.ready = getLang("build_free_speed");
      queue.tapped = [id] { the<BuildManager>().reqSpeedUpUpgrade(id); };
    } else if (state == BuildState::BreakThroughWaits) {
      queue.ready = getLang("build_tupo_ready");
      queue.tapped = [id] { the<BuildManager>().jumpToBuilding(id); };
    }
    builders.push_back(std::move(queue));
  }
  // One entry for each free place, which leads to the list of what to build; with none free the
  // loop doesn't run.
  for (int i = getFreeListNum(); i > 0; --i)
    builders.push_back({.icon = "hammer-drop", .tapped = [] { open(QuickBuildMod{}); }});
  the<MainManager>().showQueues(1, std::move(builders));
}

void BuildManager::jumpToEmptyResource() const {
  if (const auto* lot = getBuildingCfgById(hasEmptyResource())) return glideTo(*lot);
  showTip("guide_37");
  dispatchEvent(EventName::CLEAR_GUIDE{});
}

void BuildManager::jumpToBuilding(std::int32_t id) const {
  const auto* place = getBuildingCfgById(id);
  // An unknown id leaves the open windows and the view as they are.
  if (!place) return;
  // The ring opens last, after the windows of this layer are closed and the glide has begun.
  the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER});
  glideTo(*place);
  open(BuildCircleMod{id});
}

}  // namespace kite
