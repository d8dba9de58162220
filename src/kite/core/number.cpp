/*
 * Writes numbers with std::to_chars, which knows no locale, and sets the group commas itself.
 */
#include "kite/core/number.h"

#include <charconv>

namespace kite {

std::string numberText(double value, int digits) {
  char text[64];
  auto end = std::to_chars(text, text + sizeof text, value, std::chars_format::general, digits);
  return {text, end.ptr};
}

std::string plainNumber(double value) {
  std::string text = numberText(value);
  if (text.find('e') == std::string::npos) return text;
  char plain[400];
  double shortest = 0;
  // Reading the rounded text back keeps the limit on digits: "1e+15" becomes 1000000000000000.
  std::from_chars(text.data(), text.data() + text.size(), shortest);
  auto end = std::to_chars(plain, plain + sizeof plain, shortest, std::chars_format::fixed);
  return {plain, end.ptr};
}

std::string grouped(std::int64_t number) {
  std::string digits = std::to_string(number);
  const int first = number < 0 ? 1 : 0;
  // Working from the right leaves the places still to come unmoved. Stopping at first keeps a
  // comma from following the sign: -123456 gives "-123,456".
  for (int at = int(digits.size()) - 3; at > first; at -= 3) digits.insert(std::size_t(at), 1, ',');
  return digits;
}

}  // namespace kite
