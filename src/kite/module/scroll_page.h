#pragma once
#include "engine/scroll.h"
#include "kite/kit/base_page.h"

namespace kite {

// A page of unlike parts that may be higher than the screen, with a bar below them that stays. Both
// are made anew at each refresh; the page keeps the place that it is scrolled to.
class ScrollPage : public BasePage {
 public:
  using Make = std::function<engine::NodeRef()>;
  explicit ScrollPage(Make content, Make bar = {})
      : _content(std::move(content)), _bar(std::move(bar)) {}

 private:
  engine::NodeRef initUI() override {
    return engine::grow(engine::column({.across = engine::Lie::Fill},
                                       {engine::grow(engine::make<engine::Scroll>(_room)), _foot}));
  }
  void doRefresh() override {
    _room->removeChildren();
    _room->add(_content());
    _foot->removeChildren();
    if (_bar) _foot->add(_bar());
  }

  const Make _content, _bar;
  const engine::BoxRef _room = engine::column({.across = engine::Lie::Fill}, {});
  const engine::BoxRef _foot = engine::column({.across = engine::Lie::Fill}, {});
};

inline std::function<std::unique_ptr<BasePage>()> scrollPage(ScrollPage::Make content,
                                                             ScrollPage::Make bar = {}) {
  return [=] { return std::make_unique<ScrollPage>(content, bar); };
}

}  // namespace kite
