#pragma once
#include <algorithm>

namespace kite {

// What a map holds under this key; null if there is nothing.
template <class Map, class Key = typename Map::key_type>
auto* findIn(Map& map, const Key& key) {
  const auto found = map.find(key);
  return found == map.end() ? nullptr : &found->second;
}

template <class List, class Value>
bool contains(const List& list, const Value& value) {
  return std::ranges::find(list, value) != std::ranges::end(list);
}

}  // namespace kite
