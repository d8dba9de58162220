/*
 * Puts a TabHost into a window: initUI() builds it, and load, unload and refresh are passed on to
 * it.
 */
#include "kite/module/tab_ui_module.h"

#include "kite/event/event_name.h"
#include "kite/kit/screen/badges.h"

namespace kite {

engine::NodeRef TabUIModule::initUI() {
  auto room = engine::stack({});
  _tabs = std::make_unique<TabHost>(getTabs(), tabsStyle());
  _tabs->setContainer(room);
  return room;
}

void TabUIModule::doLoad() {
  BaseWindow::doLoad();
  // Must come before load(), which reads this number to choose the opening tab.
  _tabs->setFirst(firstTab());
  _tabs->load();
  // Counts known before the opening are set here; later ones come through the event below.
  for (const auto& [index, count] : the<Badges>().of(getModuleName()))
    _tabs->setUnread(index, count);
  addEvent<EventName::TAB_MODULE_SET_UNREAD>([this](auto& unread) {
    if (unread.modName == getModuleName()) _tabs->setUnread(unread.index, unread.value);
  });
}

void TabUIModule::doUnLoad(Reopen reopen) {
  if (_tabs) _tabs->unload();  // it may have closed itself before it was built
  BaseWindow::doUnLoad(reopen);
}

void TabUIModule::doRefresh() { _tabs->refresh(); }

}  // namespace kite
