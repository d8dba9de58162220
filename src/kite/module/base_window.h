#pragma once
#include "kite/kit/ui_module.h"
#include "look/widgets/window.h"

namespace kite {

// A window over the whole screen: title, close button, and the content of initUI() below them.
class BaseWindow : public UIModule {
 public:
  BaseWindow();

 protected:
  void setTitle(std::string title) { _window->setTitle(std::move(title)); }
  look::Button& getCloseBtn() { return _window->closeButton(); }
  virtual void closeClick() { close(); }

  void doLoad() override;
  void doUnLoad(Reopen reopen) override;
  engine::NodeRef frame(engine::NodeRef content) override;

 private:
  const engine::Ref<look::FullWindow> _window;
  std::shared_ptr<void> _coversScene;
};

}  // namespace kite
