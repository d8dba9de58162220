/*
 * Adds up what waits in a window. A count registered by countsWaiting goes before the counts
 * reported for its tabs, which are then not looked at.
 */
#include "kite/kit/screen/badges.h"

#include "kite/core/clashes.h"
#include "kite/event/event_name.h"

namespace kite {

// Being local, the map is made at first use, so static Waits objects can register from any file,
// whatever the order of their construction.
static std::map<std::string, std::function<int()>, std::less<>>& windowCounts() {
  static std::map<std::string, std::function<int()>, std::less<>> counts;
  return counts;
}

void Badges::registerAll() {
  on<EventName::TAB_MODULE_SET_UNREAD>([this](auto& unread) {
    (*_counts)[std::string(unread.modName)][unread.index] = unread.value;
  });
}

int Badges::waitingIn(std::string_view moduleName) {
  const auto own = windowCounts().find(moduleName);
  if (own != windowCounts().end()) return shownCount(own->second());
  int sum = 0;
  // Each tab is limited before adding: 5, -2 and 5000 give 5 + 0 + 999 = 1004.
  for (const auto& [tab, count] : of(moduleName)) sum += shownCount(count);
  return sum;
}

void countsWaiting(std::string_view moduleName, std::function<int()> count,
                   std::source_location where) {
  claimName("badge of " + std::string(moduleName), placeText(where));
  windowCounts().emplace(moduleName, std::move(count));
}

}  // namespace kite
