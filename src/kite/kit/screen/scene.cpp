/*
 * Holds the objects of a scene twice, as nodes under the zoom view and in a map by key; put and
 * take change both together, so that getObj and the view agree.
 */
#include "kite/kit/screen/scene.h"

#include "engine/box.h"

namespace kite {

using namespace engine;

Scene::Scene(Rect area, ZoomView::Zooms zooms)
    : _objects(make<Node>()), _view(make<ZoomView>(_objects, area, zooms)) {
  grow(_view);
}

Scene::~Scene() { _view->remove(); }

void Scene::put(std::int64_t key, NodeRef object) {
  // Without this, the former object of the key would leave the map but stay among the nodes.
  take(key);
  // The order follows the position at this moment, so that must be set beforehand: y 100 gives
  // -100, and y -50 gives 50, which lies in front.
  _objects->add(object, depth(object->position()));
  _byKey[key] = std::move(object);
}

void Scene::take(std::int64_t key) {
  const auto found = _byKey.find(key);
  if (found == _byKey.end()) return;
  found->second->remove();
  _byKey.erase(found);
}

Node* Scene::getObj(std::int64_t key) const {
  const auto found = _byKey.find(key);
  return found == _byKey.end() ? nullptr : found->second.get();
}

void Scene::removeAllObjs() {
  while (!_byKey.empty()) take(_byKey.begin()->first);
}

void showFlashEffect(Node& object) {
  const auto light = [&object](double seconds, double from, double to) {
    return change(seconds, from, to, [&object](double value) {
      object.setFilter({float(value), float(value), float(value)});
    });
  };
  object.run(repeat(2, sequence({light(0.15, 1, 1.8), light(0.25, 1.8, 1)})), "flash");
}

}  // namespace kite
