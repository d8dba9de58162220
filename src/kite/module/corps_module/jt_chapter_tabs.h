#pragma once
#include "kite/module/tab_host.h"

namespace kite {

// The tabs that the corps's campaign window hosts for other features, which fill them in at
// start-up. The window adds their labels and the drill's level gate. A tab without a page is
// closed.
struct JTChapterTabs {
  Tab drill, war;
  std::vector<std::function<void(View&)>> refreshOn;  // messages<...>()
};
JTChapterTabs& jtChapterTabs();

}  // namespace kite
