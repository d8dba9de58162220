#pragma once
#include <functional>

#include "engine/sprite.h"
#include "look/festive/boxes.h"

namespace kite::activity {

// A gift box or a chest that holds a prize. Its movements run while it is on the screen; one that
// is cut short by close() or by another never calls back.
class GiftBox final : public engine::Node {
 public:
  // The palette is one of look::festive::colorsOf().
  GiftBox(look::festive::BoxKind kind, float width, const std::string& palette);

  void shake(std::function<void()> done = {});
  // The lid lifts over light for half a second.
  void peek(std::function<void()> done = {});
  // Opens, and the prize rises out of it and stays.
  void open(engine::NodeRef prize, std::function<void()> done = {});
  void close();  // at once
  bool isOpen() const { return bool(_prize); }

 private:
  void liftLid(double seconds, float points);

  engine::Ref<engine::Sprite> _light, _lid;
  engine::NodeRef _prize;
};

}  // namespace kite::activity
