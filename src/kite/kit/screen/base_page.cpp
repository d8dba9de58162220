/*
 * Shows a page by attaching its root to the container and hides it by detaching it.
 */
#include "kite/kit/screen/base_page.h"

namespace kite {

void BasePage::setContainer(engine::NodeRef container, int zorder) {
  _container = std::move(container);
  _zorder = zorder;
}

void BasePage::load() {
  View::load();
  showPage();
}

void BasePage::unload() {
  View::unload();
  hidePage();
}

void BasePage::showPage() {
  build();
  // A page already shown isn't added twice; a new container counts from the next showing.
  if (!isPageShow() && _container) _container->add(&getRoot(), _zorder);
  refresh();
  awaitAnswers();
}

void BasePage::hidePage() { getRoot().detach(); }

}  // namespace kite
