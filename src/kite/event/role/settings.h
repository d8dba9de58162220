#pragma once

namespace kite {

struct InstallMod {};  // the player's settings
struct InstallPhotoMod {
  int index = 1;  // the tab
};
struct InstallHelpMod {};

namespace EventName {

// The server has confirmed a change of the option.
struct BUILDING_NAME_VISIBLE_CHANGE {};
struct SHOW_QUICK_TASK {};
struct SHOW_GARRISON_TROOP {};

}  // namespace EventName
}  // namespace kite
