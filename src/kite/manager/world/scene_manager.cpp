/*
 * Answers questions about the current scene, which it holds weakly, and gives neutral results when
 * there is none: scale 1, a zero point or a null pointer. It also keeps two sources of buildings
 * apart, joins them on reading, and sends one and the same event when either changes.
 */
#include "kite/manager/world/scene_manager.h"

#include "kite/kit/screen/layer_manager.h"

namespace kite {

float SceneManager::getScale() const { return getScene() ? getScene()->view().zoom() : 1; }

engine::Point SceneManager::getFocusPoint() const {
  // A focus of (100, 50) at zoom 2 gives (200, 100).
  return getScene() ? getScene()->view().focus() * getScale() : engine::Point{};
}

engine::Node* SceneManager::getObjContainer() const {
  return getScene() ? &getScene()->objects() : nullptr;
}

engine::Node* SceneManager::getObj(std::int64_t key) const {
  return getScene() ? getScene()->getObj(key) : nullptr;
}

void SceneManager::removeAllObjs() {
  if (getScene()) getScene()->removeAllObjs();
}

void SceneManager::stopScroll() {
  if (getScene()) getScene()->view().stopRolling();
}

// Hiding lasts as long as the handle from hideScene is held here. Calls do not add up: one call
// with true drops it, however many hid the scene before.
void SceneManager::setSceneVisible(bool visible) {
  *_cover = visible ? nullptr : the<LayerManager>().hideScene();
}

void SceneManager::setBuildings(std::vector<SceneBuilding> buildings) {
  *_buildings = std::move(buildings);
  dispatchEvent(EventName::SCENE_BUILDINGS_CHANGE{});
}

void SceneManager::setLandmark(SceneBuilding landmark) {
  // Adds or replaces the one landmark with this id, whereas setBuildings swaps its whole list.
  auto& held = (*_landmarks)[landmark.id];
  held = std::move(landmark);
  dispatchEvent(EventName::SCENE_BUILDINGS_CHANGE{});
}

std::vector<SceneBuilding> SceneManager::getBuildings() const {
  // A copy, with the landmarks after the buildings in order of id; an id present in both appears
  // twice.
  auto all = *_buildings;
  for (const auto& [id, landmark] : *_landmarks) all.push_back(landmark);
  return all;
}

const ManagerRow<SceneManager> sceneManagerRow{Hears::Late};

}  // namespace kite
