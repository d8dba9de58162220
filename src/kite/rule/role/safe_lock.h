#pragma once
#include <algorithm>
#include <string>
#include <string_view>

#include "engine/utf8.h"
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
inline std::string foldedAnswer(std::string_view answer) {
  std::string folded;
  while (!answer.empty())
    engine::appendCharacter(folded, engine::toSmall(engine::nextCharacter(answer)));
  const auto first = folded.find_first_not_of(' '), last = folded.find_last_not_of(' ');
  return first == std::string::npos ? "" : folded.substr(first, last - first + 1);
}

}  // namespace kite
