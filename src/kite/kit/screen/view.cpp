#include "kite/kit/screen/view.h"

namespace kite {

View::View() : _root(engine::stack({})) { engine::grow(_root); }

// Nodes hold callbacks into this object.
View::~View() { _root->remove(); }

void View::dispose() {
  _root->remove();
  Processable::dispose();
}

void View::build() {
  if (_isCreated) return;
  if (auto content = frame(initUI())) _root->add(std::move(content));
  _isCreated = true;
}

void View::refresh() {
  if (_isCreated && isLoaded()) doRefresh();
}

void View::refreshAt(EventManager::Key event) {
  listen(event, {}, [this](void*) { refresh(); });
}

}  // namespace kite
