#pragma once
#include <cstdint>
#include <map>

#include "engine/zoom_view.h"

namespace kite {

// A place that the player looks at and moves about in: its ground, and the objects that stand on
// it. Each object has a key: a building's id on the base, a tile's number on the maps.
class Scene {
 public:
  Scene(engine::Rect area, engine::ZoomView::Zooms zooms);
  virtual ~Scene();
  Scene(const Scene&) = delete;

  engine::ZoomView& view() const { return *_view; }
  // What is added here lies in the scene's points, y upward. Nearer things have higher orders.
  engine::Node& objects() const { return *_objects; }
  static int depth(engine::Point at) { return int(-at.y); }
  static constexpr int aboveObjects = 1000000;

  void put(std::int64_t key, engine::NodeRef object);  // instead of the one before it
  void take(std::int64_t key);
  engine::Node* getObj(std::int64_t key) const;
  void removeAllObjs();

  // Moves the view to a place: a point on the base, or a tile on a map.
  virtual void goTo(engine::Point place, double seconds) = 0;

 private:
  const engine::NodeRef _objects;
  const engine::Ref<engine::ZoomView> _view;
  std::map<std::int64_t, engine::NodeRef> _byKey;
};

// A short flash that shows which object is meant.
void showFlashEffect(engine::Node& object);

}  // namespace kite
