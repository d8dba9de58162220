#pragma once
#include "kite/kit/screen/view.h"

namespace kite {

// A page inside a screen: a tab, a panel. Whoever made it loads it to show it and unloads it to
// hide it; what it shows waits meanwhile.
class BasePage : public View {
 public:
  BasePage() = default;
  explicit BasePage(engine::NodeRef container, int zorder = 2) { setContainer(container, zorder); }
  void setContainer(engine::NodeRef container, int zorder = 2);

  void load() override;
  void unload() override;
  // Shows or hides the page, which keeps listening. Showing it also refreshes it.
  virtual void showPage();
  virtual void hidePage();
  bool isPageShow() const { return getRoot().parent() != nullptr; }

 private:
  engine::NodeRef _container;
  int _zorder = 2;
};

}  // namespace kite
