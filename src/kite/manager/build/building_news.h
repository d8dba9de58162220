#pragma once
#include <string_view>

#include "kite/config/build/build.h"

namespace kite {

// The window behind a button of a building's ring. Empty for buttons with a meaning of their own.
std::string_view windowBehind(std::int32_t operate);
bool waitsBehind(std::int32_t operate);  // something waits in that window

// The sign above the roof: the icon of the button behind which something waits. Empty if
// nothing waits, or if an icon on the main screen tells of it.
std::string newsSign(const JianZhuCfg& place);

}  // namespace kite
