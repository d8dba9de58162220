/*
 * Wraps a module's content in a titled dialog that pops in over a backdrop, and passes its close
 * control and taps beside it to separate handlers.
 */
#include "kite/module/dialog_module.h"

#include "kite/kit/screen/ui_manager.h"
#include "look/widgets/window.h"

namespace kite {

// Before frame() has run, the title is only kept for it; afterwards the open dialog changes too.
void DialogModule::setTitle(std::string title) {
  _title = std::move(title);
  if (_window) look::setDialogTitle(*_window, _title);
}

void DialogModule::doLoad() {
  UIModule::doLoad();
  awaitAnswers();
  addUIShowEffect(
      getRoot(), [this] { outsideClick(); },
      hasStartPos() ? BackdropFade::FromStartPos : BackdropFade::Quick);
  // Needs the _window that frame() sets, so the interface must have been built by now.
  look::popIn(*_window);
}

engine::NodeRef DialogModule::frame(engine::NodeRef content) {
  _window = look::dialog({.title = _title, .width = width(), .closed = [this] { closeClick(); }},
                         std::move(content));
  _window->listen({});  // a tap on it is not one beside it
  return _window;
}

}  // namespace kite
