#pragma once
#include <string>
#include <string_view>

namespace kite {

// Writes names one after the other: "Iron, Oil, Gems".
inline void addToList(std::string& list, std::string_view entry) {
  if (!list.empty()) list += ", ";
  list += entry;
}

}  // namespace kite
