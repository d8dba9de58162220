#pragma once
#include <cstdint>
#include <vector>

// Prices, shares and times in whole numbers. Rates are in 1/10000. Add numbers up before rounding
// them, so that each result is rounded only once.
namespace kite {

enum class Round : std::uint8_t { Down, Up, Nearest };  // Nearest rounds halves up

// A divisor of 0 gives 0.
constexpr std::int64_t divided(std::int64_t number, std::int64_t by, Round round) {
  if (by == 0) return 0;
  if (by < 0) number = -number, by = -by;
  if (round == Round::Nearest) number += by / 2;
  std::int64_t whole = number / by, rest = number % by;
  if (rest < 0) --whole, rest += by;
  return whole + (round == Round::Up && rest > 0);
}

constexpr std::int64_t part(std::int64_t number, std::int64_t rate, Round round) {
  return divided(number * rate, 10000, round);
}
// A time with a speed bonus.
constexpr std::int64_t shortened(std::int64_t seconds, std::int64_t bonus) {
  return divided(seconds * 10000, 10000 + bonus, Round::Up);
}
// Minutes, hours and the like that have begun: 61 seconds are 2 minutes.
constexpr std::int64_t perStarted(std::int64_t seconds, std::int64_t unit) {
  return seconds > 0 ? divided(seconds, unit, Round::Up) : 0;
}
// The price of the next step after so many. The last price also holds for all later steps.
template <class Price>
Price stepPrice(const std::vector<Price>& prices, std::int64_t done) {
  if (prices.empty()) return {};
  const auto last = std::int64_t(prices.size()) - 1;
  return prices[std::size_t(done < 0 ? 0 : done < last ? done : last)];
}

}  // namespace kite
