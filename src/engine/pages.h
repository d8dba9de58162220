#pragma once
#include "engine/scroll.h"

namespace engine {

// One page at a time, as wide as the view; a swipe turns to the next. Pages are made when they
// come near and removed when they are far. Numbers count from 0.
class Pages : public Scroll {
 public:
  enum class Turn { Jump, Glide };

  explicit Pages(std::function<NodeRef(int page)> make);
  void setCount(int count);  // makes all pages anew
  int count() const { return int(_pages.size()); }
  int page() const { return _page; }
  // Reported when the page has arrived, also if it was there already; a jump arrives at once.
  void turnTo(int page, Turn how = Turn::Glide);
  void onPage(std::function<void(int page)> arrived) { _arrived = std::move(arrived); }

  bool wheel(Point) override { return false; }  // a list around the pages may turn

 protected:
  Size contentSize(float widest) override;
  void scrolled() override;
  void released(Point speed) override;
  Point restingPlace() const override { return {float(_page) * size().width, 0}; }
  void rested() override;
  void cleaned() override;

 private:
  std::function<NodeRef(int)> _make;
  std::function<void(int)> _arrived;
  std::vector<NodeRef> _pages;
  int _page = 0;
  bool _asked = false;  // for a turn that has not been reported yet
};

}  // namespace engine
