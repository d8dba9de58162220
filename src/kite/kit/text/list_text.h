#pragma once
#include <cctype>
#include <string>
#include <string_view>

#include "kite/kit/text/lang.h"

namespace kite {

// Writes names one after the other: "Iron, Oil, Gems".
inline void addToList(std::string& list, std::string_view entry) {
  if (!list.empty()) list += ", ";
  list += entry;
}

// What a skill of this level gives; before its first level, what that one will give.
inline std::string effectAt(std::int32_t level, std::string effect) {
  return level > 0 ? effect : getLang("talent_next", effect);
}

// A name as it reads within a sentence: "nuclear attack".
inline std::string uncapitalized(std::string name) {
  if (!name.empty()) name[0] = char(std::tolower(static_cast<unsigned char>(name[0])));
  return name;
}

}  // namespace kite
