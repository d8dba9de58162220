#pragma once
#include <cmath>
#include <limits>
#include <string>

namespace kite {

// The nearest value that the type can hold, without a fraction for whole types.
template <class T>
T fitted(double value) {
  using Limits = std::numeric_limits<T>;
  if (value >= double(Limits::max())) return Limits::max();
  if (value > double(Limits::lowest())) return T(value);
  return std::isnan(value) ? T{} : Limits::lowest();
}

// The shortest text with at most so many digits, whatever the language settings: "1.5", "1e+15".
std::string numberText(double value, int digits = 14);

}  // namespace kite
