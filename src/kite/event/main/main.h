#pragma once
#include <string>

// The main screen, the world behind it, and the cover over everything.
namespace kite {

struct WaitMod {};  // covers everything while something is awaited
struct MainMod {};
struct MainIconsMod {};
struct World {};

namespace EventName {

struct MAIN_SHOW_OR_HIDE_ALL {
  bool isShow;
};
struct SHOW_TASK_TIP_ALERT {  // a hint for what comes next
  std::string text;
};
struct TO_FLY_RESOURCE {};     // resources were gained behind a window
struct MAIN_SCREEN_CHANGE {};  // MainManager has something else to show
struct MAIN_ICONS_CHANGE {};   // an icon came or went

}  // namespace EventName
}  // namespace kite
