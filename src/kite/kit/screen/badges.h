#pragma once
#include <algorithm>
#include <functional>
#include <map>
#include <source_location>
#include <string>

#include "kite/core/reflect.h"
#include "kite/game/base_manager.h"

namespace kite {

// Keeps the last count that was told for each tab, so that a window opened later shows it.
class Badges final : public BaseManager {
 public:
  // The badge counts that were reported for a window, by tab.
  const std::map<int, int>& of(std::string_view moduleName) {
    return (*_counts)[std::string(moduleName)];
  }
  // All that waits in a window, for every way in.
  int waitingIn(std::string_view moduleName);

 private:
  void registerAll() override;
  PerLogin<std::map<std::string, std::map<int, int>>> _counts{this};
};

// For sums of badges. The counts come from the server, which may send any number.
inline int shownCount(int count) { return std::clamp(count, 0, 999); }

// For a window that counts for itself what waits in it, instead of telling it:
//   const Waits<ResearchMod> agents{[] { return lab().getAgentBadge(); }};
void countsWaiting(std::string_view moduleName, std::function<int()> count,
                   std::source_location where);
template <class Mod>
struct Waits {
  Waits(std::function<int()> count, std::source_location where = std::source_location::current()) {
    countsWaiting(typeName<Mod>(), std::move(count), where);
  }
};

}  // namespace kite
