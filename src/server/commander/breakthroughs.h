#pragma once
#include "kite/rule/commander/breakthrough.h"
#include "server/player.h"

namespace server {

struct Breakthroughs {
  std::map<std::int32_t, std::int32_t> tasks;  // that of each chain which has begun; 0: complete
  // What the player had done of it before that task began.
  std::map<std::int32_t, std::int64_t> before;

  bool isComplete(kite::Chain chain) const {
    const auto found = tasks.find(std::int32_t(chain));
    return found != tasks.end() && found->second == 0;
  }
};

}  // namespace server
