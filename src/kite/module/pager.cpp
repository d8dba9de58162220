/*
 * Pages turned by swipes or arrows, with each new page told to the owner once. An arrow tells its
 * page when the turn starts, a swipe when the page is reported.
 */
#include "kite/module/pager.h"

#include "engine/action.h"
#include "engine/sprite.h"
#include "engine/thumb.h"
#include "engine/touch.h"
#include "look/pictures.h"

namespace kite {

using namespace engine;

NodeRef turnArrow(int way, std::function<void()> turn) {
  auto arrow = make<Sprite>(look::picture::turnArrow());
  // A width scale of -1 mirrors the picture for the way back.
  arrow->setScale(float(way), 1);
  auto area = stack({.width = 48, .height = 100}, {arrow});
  area->setName(way < 0 ? "previous" : "next");
  onTap(*area, std::move(turn), {.limit = thumbRoll});
  return area;
}

NodeRef nudging(NodeRef arrow, int way) {
  const float far = 10 * float(way);
  // The two moves cancel out, so the arrow doesn't wander off.
  arrow->run(forever(sequence({moveBy(0.3, {far, 0}), moveBy(0.5, {-far, 0}), wait(0.2)})));
  return arrow;
}

Pager::Pager(Size size, std::function<NodeRef(int)> make, std::function<void(int)> turned)
    : Box(Flow::Stack, {.width = size.width, .height = size.height}, {}),
      _pages(engine::make<Pages>(std::move(make))),
      _previous(nudging(turnArrow(-1, [this] { turn(-1); }), -1)),
      _next(nudging(turnArrow(1, [this] { turn(1); }), 1)),
      _turned(std::move(turned)) {
  add(grow(_pages));
  add(grow(row({.padding = {14, 0}}, {_previous, space(), _next})));
  _pages->onPage([this](int page) {
    // The mark is cleared whichever page arrives. After an arrow to page 3 the report of 3 is
    // dropped; others are told.
    if (std::exchange(_turningTo, none) != page) tell(page);
  });
}

void Pager::show(int count, int page) {
  // A mark left by an unfinished turn would block both arrows.
  _turningTo = none;
  _pages->setCount(count);
  if (count > 0) _pages->turnTo(std::clamp(page, 0, count - 1), Pages::Turn::Jump);
}

void Pager::turn(int way) {
  const int page = _pages->page() + way;
  // Further taps are ignored until the running turn has been reported.
  if (_turningTo != none || page < 0 || page >= _pages->count()) return;
  _turningTo = page;
  _pages->turnTo(page);
  tell(page);
}

void Pager::tell(int page) {
  _previous->setVisible(page > 0);
  _next->setVisible(page + 1 < _pages->count());
  _turned(page);
}

}  // namespace kite
