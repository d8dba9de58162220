#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "kite/kit/screen/base_page.h"
#include "look/widgets/tabs.h"

namespace kite {

enum class Again : std::uint8_t { Ignore, Run };

struct Tab {
  std::string label;                                     // a text, or the key of one
  std::function<std::unique_ptr<BasePage>()> page = {};  // made when the tab is first chosen
  std::function<bool()> gate = {};    // false, after a tip of its own: the former tab stays
  std::function<void()> chosen = {};  // at each choice: requests
  std::function<int()> badge = {};
  Again again = Again::Ignore;  // what a tap on the chosen tab does
  // In place of `label`, asked at each refresh. While it is empty the tab is hidden.
  std::function<std::string()> labelNow = {};
  bool dotOnly = false;  // its badge tells that something waits, not how much
};

// A page made of tabs, each with a page of its own. It stands in a window (TabUIModule), or in
// another page.
class TabHost final : public BasePage {
 public:
  explicit TabHost(std::vector<Tab> tabs, look::TabsStyle style = {});

  void load() override;
  void unload() override;  // forgets the choice
  // Numbers start at 1; one that a link got wrong means the first tab.
  void setSelectedIndex(int index);
  int getSelectedIndex() const { return _selected; }
  void askAgain();  // for what the open tab shows, as if it were chosen anew
  void setFirst(int index) { _first = index; }  // chosen by the next load()
  // What waits behind a tab. One with a `badge` counts for itself.
  void setUnread(int index, int count = 0);
  look::Tab* getButtonAtIndex(int index) const { return _buttons->getButtonAtIndex(index); }

 private:
  engine::NodeRef initUI() override;
  void doRefresh() override;
  void select(int index);
  void relabel();
  bool isShown(int index) const;
  void mark(int index);  // without choosing it

  std::vector<Tab> _tabs;
  std::vector<std::unique_ptr<BasePage>> _pages;
  const engine::Ref<look::Tabs> _buttons;
  const engine::BoxRef _room;
  int _selected = 0, _first = 1;
  bool _marksOnly = false;
};

// Tabs within the margins of the screen, with room for their badges and their brass line.
engine::NodeRef tabBar(engine::NodeRef tabs);

}  // namespace kite
