#pragma once
#include <string_view>

#include "kite/config/build/build.h"

namespace kite {

// The window behind a button of a building's ring. Empty for buttons with a meaning of their own.
std::string_view windowBehind(std::int32_t operate);
// Whether something waits in that window: a tab of it has a badge.
bool waitsBehind(std::int32_t operate);

// Whether the rings are the only way to a window, so that no icon on the main screen has its badge.
bool isOnlyBehindRing(std::string_view window);

// The sign above the roof: the icon of the button behind which something waits. Empty if
// nothing waits, or if an icon on the main screen tells of it.
std::string newsSign(const JianZhuCfg& place);

}  // namespace kite
