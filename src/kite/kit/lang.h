#pragma once
#include <string>

namespace kite {

// Stands in until the texts of the editions arrive.
template <class... Args>
std::string getLang(std::string_view key, const Args&...) {
  return std::string(key);
}

}  // namespace kite
