/*
 * Runs a row of tabs whose pages are built when first chosen and kept afterwards, with one page
 * open at a time. A tap and a call to setSelectedIndex() both go through the button row, which
 * calls back into select(); that asks the gate, unloads the former page and loads the new one.
 * Button numbers and _selected start at 1, with 0 for no choice, while _tabs and _pages are
 * indexed from 0.
 */
#include "kite/module/tab_host.h"

#include "kite/kit/text/lang.h"

namespace kite {
namespace {

std::vector<std::string> labels(const std::vector<Tab>& tabs) {
  std::vector<std::string> texts;
  for (const auto& tab : tabs) texts.push_back(tab.labelNow ? "" : getLang(tab.label));
  return texts;
}

}  // namespace

engine::NodeRef tabBar(engine::NodeRef tabs) {
  constexpr float margin = look::measure::screenMargin;
  return engine::column({.padding = {margin, 8, margin, 3}, .across = engine::Align::Fill},
                        {std::move(tabs)});
}

TabHost::TabHost(std::vector<Tab> tabs, look::TabsStyle style)
    : _tabs(std::move(tabs)),
      _pages(_tabs.size()),
      _buttons(look::tabs(
          labels(_tabs), [this](int index) { select(index); }, style)),
      _room(engine::stack({})) {}

engine::NodeRef TabHost::initUI() {
  auto bar = tabBar(_buttons);
  bar->setVisible(_tabs.size() > 1);
  return engine::grow(engine::column({.across = engine::Align::Fill}, {bar, engine::grow(_room)}));
}

void TabHost::load() {
  BasePage::load();
  if (_selected == 0) setSelectedIndex(_first);
  // A refused gate leaves _selected at 0, so the other tabs are tried in order until one opens. If
  // none does, no page is open and _selected stays 0.
  for (int index = 1; _selected == 0 && index <= int(_tabs.size()); ++index)
    if (index != _first) setSelectedIndex(index);  // its gate was closed
}

void TabHost::unload() {
  if (_selected != 0 && _pages[_selected - 1]) _pages[_selected - 1]->unload();
  _selected = 0;
  BasePage::unload();
}

void TabHost::setSelectedIndex(int index) {
  relabel();
  // An index that is out of range or hidden gives way to the first visible tab. With tab 1 hidden,
  // tab 2 visible and index 9, the loop tries 1, then 2, and stops there.
  for (int first = 1; first <= int(_tabs.size()) && !isShown(index); ++first) index = first;
  _buttons->setSelectedIndex(index);
}

void TabHost::relabel() {
  for (std::size_t i = 0; i < _tabs.size(); ++i) {
    if (!_tabs[i].labelNow) continue;
    const auto label = _tabs[i].labelNow();
    auto* button = _buttons->getButtonAtIndex(int(i) + 1);
    button->setVisible(!label.empty());
    if (!label.empty()) button->setText(getLang(label));
    _buttons->askLayout();
  }
}

bool TabHost::isShown(int index) const {
  const auto* button = _buttons->getButtonAtIndex(index);
  return button && button->visible();
}

void TabHost::select(int index) {
  if (_marksOnly) return;
  const Tab& tab = _tabs[index - 1];
  const bool again = index == _selected;
  if (again && tab.again == Again::Ignore) return;
  // The button row may already show the refused tab, so mark() puts the highlight back, or clears
  // it when _selected is 0.
  if (tab.gate && !tab.gate()) return mark(_selected);
  if (!again && _selected != 0 && _pages[_selected - 1]) _pages[_selected - 1]->unload();
  // Set before chosen() and the page's load, so that both find the new number in
  // getSelectedIndex().
  _selected = index;
  if (tab.chosen) tab.chosen();
  auto& page = _pages[index - 1];
  if (!page && tab.page) {
    page = tab.page();
    page->setContainer(_room);
  }
  if (!page) return;
  again ? page->refresh() : page->load();
}

void TabHost::askAgain() {
  if (_selected == 0) return;
  if (const auto& chosen = _tabs[_selected - 1].chosen) chosen();
  if (auto* within = dynamic_cast<TabHost*>(_pages[_selected - 1].get())) within->askAgain();
}

void TabHost::mark(int index) {
  // While this is set select() returns at once, so the highlight can move without loading or
  // unloading a page.
  _marksOnly = true;
  index == 0 ? _buttons->deselectAll() : _buttons->setSelectedIndex(index);
  _marksOnly = false;
}

void TabHost::setUnread(int index, int count) {
  auto* button = _buttons->getButtonAtIndex(index);
  if (!button) return;
  const Tab& tab = _tabs[index - 1];
  if (tab.badge) count = tab.badge();
  tab.dotOnly ? button->badge().setDot(count > 0) : button->setBadge(count);
}

void TabHost::doRefresh() {
  relabel();
  // relabel() may just have hidden the open tab. Asking for 1 then leads to the first visible one.
  if (_selected != 0 && !isShown(_selected)) setSelectedIndex(1);
  // The page first: what it shows may count as seen.
  if (_selected != 0 && _pages[_selected - 1]) _pages[_selected - 1]->refresh();
  for (std::size_t i = 0; i < _tabs.size(); ++i) {
    if (_tabs[i].badge) setUnread(int(i) + 1);
  }
}

}  // namespace kite
