#pragma once
#include "kite/kit/screen/view.h"

namespace kite {

// A page inside a screen: a tab, a panel. Its owner loads it to show it and unloads it to hide it.
// A hidden page keeps its content.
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
