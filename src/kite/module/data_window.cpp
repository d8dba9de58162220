/*
 * Stacks a header box above the tabs and, if the window has a header function, refills the box
 * before the tabs refresh.
 */
#include "kite/module/data_window.h"

namespace kite {

engine::NodeRef DataModule::initUI() {
  return engine::column({.across = engine::Align::Fill},
                        {_header, engine::grow(TabUIModule::initUI())});
}

void DataModule::doRefresh() {
  if (_data.header) {
    _header->removeChildren();
    if (auto header = _data.header()) _header->add(std::move(header));
  }
  TabUIModule::doRefresh();
}

}  // namespace kite
