#pragma once
#include <functional>

#include "kite/core/random.h"
#include "kite/message/error.h"
#include "server/player.h"

namespace server {

// A random entry of a table or list, each with a chance in proportion to its weight. Refuses when
// no entry has any weight.
const auto& pickByWeight(const auto& entries, auto weightOf) {
  std::int64_t total = 0;
  for (const auto& entry : entries) total += std::invoke(weightOf, entry);
  auto ticket = total > 0 ? kite::random(1, total) : 1;
  for (const auto& entry : entries)
    if ((ticket -= std::invoke(weightOf, entry)) <= 0) return entry;
  refuse(kite::Code::Impossible);
}

}  // namespace server
