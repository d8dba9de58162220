#pragma once
#include "engine/scroll.h"
#include "kite/kit/screen/base_page.h"

namespace kite {

// A page whose content is made anew at each refresh. For small ones, such as the tabs of a detail
// window:
//   Tab{"common_10049", nodePage([this] { return propertiesOf(officer()); })}
class NodePage : public BasePage {
 public:
  using Make = std::function<engine::NodeRef()>;
  explicit NodePage(Make content, engine::BoxRef room = engine::stack({}))
      : _room(std::move(room)), _content(std::move(content)) {}

 protected:
  engine::NodeRef initUI() override { return engine::grow(_room); }
  void doRefresh() override { refill(*_room, _content); }
  static void refill(engine::Box& room, const Make& make) {
    room.removeChildren();
    if (auto content = make ? make() : nullptr) room.add(std::move(content));
  }

  const engine::BoxRef _room;

 private:
  const Make _content;
};

// A page that may be higher than the screen, with a bar that stays below it. The page stays
// scrolled to the same place when it is refreshed.
class ScrollPage : public NodePage {
 public:
  explicit ScrollPage(Make content, Make bar = {})
      : NodePage(std::move(content), engine::column({.across = engine::Align::Fill}, {})),
        _bar(std::move(bar)) {}

 private:
  engine::NodeRef initUI() override {
    return engine::grow(engine::column({.across = engine::Align::Fill},
                                       {engine::grow(engine::make<engine::Scroll>(_room)), _foot}));
  }
  void doRefresh() override {
    NodePage::doRefresh();
    refill(*_foot, _bar);
  }

  const Make _bar;
  const engine::BoxRef _foot = engine::column({.across = engine::Align::Fill}, {});
};

inline std::function<std::unique_ptr<BasePage>()> nodePage(NodePage::Make content) {
  return [=] { return std::make_unique<NodePage>(content); };
}
inline std::function<std::unique_ptr<BasePage>()> scrollPage(NodePage::Make content,
                                                             NodePage::Make bar = {}) {
  return [=] { return std::make_unique<ScrollPage>(content, bar); };
}

}  // namespace kite
