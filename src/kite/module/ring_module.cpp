/*
 * Builds a ring of buttons around a point of the scene and scrolls the scene until the ring fits
 * on the screen. Buttons, captions and title hang on the one node `_ring`, which initUI sets up
 * for touches and toAdd places in the scene. `_buttons` holds plain pointers to children of that
 * node, so the two are emptied together in clearRing. The title comes after the buttons, because
 * its height depends on where they stand.
 */
#include "kite/module/ring_module.h"

#include "engine/sprite.h"
#include "kite/kit/angles.h"
#include "kite/manager/world/scene_manager.h"
#include "look/hud.h"
#include "look/widgets/button.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

NodeRef RingModule::initUI() {
  // Every press on the screen: one beside the buttons ends the ring, and goes on to what it hit.
  _ring->listen({.began = [this](auto& touch) { return !isOnButton(touch.at) && !staysOpen(); },
                 .ended = [this](auto&) { close(); },
                 .swallow = false,
                 .capture = true});
  return _ring;
}

void RingModule::toAdd() {
  constexpr double scrollTime = 0.1;
  const auto scene = the<SceneManager>().getScene();
  if (!scene) return;
  getRoot().setPosition(centre());
  scene->objects().add(&getRoot(), Scene::aboveObjects * 2);
  // A ring that already fits leaves the focus as it is, and then no scroll is sent.
  if (const Point focus = focusFor(scene->view(), centre()); focus != scene->view().focus())
    dispatchEvent(EventName::SCENE_FOCUS_TO{focus, scrollTime});
  _ring->setScale(0.6f);
  _ring->run(sequence({eased(scaleTo(0.1, 1.06f), Ease::Out), scaleTo(0.08, 1)}));
}

// The focus that has the whole ring on the screen, clear of what lies at its edges.
Point RingModule::focusFor(const ZoomView& view, Point centre) {
  const auto scene = the<SceneManager>().getSceneId();
  const bool isMap = scene != BASE_SCENE;
  // On a map the ring has a title above it. Maps of wars show their figures below the player's.
  const float top = !isMap ? 150 : scene == WORLD_SCENE ? 390 : 480;
  // The ring's reach is in units of the scene, while the margins are sizes on the screen and so
  // are divided by the zoom. On the left that makes 147 + 140 = 287 at zoom 1, and 147 + 280 = 427
  // at zoom 0.5.
  const Rect seen = view.seen();
  const float reach = radius + buttonSide / 2;
  const float left = reach + 140 / view.zoom();  // beside the list of queues
  const float right = reach + 100 / view.zoom();
  const float above = reach + top / view.zoom();
  const float below = reach + (isMap ? 340 : 250) / view.zoom();
  // How far the focus must move along one axis: nothing between low and high, else the distance
  // past the nearer limit. With limits 100 and 500, a centre at 50 gives -50. When the view is too
  // small for both margins, low exceeds high, and the centre goes midway between them, where
  // std::clamp would be undefined.
  const auto shift = [](float at, float low, float high) {
    return low > high ? at - (low + high) / 2 : at - std::clamp(at, low, high);
  };
  return view.focus() + Point{shift(centre.x, seen.x + left, seen.x + seen.width - right),
                              shift(centre.y, seen.y + below, seen.y + seen.height - above)};
}

void RingModule::clearRing() {
  _ring->removeChildren();
  _buttons.clear();
  auto band = make<Sprite>(look::hud::ring(radius));
  band->setPosition(radius, radius);
  _ring->add(band);
}

void RingModule::addToRing(const RingButton& wanted, std::function<void()> pressed) {
  const Point at = getPointByDistanceAndAngle({radius, radius}, radius, wanted.angle);
  auto button = look::roundButton(wanted.icon, pressed, wanted.kind, buttonSide);
  button->setName(std::to_string(wanted.operate))->setPosition(at);
  if (wanted.waits) button->badge().setDot(true);

  auto caption = column({.padding = {10, 2}},
                        {make<Label>(wanted.caption, look::bodyText(look::type::count))});
  if (!wanted.detail.empty()) caption->add(make<Label>(wanted.detail, look::quietText(14)));
  auto strip = look::inset({}, {caption});
  // The caption hangs by its top edge, 6 units above the lower edge of the button, so it overlaps
  // the button a little.
  strip->setAnchor(0.5f, 1)->setPosition(at.x, at.y - buttonSide / 2 + 6);
  onTap(*strip, std::move(pressed));
  _ring->add(button);
  _ring->add(strip, 1);
  // The caption is listed too, so that a tap on it counts as one on the button and does not end
  // the ring.
  _buttons.insert(_buttons.end(), {button.get(), strip.get()});
}

void RingModule::addTitle(NodeRef title) {
  // A button higher than 168, which is 1.5 times the radius, takes up the top. The title then
  // stands at 264 instead of 200.
  const bool isTopFree = std::ranges::none_of(
      _buttons, [](auto* button) { return button->position().y > 1.5f * radius; });
  title->setAnchor(0.5f, 0)->setPosition(radius, isTopFree ? 2 * radius - 24 : 2 * radius + 40);
  _ring->add(std::move(title), 1);
}

bool RingModule::isOnButton(Point screen) const {
  return std::ranges::any_of(_buttons,
                             [=](auto* button) { return button->hit(button->fromScreen(screen)); });
}

}  // namespace kite
