#pragma once
#include <algorithm>
#include <functional>
#include <map>

#include "server/world.h"

namespace server {

// The entry that goes from a full list to which several people write: the first of whoever has the
// most there, so that nobody drives out the others.
template <class List, class WriterOf>
auto toGiveWay(List& list, WriterOf writerOf) {
  std::map<RoleId, std::size_t> counts;
  for (const auto& entry : list) ++counts[std::invoke(writerOf, entry)];
  return std::ranges::max_element(
      list, {}, [&](const auto& entry) { return counts.at(std::invoke(writerOf, entry)); });
}

}  // namespace server
