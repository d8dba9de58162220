#pragma once
#include <functional>
#include <vector>

#include "engine/node.h"

namespace kite::activity {

// How the cards beside the front one look. The defaults suit chests.
struct CarouselStyle {
  engine::Size size{600, 360};
  float apart = 200;  // from the front card's middle to those of the others
  float rise = 30;    // so much higher they stand, half above and half below the middle
  float sideScale = 0.6f;
  int sideOpacity = 255;
  float sideLight = 0.55f;
};

// Up to three things side by side: officers, pools or chests. The one in front is chosen. Arrows, a
// tap on another card and a swipe turn them. Only the front card's own buttons take taps.
class Carousel final : public engine::Node {
 public:
  // `turned` is called as a turn begins, so that prices and prizes follow at once. The cards need
  // sizes of their own. The second one stands in front at first.
  Carousel(CarouselStyle style, std::vector<engine::NodeRef> cards, std::function<void()> turned);

  int front() const { return _front; }                 // from 1
  void setLocked(bool locked) { _isLocked = locked; }  // no turns, such as while a chest opens
  void turn(int way);  // the cards move to the left (-1) or to the right (1)

 protected:
  void cleaned() override { _turned = nullptr; }

 private:
  enum Place : std::int8_t { Left = -1, Front, Right };
  struct Card {
    engine::NodeRef node, cover;  // the cover takes the taps at the side
    float light = 1;
  };
  Place placeOf(int card) const;
  void put(Card& card, Place place, double seconds);
  void listenToSwipes(engine::Node& ring);  // the cards, without the arrows

  const CarouselStyle _style;
  std::function<void()> _turned;
  std::vector<Card> _cards;
  int _front = 1;
  bool _isTurning = false, _isLocked = false, _isSwiped = false;
};

}  // namespace kite::activity
