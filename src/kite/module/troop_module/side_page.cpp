#include "kite/module/troop_module/side_page.h"

#include "kite/kit/screen/popup.h"
#include "kite/module/troop_module/army_setting_page.h"
#include "look/widgets/window.h"

namespace kite {

using namespace engine;

// It stands among the windows, so that those which it opens come above it.
void SidePage::load() {
  View::load();
  build();
  refresh();
  the<Popups>().open(*this, _name, &getRoot(), Close::ByButton, {.layer = FRAME_LAYER});
}

void SidePage::unload() {
  if (isLoaded()) _editor.sideClosed();
  the<Popups>().closeAll(*this);
  View::unload();
}

NodeRef SidePage::frame(NodeRef content) {
  return look::dialog({.title = _title, .closed = [this] { closeClick(); }}, std::move(content));
}

NodeRef SidePage::listRoom(NodeRef list, float height) {
  return stack({.height = height}, {grow(std::move(list))});
}

}  // namespace kite
