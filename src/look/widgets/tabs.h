#pragma once
#include <functional>

#include "look/texts.h"
#include "look/widgets/badge.h"

namespace look {

struct TabsStyle {
  float width = 0;               // 0: as wide as there is room
  float height = measure::tabs;  // of one line of tabs
  int columns = 0;               // tabs to a line; 0: all in one
};

class Tab : public Plate {
 public:
  Tab(std::string text, std::function<void()> chosen);
  void setText(std::string text);
  void setSelected(bool selected);
  void setBadge(int number) { badge().setNumber(number); }
  Badge& badge();
  void layout() override;

 private:
  std::string _text;
  Label* _label;
  Badge* _badge = nullptr;
  bool _selected = false;
};

// Tabs of which one is selected. Numbers start at 1; 0 stands for none.
class Tabs : public engine::Node {
 public:
  Tabs(std::vector<std::string> texts, std::function<void(int index)> selected,
       TabsStyle style = {});

  // Calls back before it returns, also for the tab that is selected already: whoever reopens a
  // screen relies on it. The callback may select another tab; the last selection stays.
  void setSelectedIndex(int index);
  int getSelectedIndex() const { return _selected; }
  Tab* getButtonAtIndex(int index) const;  // nothing if there is none
  void deselectAll();                      // without a callback
  void layout() override;

 protected:
  void cleaned() override { _called = nullptr; }

 private:
  void mark(int index);

  TabsStyle _style;
  std::function<void(int)> _called;
  std::vector<Tab*> _tabs;
  std::vector<Node*> _lines;  // of brass
  int _selected = 0;
};

engine::Ref<Tabs> tabs(std::vector<std::string> texts, std::function<void(int index)> selected,
                       TabsStyle style = {});

}  // namespace look
