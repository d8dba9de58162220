#pragma once

namespace kite {

struct CentreRewardMod {};  // the reward for the level of the command center

}  // namespace kite
