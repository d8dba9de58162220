/*
 * Checks the whole-number arithmetic for rates and prices, where 10000 stands for the whole. Each
 * result is computed in the table and compared with the number beside it.
 */
#include "kite/rule/rates.h"

#include <gtest/gtest.h>

namespace kite {
namespace {

TEST(Rates, AreRoundedOnceAndExactly) {
  // Half of 3 is 1.5, which gives 2 or 1 by the rounding asked for. Down goes to the lower number,
  // so -1.5 becomes -2, while Nearest takes a half upwards to -1. 600 shortened by 3500 is 600 /
  // 1.35 = 444.4, rounded up to 445. Dividing by zero gives 0, and a step past the end costs the
  // last price.
  const std::pair<std::int64_t, std::int64_t> cases[] = {
      {part(100, 11000, Round::Up), 110},
      {part(8, 5000, Round::Up), 4},
      {part(3, 5000, Round::Up), 2},
      {part(3, 5000, Round::Down), 1},
      {part(3, 5000, Round::Nearest), 2},
      {part(-3, 5000, Round::Nearest), -1},
      {part(-3, 5000, Round::Down), -2},
      {shortened(600, 3500), 445},
      {shortened(600, -10000), 0},
      {perStarted(0, 60), 0},
      {perStarted(60, 60), 1},
      {perStarted(61, 60), 2},
      {perStarted(-5, 60), 0},
      {divided(7, 0, Round::Up), 0},
      {stepPrice(std::vector{10, 20, 50}, 1), 20},
      {stepPrice(std::vector{10, 20, 50}, 9), 50},
      {stepPrice(std::vector<int>{}, 0), 0},
  };
  for (std::size_t i = 0; i < std::size(cases); ++i)
    EXPECT_EQ(cases[i].first, cases[i].second) << i;
}

}  // namespace
}  // namespace kite
