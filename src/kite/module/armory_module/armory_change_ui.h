#pragma once
#include "kite/kit/screen/base_page.h"

namespace kite {

namespace EventName {

// The host of the switcher moves its own content by it.
struct ARMORY_SHOW_CHANGE {
  bool isOpen;
};

}  // namespace EventName

// A folding row of buttons that leads between the first two factories and the refit plant. It shows
// nothing while none of them is built.
class ArmoryChangeUI final : public BasePage {
 public:
  void setBg(engine::NodeRef background);  // the host's, shown and hidden with the buttons

 private:
  engine::NodeRef initUI() override;
  void doRefresh() override;

  bool _isOpen = false;
  engine::NodeRef _background, _fold;
  const engine::BoxRef _buttons = engine::row({.gap = 10, .padding = {14, 8}}, {});
};

}  // namespace kite
