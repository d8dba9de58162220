#pragma once
#include "kite/module/activity_module/view.h"

namespace kite::activity {

struct Choice {
  std::string label;
  std::string picture = {};  // a banner's recipe, "royal rays chest"; without one it is a plain tab
  bool waits = false;        // it has a red dot
  bool isDone = false;       // it has a tick, if it has a picture
  std::function<std::string()> locked = {};  // the tip that a tap shows instead of choosing it
};

// A tab with a row of choices of its own, such as days, boxes or packs, above what the chosen one
// shows. Choices count from 1 and are named "choice1" and so on.
struct Choices {
  std::string tab = "activity_tab_goals";  // whose links stand below
  std::function<std::vector<Choice>(const ActivityState&)> choices;
  std::function<NodeRef(const Context&, int chosen)> content;
  std::function<int(const ActivityState&)> first = {};  // until the player chooses; absent: 1
  bool returnsToFirst = false;  // each refresh forgets what the player has chosen
  bool keepsFirst = false;      // a choice stays when `first` moves on, and when the page is left
};
// For OwnView::pages.
std::map<std::string, PageMaker> choicePage(Choices choices);

}  // namespace kite::activity
