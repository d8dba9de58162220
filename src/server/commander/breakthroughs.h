#pragma once
#include "kite/rule/commander/breakthrough.h"
#include "server/player.h"

namespace server {

struct Breakthroughs {
  // The present one of each chain that has begun; 0: the chain is complete.
  std::map<std::int32_t, std::int32_t> tasks;
  // What the player had done of it before that task began.
  std::map<std::int32_t, std::int64_t> before;

  bool isComplete(kite::Chain chain) const {
    const auto found = tasks.find(std::int32_t(chain));
    return found != tasks.end() && found->second == 0;
  }
};

}  // namespace server
