/*
 * Returns a text's key in place of the text, ignoring the arguments, and shortens numbers from
 * 10,000 up.
 */
#pragma once
#include <cmath>
#include <string>

#include "kite/core/number.h"

// Stands in until the texts of the editions arrive.
namespace kite {

template <class... Args>
std::string getLang(std::string_view key, const Args&...) {
  return std::string(key);
}

inline std::string formatNumber(double number) {
  if (std::abs(number) < 10000) return numberText(number);
  const double unit = std::abs(number) < 1e6 ? 1e3 : std::abs(number) < 1e9 ? 1e6 : 1e9;
  // Cuts to one decimal instead of rounding: 12,990 becomes 129.9, then 129, then 12.9 with "K".
  return numberText(std::trunc(number / unit * 10) / 10) + (unit == 1e3   ? "K"
                                                            : unit == 1e6 ? "M"
                                                                          : "B");
}

}  // namespace kite
