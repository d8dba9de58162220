#pragma once
#include <algorithm>
#include <string>
#include <string_view>

#include "kite/rule/role/name.h"

namespace kite {

inline constexpr std::size_t longestPassword = 10, longestSafeLockAnswer = 20;
inline constexpr int passwordAttempts = 5;  // so many wrong ones in a row block the lock

inline bool isPassword(std::string_view text) {
  const auto isDigit = [](char sign) { return sign >= '0' && sign <= '9'; };
  return !text.empty() && text.size() <= longestPassword && std::ranges::all_of(text, isDigit);
}

inline bool isSafeLockAnswer(std::string_view text) {
  return fitsAsText(text, longestSafeLockAnswer);
}

// An answer as it is compared: "Rex" is also "rex".
inline std::string foldedAnswer(std::string answer) {
  std::ranges::transform(answer, answer.begin(), [](char sign) {
    return sign >= 'A' && sign <= 'Z' ? char(sign + 'a' - 'A') : sign;
  });
  const auto first = answer.find_first_not_of(' '), last = answer.find_last_not_of(' ');
  return first == std::string::npos ? "" : answer.substr(first, last - first + 1);
}

}  // namespace kite
