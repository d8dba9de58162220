#pragma once
#include <string>

namespace kite {

// The developer console. Only builds for tests have it.
struct CheatMod {};

namespace EventName {

struct CONSOLE_PREVIEW {
  std::string icon;  // empty: none
};
struct CONSOLE_STATISTICS {
  bool isShown;
};
// The two sides and the skip button of the fight screen.
struct SHOW_FIGHT_UI {
  bool isShown;
};

}  // namespace EventName
}  // namespace kite
