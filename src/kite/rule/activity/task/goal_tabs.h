#pragma once
#include "kite/rule/activity/parts.h"

namespace kite::activity {

// The tab of goals that stands beside the draw or the collection of one of these activities: 12151,
// 12163, 12164, 12169, 12171, 12182, 12188, 12193, 12203 and 12207. Tasks count their own deeds;
// all other goals count draws.
Goals goalTabOf(std::int32_t actId);

}  // namespace kite::activity
