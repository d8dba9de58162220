/*
 * Reads shared settings from CommonCfg by key, as a number, an item list or a level by server day.
 * A missing key gives 0 or an empty list instead of an error.
 */
#include "kite/rule/common.h"

#include "kite/config/role/role.h"

namespace kite {

std::int64_t commonCfg(const std::string& key) {
  const auto* row = config<CommonCfg>().find(key);
  return row ? row->value : 0;
}

std::vector<ItemCount> commonItems(const std::string& key) {
  std::vector<ItemCount> items;
  if (const auto* row = config<CommonCfg>().find(key)) {
    for (const auto& pair : row->list)
      if (pair.size() == 2) items.push_back({pair[0], pair[1]});
  }
  return items;
}

std::int32_t levelLimit(const std::string& key, std::int32_t openDays) {
  const auto* row = config<CommonCfg>().find(key);
  if (!row || row->list.empty()) return 0;
  const auto& list = row->list;
  // Takes the first entry whose last day is not past, so days must ascend. With {3, 20}, {7, 30},
  // {99, 40}, day 5 gives 30. Past the end, or where the level is 0, the last entry's level holds.
  const auto today =
      std::find_if(list.begin(), list.end(), [&](auto& pair) { return pair.at(0) >= openDays; });
  return today != list.end() && today->at(1) > 0 ? today->at(1) : list.back().at(1);
}

}  // namespace kite
