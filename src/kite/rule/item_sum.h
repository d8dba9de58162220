#pragma once
#include <algorithm>
#include <vector>

#include "kite/core/item_count.h"
#include "kite/message/records.h"

namespace kite {

// Adds items to a list in which each id stands once.
inline void addItems(std::vector<ItemCount>& sum, const std::vector<ItemCount>& items,
                     std::int64_t times = 1) {
  for (const auto& [id, count] : items) {
    const auto held = std::ranges::find(sum, id, &ItemCount::id);
    if (held != sum.end()) {
      held->count += count * times;
    } else if (count * times > 0) {
      sum.push_back({id, count * times});
    }
  }
}

// Items as the `rewardList` of an answer carries them, and back.
inline std::vector<KeyInt32> asRewardList(const std::vector<ItemCount>& items) {
  std::vector<KeyInt32> list;
  for (const auto& [id, count] : items) list.push_back({id, std::int32_t(count)});
  return list;
}
inline std::vector<ItemCount> fromRewardList(const std::vector<KeyInt32>& list) {
  std::vector<ItemCount> items;
  for (const auto& [id, count] : list) items.push_back({id, count});
  return items;
}

}  // namespace kite
