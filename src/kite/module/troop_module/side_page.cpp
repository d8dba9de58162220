#include "kite/module/troop_module/side_page.h"

#include "kite/kit/screen/popup.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "look/widgets/window.h"

namespace kite {

using namespace engine;

// The page lies among the windows, so that those which it opens come above it.
void SidePage::load() {
  View::load();
  build();
  refresh();
  NodeRef shown = &getRoot();
  if (_close == Close::OutsideTap) {
    // The page has a backdrop of its own, since unload() shields the editor from the second tap.
    shown = grow(look::dimmed(shown, [this] { unload(); }));
  }
  the<Popups>().open(*this, _name, shown, Close::ByButton, {.layer = FRAME_LAYER});
}

void SidePage::unload() {
  if (isLoaded()) _editor.sideClosed();
  the<Popups>().closeAll(*this);
  View::unload();
}

bool SidePage::isOpen() const { return isLoaded() && the<Popups>().isOpen(_name); }

NodeRef SidePage::frame(NodeRef content) {
  auto window =
      look::dialog({.title = _title, .closed = [this] { closeClick(); }}, std::move(content));
  window->listen({});  // a tap on it is not one beside it
  return window;
}

NodeRef SidePage::listRoom(NodeRef list, float height) {
  return stack({.height = height}, {grow(std::move(list))});
}

}  // namespace kite
