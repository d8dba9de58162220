#pragma once
#include <cctype>
#include <string>
#include <string_view>

namespace kite {

// Writes names one after the other: "Iron, Oil, Gems".
inline void addToList(std::string& list, std::string_view entry) {
  if (!list.empty()) list += ", ";
  list += entry;
}

// A name as it reads within a sentence: "nuclear attack".
inline std::string uncapitalized(std::string name) {
  if (!name.empty()) name[0] = char(std::tolower(static_cast<unsigned char>(name[0])));
  return name;
}

}  // namespace kite
