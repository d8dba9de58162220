/*
 * Stacks a box from light, body and lid, with room for a prize between body and lid, and moves
 * these parts. shake() and peek() run on the box itself under the name "play", while lid, light
 * and prize have actions of their own. peek() and open() first call close(), which brings
 * everything back to rest, so they can start at any moment.
 */
#include "kite/module/activity_module/gift_box.h"

namespace kite::activity {

using namespace engine;
namespace festive = look::festive;

GiftBox::GiftBox(festive::BoxKind kind, float width, const std::string& palette)
    : Node(festive::boxSize(kind, width)) {
  const auto put = [this](PictureRef picture, int order) {
    auto sprite = make<Sprite>(std::move(picture));
    sprite->setPosition(size().width / 2, size().height / 2);
    add(sprite, order);
    return sprite;
  };
  _light = put(festive::burst(width * 1.7f), 0);
  _light->setBlend(Blend::Additive);
  _light->setOpacity(0);
  put(festive::boxHalf(kind, festive::Half::Body, width, palette), 1);
  _lid = put(festive::boxHalf(kind, festive::Half::Lid, width, palette), 3);
}

void GiftBox::shake(std::function<void()> done) {
  run(sequence({rotateTo(0.1, -12), rotateTo(0.1, 12), rotateTo(0.05, -5), rotateTo(0.05, 5),
                rotateTo(0.05, 0), call(done ? std::move(done) : [] {})}),
      "play");
}

void GiftBox::peek(std::function<void()> done) {
  close();
  liftLid(0.3, 0.06f);
  run(sequence({wait(0.5), call([this, done = std::move(done)] {
                  // A copy of its own, so the callback stays alive if it starts another movement
                  // and this action is dropped with all it holds.
                  const auto then = done;
                  liftLid(0.3, 0);
                  if (then) then();
                })}),
      "play");
}

void GiftBox::open(NodeRef prize, std::function<void()> done) {
  close();
  _prize = std::move(prize);
  const Point middle{size().width / 2, size().height / 2};
  _prize->setScale(0)->setPosition(middle);
  // Order 2 puts the prize before the body, at 1, and behind the lid, at 3.
  add(_prize, 2);
  liftLid(0.3, 0.34f);
  _lid->run(rotateTo(0.3, 14), "tilt");
  _prize->run(sequence({wait(0.2),
                        together({eased(scaleTo(0.3, 1), Ease::Out),
                                  eased(moveBy(0.3, {0, size().height * 0.2f}), Ease::Out)}),
                        call(done ? std::move(done) : [] {})}));
}

void GiftBox::close() {
  stop("play");
  setRotation(0);
  // Stopping leaves the parts wherever they were, so light, turn and place are set back by hand
  // below.
  for (auto* part : {&*_light, &*_lid}) part->stopActions();
  _light->setOpacity(0);
  _lid->setRotation(0)->setPosition(size().width / 2, size().height / 2);
  // The exchange empties _prize, so isOpen() is false from here on.
  if (_prize) std::exchange(_prize, nullptr)->remove();
}

// By a part of the height. Light comes out while it is up.
void GiftBox::liftLid(double seconds, float part) {
  // Measured from the place of rest and not from where the lid is now, so a part of 0 brings it
  // back exactly. At a height of 200 a part of 0.34 lifts it from 100 to 168.
  const float rest = size().height / 2;
  _lid->run(eased(moveTo(seconds, {size().width / 2, rest + part * size().height}), Ease::Out),
            "lift");
  _light->run(together({fadeTo(seconds, part > 0 ? 255 : 0), rotateBy(seconds, 20)}), "light");
}

}  // namespace kite::activity
