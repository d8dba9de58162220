/*
 * Paints a sea as large as its node and lets three ships and a helicopter bob on it. The picture
 * is built during layout, because only then is the size known.
 */
#include "kite/module/login_module/backdrop.h"

#include "engine/sprite.h"
#include "look/scenery/fight.h"
#include "look/texts.h"

namespace kite {
namespace {

using namespace engine;

NodeRef ship(look::UnitKind kind, float width, Point at, float sway) {
  auto sprite = make<Sprite>(look::unitPicture(kind, look::Side::Own, width));
  sprite->setPosition(at);
  // Both moves cancel out, so the ship does not drift. At 2.3 seconds each way a round takes 4.6,
  // and the different times keep the ships out of step.
  sprite->run(forever(sequence({moveBy(sway, {0, 5}), moveBy(sway, {0, -5})})));
  return sprite;
}

// As large as the screen. The fleet lies between the horizon and the panels at the lower edge.
class Fleet final : public Node {
 public:
  void layout() override {
    // A layout at the same size keeps the sprites, and with them their motion, which would
    // otherwise start over.
    if (_for == size()) return;
    _for = size();
    removeChildren();
    add(make<Sprite>(look::fightSea(size()))->setPosition(size().width / 2, size().height / 2));
    const float middle = size().width / 2;
    add(ship(look::UnitKind::Warship, 200, {middle - 200, 700}, 2.3f));
    add(ship(look::UnitKind::Warship, 220, {middle + 205, 620}, 2.7f));
    add(ship(look::UnitKind::Carrier, 460, {middle - 40, 480}, 3.2f));
    add(ship(look::UnitKind::Helicopter, 130, {middle + 235, 505}, 1.1f));
  }

 private:
  Size _for;
};

}  // namespace

NodeRef fleetAtEvening() { return grow(make<Fleet>()); }

}  // namespace kite
