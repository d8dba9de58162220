/*
 * Provides the effects with which screens and lists appear: backdrops, slides, gates, a black
 * flash and a short block on touches. showEffect and showObjListAction share one path: placeOf
 * finds where a node belongs, the node is moved aside from there, and enter runs its way back as a
 * named action. The target lives as long as that action, so an entrance started again midway still
 * aims at the right place.
 */
#include "kite/kit/screen/ui_manager.h"

#include "engine/sprite.h"
#include "kite/game/game.h"
#include "kite/kit/screen/full_mask_manager.h"
#include "kite/kit/screen/layer_manager.h"
#include "look/widgets/window.h"

namespace kite {
namespace {

constexpr int aboveMasks = 100000;
constexpr auto entering = "entrance";

// Where a node belongs. An entrance that is still under way knows that better than its position.
std::shared_ptr<engine::Point> placeOf(engine::Node& node) {
  // A point expires with the entrance that holds it. Expired entries are erased, so that a new
  // node at an old address does not inherit a place.
  static std::map<const engine::Node*, std::weak_ptr<engine::Point>> targets;
  std::erase_if(targets, [](auto& entry) { return entry.second.expired(); });
  if (node.running(entering) && targets.contains(&node)) return targets[&node].lock();
  auto* top = &node;
  while (top->parent()) top = top->parent();
  // The layout runs from the topmost parent, because a box above may still have to place this
  // node.
  top->layoutNow();
  auto target = std::make_shared<engine::Point>(node.position());
  targets[&node] = target;
  return target;
}

// The last step holds the target for as long as the entrance lasts.
void enter(engine::Node& node, std::shared_ptr<engine::Point> target, engine::Action move) {
  node.run(engine::sequence(
               {std::move(move), engine::call([&node, target] { node.setPosition(*target); })}),
           entering);
}

}  // namespace

void addUIShowEffect(engine::Box& node, std::function<void()> clickHandler, BackdropFade fade) {
  const double fadeSeconds = fade == BackdropFade::FromStartPos ? 0.2 : 0.05;
  constexpr auto name = "layerColorBg";
  if (auto* former = node.find(name)) former->remove();
  auto backdrop = engine::grow(engine::make<look::Backdrop>(std::move(clickHandler)));
  backdrop->setName(name)->setOpacity(0)->run(engine::fadeIn(fadeSeconds));
  node.add(backdrop, -1);
}

void showEffect(engine::Node& root, OpenEffect effect) {
  if (effect != OpenEffect::FromLeft && effect != OpenEffect::FromRight) return;
  const auto target = placeOf(root);
  root.setPosition(*target + engine::Point{effect == OpenEffect::FromLeft ? -320.f : 320.f, 0});
  enter(root, target, engine::moveTo(0.3, *target));
}

void openEffect(engine::Box& root) {
  using namespace engine;
  constexpr double seconds = 0.5;
  const Size screen = the<Stage>().size();
  auto gates = make<Node>(screen);
  for (const float way : {1.f, -1.f}) {
    auto gate = make<Fill>(Size{screen.width, screen.height / 2}, look::palette::navy6);
    // On a screen 1280 high the gates are 640 high, with their middles at 960 and 320; each moves
    // 690, which takes it 50 beyond the edge.
    gate->setPosition(screen.width / 2, screen.height * (2 + way) / 4);
    gate->run(eased(moveBy(seconds, {0, way * (screen.height / 2 + 50)}), Ease::In));
    gates->add(gate);
  }
  gates->setName("openEffect")->run(sequence({wait(seconds), removeSelf()}));
  root.add(gates, 10);
}

void showObjListAction(const std::vector<engine::NodeRef>& objlist, const Entrance& params) {
  using namespace engine;
  const float distance = std::max(params.moveValue, 0.f);
  const Point way{distance * float(params.hdirection), distance * float(params.vdirection)};
  double delay = 0;
  for (const auto& node : objlist) {
    // Must come before stopActions: once the entrance is stopped, its point can no longer be
    // looked up.
    const auto target = placeOf(*node);
    node->stopActions();
    // Transparent and not hidden, so that it keeps its room in a box.
    node->setPosition(*target - way)->setOpacity(params.visible ? 255 : 0);
    auto move = moveTo(params.runTime, *target);
    if (params.easing) move = eased(move, *params.easing);
    const double fading = params.fadein ? params.opacityTime.value_or(params.runTime) : 0;
    // The delay grows before it is used: with the default of 0.05 the first node waits 0.05
    // seconds and the second 0.1. Nodes that were visible beforehand turn transparent at their
    // turn too; with a fading time of 0 they are back at once.
    enter(*node, target,
          sequence({wait(delay += params.delayTime),
                    together({move, sequence({fadeTo(0, 0), fadeIn(fading)})})}));
  }
}

void swichWithBackMask() {
  auto flash = engine::grow(engine::make<engine::Fill>(engine::Size{}, engine::Color::hex(0)));
  flash->setOpacity(0);
  flash->run(engine::sequence({engine::fadeIn(0.2), engine::fadeOut(0.2), engine::removeSelf()}));
  the<LayerManager>().getLayer(PLOT_LAYER)->add(flash, aboveMasks);
}

void addMaskTouch(double duration) {
  the<FullMaskManager>().showMask("addMaskTouch");
  the<FullMaskManager>().hideMask("addMaskTouch", duration);
}

}  // namespace kite
