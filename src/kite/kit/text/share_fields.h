#pragma once
#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

namespace kite {

// The type of a shared chat message: a text with links, or fields that the reader turns into one.
enum ShareMessageType : std::int32_t { SharePlainText = 0, SharePayload = 2 };

// No field may hold the separator, or all behind it would shift.
inline std::string joinedFields(std::vector<std::string> fields, char separator) {
  std::string all;
  for (auto& field : fields) {
    std::ranges::replace(field, separator, ' ');
    all += field + separator;
  }
  if (!all.empty()) all.pop_back();
  return all;
}

}  // namespace kite
