#pragma once
#include <any>
#include <string_view>

namespace kite {

// Load data of the screen that covers the first, slow opening of another. It opens that one itself,
// while it is still open.
struct OpenEffectMod {
  bool isDelay = false;
  std::string_view modName;
  std::any loadData;
  bool strengthOpen = false;
};

}  // namespace kite
