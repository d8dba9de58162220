#pragma once
#include "kite/kit/screen/ui_module.h"
#include "look/widgets/window.h"

namespace kite {

// A window over the whole screen: title, close button, and the content of initUI() below them.
//
//   class DiaryModule final : public BaseWindow {
//     engine::NodeRef initUI() override {
//       setTitle(getLang("diary_title"));
//       return engine::column({.gap = 8}, {_text, look::button(getLang("diary_more"), ask)});
//     }
//     void doRefresh() override { _text->setText(the<DiaryManager>().text()); }
//     void registerAll() override { refreshOn<DiaryRsp, DiaryNotify>(); }
//
//     const engine::Ref<engine::Label> _text = engine::make<engine::Label>("");
//   };
//   const ModuleRow<DiaryModule, DiaryMod> row{{.number = 12}};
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
