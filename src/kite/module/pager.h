#pragma once
#include <functional>
#include "engine/box.h"
#include "engine/pages.h"

namespace kite {

// An arrow that turns to the previous (-1) or next (1) of several things.
engine::NodeRef turnArrow(int way, std::function<void()> turn);
engine::NodeRef nudging(engine::NodeRef arrow, int way);  // it points outward again and again

// Pages that a swipe or an arrow turns. The arrows nudge outward, and hide at the first and last
// page. Pages count from 0.
class Pager final : public engine::Box {
 public:
  Pager(engine::Size size, std::function<engine::NodeRef(int page)> make,
        std::function<void(int page)> turned);
  void show(int count, int page);  // makes the pages anew

 private:
  void turn(int way);
  void tell(int page);

  const engine::Ref<engine::Pages> _pages;
  const engine::NodeRef _previous, _next;
  const std::function<void(int)> _turned;
  static constexpr int none = -1;
  int _turningTo = none;  // by an arrow; that page has been told already
};

}  // namespace kite
