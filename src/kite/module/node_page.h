#pragma once
#include "kite/kit/base_page.h"

namespace kite {

// A page whose content is made anew at each refresh. For small ones, such as the tabs of a detail
// window:
//   Tab{"common_10049", nodePage([this] { return propertiesOf(officer()); })}
class NodePage final : public BasePage {
 public:
  explicit NodePage(std::function<engine::NodeRef()> make) : _make(std::move(make)) {}

 private:
  engine::NodeRef initUI() override { return engine::grow(_room); }
  void doRefresh() override {
    _room->removeChildren();
    if (auto content = _make()) _room->add(std::move(content));
  }

  const std::function<engine::NodeRef()> _make;
  const engine::BoxRef _room = engine::stack({});
};

inline std::function<std::unique_ptr<BasePage>()> nodePage(std::function<engine::NodeRef()> make) {
  return [make = std::move(make)] { return std::make_unique<NodePage>(make); };
}

}  // namespace kite
