/*
 * Holds the list of icons, created at first use so that static MainEntry objects can add to it.
 */
#include "kite/kit/screen/main_icon.h"

namespace kite {

std::vector<MainIcon>& mainEntries() {
  static std::vector<MainIcon> entries;
  return entries;
}

}  // namespace kite
