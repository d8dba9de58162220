/*
 * Moves a few cards around a ring, one place at a time. _front alone records the order: placeOf()
 * derives the place of a card from it, and put() sets or moves the card there. Arrows, swipes and
 * taps at the side all end in turn(), which does nothing while a turn runs, while the carousel is
 * locked or with fewer than two cards.
 */
#include "kite/module/activity_module/carousel.h"

#include "engine/stage.h"
#include "engine/thumb.h"
#include "kite/kit/audio_manager.h"
#include "kite/module/pager.h"

namespace kite::activity {

using namespace engine;

Carousel::Carousel(CarouselStyle style, std::vector<NodeRef> cards, std::function<void()> turned)
    : Node(style.size), _style(style), _turned(std::move(turned)) {
  auto ring = make<Node>(style.size);
  add(ring->setPosition(style.size.width / 2, style.size.height / 2));
  for (auto& card : cards) {
    const Size size = card->wantedSize(style.size.width);
    card->giveSize(size);
    auto holder = make<Node>(size);
    holder->add(card->setPosition(size.width / 2, size.height / 2));
    auto cover = make<Node>(size);
    // Order 1 lays the cover above the card, so that it comes before the card's own buttons.
    holder->add(cover->setPosition(size.width / 2, size.height / 2), 1);
    const int number = int(_cards.size()) + 1;
    cover->setName("card" + std::to_string(number));
    // A card at the left reaches the front by moving right, any other by moving left. The place is
    // looked up at the tap, since it changes with each turn.
    onTap(*cover, [this, number] { turn(placeOf(number) == Left ? 1 : -1); },
          {.look = TapStyle::Look::None});
    ring->add(holder);
    _cards.push_back({holder, cover});
  }
  // One card is its own front, and without cards this is 0. placeOf() is then never called, so it
  // does not divide by 0.
  _front = std::min(2, int(_cards.size()));
  for (int i = 1; i <= std::ssize(_cards); ++i) put(_cards[std::size_t(i) - 1], placeOf(i), 0);
  if (_cards.size() < 2) return;
  for (int way : {-1, 1}) {
    constexpr int turnSound = 1005;
    constexpr float margin = 26;
    auto arrow = nudging(turnArrow(way,
                                   [this, way] {
                                     turn(way);
                                     the<AudioManager>().playAudio(turnSound);
                                   }),
                         way);
    arrow->giveSize(arrow->wantedSize(style.size.width));
    add(arrow->setPosition(way < 0 ? margin : style.size.width - margin, style.size.height / 2), 1);
  }
  listenToSwipes(*ring);
}

// With only two cards, the one behind stands at the left.
Carousel::Place Carousel::placeOf(int card) const {
  // Adding the count keeps the remainder from being negative. With three cards and 2 in front,
  // card 1 gives 2, which is Left, and card 3 gives 1, which is Right.
  const int count = int(_cards.size()), after = (card - _front + count) % count;
  if (after == 0) return Front;
  return after == count - 1 ? Left : Right;
}

void Carousel::put(Card& card, Place place, double seconds) {
  constexpr int frontOrder = 20, sideOrder = 10;
  const bool isFront = place == Front;
  const Point middle{_style.size.width / 2, _style.size.height / 2};
  // The place is also the direction, -1, 0 or 1. A rise of 30 puts the front card 15 below the
  // middle and the others 15 above it.
  const Point at =
      middle + Point{float(place) * _style.apart, _style.rise * (isFront ? -0.5f : 0.5f)};
  const float light = isFront ? 1 : _style.sideLight;
  card.node->setOrder(isFront ? frontOrder : sideOrder);
  card.cover->setVisible(!isFront);
  // The light is kept in the card, so the next turn starts from the present one. The reference
  // stays valid because _cards does not grow after the constructor.
  const auto shine = [&card](double now) {
    card.light = float(now);
    card.node->setFilter({card.light, card.light, card.light});
  };
  if (seconds == 0) {
    card.node->setPosition(at)->setScale(isFront ? 1 : _style.sideScale);
    card.node->setOpacity(isFront ? 255 : _style.sideOpacity);
    return shine(light);
  }
  card.node->run(
      sequence({together({moveTo(seconds, at), scaleTo(seconds, isFront ? 1 : _style.sideScale),
                          fadeTo(seconds, isFront ? 255 : _style.sideOpacity),
                          change(seconds, card.light, light, shine)}),
                call([this] { _isTurning = false; })}),
      "turn");
}

void Carousel::turn(int way) {
  constexpr double seconds = 0.3;
  const int count = int(_cards.size());
  if (_isTurning || _isLocked || count < 2) return;
  _isTurning = true;
  // Counts from 0 for the remainder and back to 1. With 2 of three in front, way -1 gives 5 % 3 +
  // 1 = 3, the card at the right, and way 1 gives 1.
  _front = (_front - 1 - way + count) % count + 1;
  for (int i = 1; i <= count; ++i) put(_cards[std::size_t(i) - 1], placeOf(i), seconds);
  // Comes after the change of _front, so that front() already names the new card.
  if (_turned) _turned();
}

// A swipe to the left turns that way; any other turns to the right.
void Carousel::listenToSwipes(Node& ring) {
  ring.listen({.began =
                   [this](const Touch&) {
                     _isSwiped = false;
                     return true;
                   },
               .moved =
                   [this, &ring](const Touch& touch) {
                     const Point way = touch.moved();
                     // A finger that has not moved farther than dragBegins along either axis is
                     // not swiping yet, so a small shift turns nothing.
                     if (_isSwiped || std::max(std::abs(way.x), std::abs(way.y)) <= dragBegins)
                       return;
                     _isSwiped = true;
                     stage()->claim(touch.finger, ring);
                   },
               .ended =
                   [this](const Touch& touch) {
                     // The flag is cleared even if turn() refuses. A drag straight up or down has
                     // passed the limit too, and counts as one to the right.
                     if (std::exchange(_isSwiped, false)) turn(touch.moved().x < 0 ? -1 : 1);
                   },
               .cancelled = [this](const Touch&) { _isSwiped = false; },
               .drags = true});
}

}  // namespace kite::activity
