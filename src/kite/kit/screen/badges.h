#pragma once
#include <algorithm>
#include <map>
#include <string>

#include "kite/game/base_manager.h"

namespace kite {

// Keeps the last count that was told for each tab, so that a window opened later shows it.
class Badges final : public BaseManager {
 public:
  // The badge counts that were reported for a window, by tab.
  const std::map<int, int>& of(std::string_view moduleName) {
    return (*_counts)[std::string(moduleName)];
  }

 private:
  void registerAll() override;
  PerLogin<std::map<std::string, std::map<int, int>>> _counts{this};
};

// For sums of badges. The counts come from the server, which may send any number.
inline int shownCount(int count) { return std::clamp(count, 0, 999); }

}  // namespace kite
