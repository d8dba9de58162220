#pragma once
#include <deque>

#include "engine/node.h"

namespace engine {

// A window on a scene that is larger than itself. One finger moves the scene and lets it roll on,
// two fingers and the wheel zoom. What lies outside the scene's area never shows.
class ZoomView : public Node {
 public:
  struct Zooms {
    float smallest = 0.75f, largest = 1.5f;
  };
  // `area` is what there is to see, in the scene's own points.
  ZoomView(NodeRef scene, Rect area, Zooms zooms);

  float zoom() const { return _zoom; }
  Point focus() const { return _focus; }  // the scene's point in the middle of the view
  Rect seen() const;                      // in the scene's points
  void lookAt(Point focus, double seconds = 0) { lookAt(focus, _zoom, seconds); }
  void lookAt(Point focus, float zoom, double seconds);
  void stopRolling();
  // Two fingers are or were on it: what one of them does alone is no tap.
  bool pinched() const { return _pinched; }
  void onMove(std::function<void()> moved) { _moved = std::move(moved); }

  void layout() override;
  bool wheelAt(Point screen, Point by) override;

 protected:
  void cleaned() override { _moved = nullptr; }

 private:
  class Rolling;
  void press(const Touch& touch);
  void drag(const Touch& touch);
  void release(const Touch& touch);
  bool roll(double dt);
  float within(float zoom) const;
  Point within(Point focus) const;
  Point sceneAt(Point screen) const;
  void hold(Point scene, Point screen, float zoom);  // puts one on the other
  void show(Point focus, float zoom);

  NodeRef _scene;
  const Rect _area;
  const Zooms _zooms;
  Point _focus, _speed;
  float _zoom = 1;
  std::vector<Touch> _fingers;
  std::deque<Touch> _trail;  // of the last moment, for the speed
  bool _dragging = false, _pinched = false;
  std::function<void()> _moved;
};

}  // namespace engine
