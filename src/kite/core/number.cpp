#include "kite/core/number.h"

#include <charconv>

namespace kite {

std::string numberText(double value, int digits) {
  char text[64];
  auto end = std::to_chars(text, text + sizeof text, value, std::chars_format::general, digits);
  return {text, end.ptr};
}

}  // namespace kite
