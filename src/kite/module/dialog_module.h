#pragma once
#include "kite/kit/screen/ui_module.h"

namespace kite {

// A window as large as its content, over a backdrop: title, close button, and what initUI() makes.
class DialogModule : public UIModule {
 protected:
  void setTitle(std::string title);
  virtual void closeClick() { close(); }
  virtual void outsideClick() {}  // a tap beside the window
  virtual float width() const { return 612; }

  void doLoad() override;
  engine::NodeRef frame(engine::NodeRef content) override;

 private:
  std::string _title;
  engine::NodeRef _window;
};

}  // namespace kite
