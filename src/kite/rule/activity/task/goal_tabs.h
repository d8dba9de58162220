#pragma once
#include "kite/rule/activity/parts.h"

// Tabs of goals that stand beside a draw or a collection.
namespace kite::activity {

Goals drawGoals(std::string title, std::int32_t keyBase = 0);  // so many draws
// Tasks that count their own deeds, in the column `task`.
Goals taskGoals(std::string need, std::string reward, std::string heading);

}  // namespace kite::activity
