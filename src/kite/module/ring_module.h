#pragma once
#include "engine/zoom_view.h"
#include "kite/kit/screen/ui_module.h"
#include "look/theme.h"

namespace kite {

struct RingButton {
  std::int32_t operate = 0;  // the node's name
  std::string icon, caption;
  look::ButtonKind kind = look::ButtonKind::Blue;
  double angle = 0;         // degrees, counterclockwise from the right
  std::string detail = {};  // below the caption
  bool waits = false;       // a red dot calls the player
};

// A ring of buttons around something in the scene. It moves with the scene, and a tap beside its
// buttons closes it.
class RingModule : public UIModule {
 protected:
  virtual engine::Point centre() const = 0;         // in the scene
  virtual bool staysOpen() const { return false; }  // at a tap beside it

  void clearRing();
  void addToRing(const RingButton& button, std::function<void()> pressed);
  void addTitle(engine::NodeRef title);  // above it

  engine::NodeRef initUI() override;
  void toAdd() override;

 private:
  static constexpr float radius = 112, buttonSide = 70;
  static engine::Point focusFor(const engine::ZoomView& view, engine::Point centre);
  bool isOnButton(engine::Point screen) const;

  const engine::NodeRef _ring = engine::make<engine::Node>(engine::Size{2 * radius, 2 * radius});
  std::vector<engine::Node*> _buttons;  // with their captions
};

}  // namespace kite
