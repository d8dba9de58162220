/*
 * Keeps the scene hidden for as long as a full-screen window is loaded, and puts the module's
 * content into that window.
 */
#include "kite/module/base_window.h"

namespace kite {

BaseWindow::BaseWindow() : _window(engine::make<look::FullWindow>("", [this] { closeClick(); })) {}

void BaseWindow::doLoad() {
  UIModule::doLoad();
  awaitAnswers();
  _coversScene = the<LayerManager>().hideScene();
}

void BaseWindow::doUnLoad(Reopen reopen) {
  // Gives up the handle from hideScene() before the base class unloads.
  _coversScene = nullptr;
  UIModule::doUnLoad(reopen);
}

engine::NodeRef BaseWindow::frame(engine::NodeRef content) {
  _window->setContent(std::move(content));
  return engine::grow(_window);
}

}  // namespace kite
