/*
 * Computes how long a march takes, what it carries and what a rescue or trade makes of the load.
 * Speed gives the plain travel time, and the purpose of the march then decides which delays,
 * limits and factors apply. Shares and most bonuses are in 1/10000, but the carrier's is in
 * percent.
 */
#include "kite/rule/troop/march.h"

#include <algorithm>
#include <cmath>

#include "kite/config/table.h"
#include "kite/config/troop/march.h"
#include "kite/core/number.h"
#include "kite/rule/common.h"
#include "kite/rule/rates.h"

namespace kite {
namespace {

constexpr std::int64_t whole = 10000;

// What is a whole number but for the error of its fractions stays one.
double roundedDown(double number) { return std::floor(number + 1e-6); }

// The factor applies to speed, so 20000 halves the time. Without a factor the time stays
// unrounded.
double hastened(double seconds, std::int64_t factor) {
  return factor > 0 ? roundedDown(seconds * whole / double(factor)) : seconds;
}

}  // namespace

// Player and carrier bonuses add up, and the garrison bonus multiplies the result: 5000 and 10 %
// give 0.2 * 1.6 = 0.32 tiles a second, and a garrison bonus of 5000 makes that 0.48.
double marchSpeed(const March& march) {
  constexpr double plainSpeed = 0.2;
  const double speed = plainSpeed * (1 + double(march.bonus) / whole + march.carrierPercent / 100);
  return march.to == MarchTo::Garrison ? speed * (1 + double(march.garrisonBonus) / whole) : speed;
}

double marchTime(const March& march) {
  constexpr double delay = 30, shortestTrade = 180;
  const double speed = marchSpeed(march), travel = speed > 0 ? march.tiles / speed : 0;
  switch (march.to) {
    case MarchTo::Garrison:
      return travel;
    case MarchTo::Trade:
      return std::max(shortestTrade, roundedDown(travel * 10 / 3));
    case MarchTo::Rescue:
      return hastened(travel, march.warlordFactor);
    case MarchTo::Drill:  // members live all over the map, and each should get there in time
      return std::min(travel + delay, double(commonCfg("drillLongestMarch")));
    case MarchTo::Target:
      break;
  }
  // A convoy's own time goes before the war office factor, and neither includes the delay.
  const double usual = march.convoySeconds         ? *march.convoySeconds
                       : march.warOfficeFactor > 0 ? hastened(travel, march.warOfficeFactor)
                                                   : travel + delay;
  if (march.warlordFactor <= 0) return usual;
  // The delay itself is not hastened: 130 seconds at factor 20000 become 100 / 2 + 30 = 80. A
  // usual time below the delay makes the first term negative, hence the lower bound.
  return std::max(0.0, hastened(usual - delay, march.warlordFactor) + delay);
}

TroopLoad troopLoad(const Cargo& cargo) {
  std::int64_t share = whole;
  if (cargo.fanRongMax > 0) {
    // The last matching row in table order wins, so the ids have to ascend. Row 0 matches at any
    // ratio.
    const auto ratio = divided(cargo.fanRong * whole, cargo.fanRongMax, Round::Down);
    for (const auto& row : config<FanRongDuBuffCfg>())
      if (row.id == 0 || row.id <= ratio) share = row.zaizhongjiangdi;
  }
  const double load = double(cargo.raw) * (1 + cargo.rate) + cargo.research;
  return {std::int64_t(roundedDown(load * double(share) / whole)), share < whole};
}

// Rounded up, so a small load still counts: 1 of 1000 with a cure of 500 gives 1. Load beyond
// fullLoad adds nothing.
std::int64_t rescueCure(std::int64_t load, std::int64_t fullLoad, std::int64_t cure) {
  return divided(std::min(load, fullLoad) * cure, fullLoad, Round::Up);
}

TradeForecast tradeForecast(std::int64_t load, const TradeOffer& offer) {
  const auto loaded = std::min({load, offer.amount, offer.cap});
  if (offer.perMinute <= 0) return {loaded, 0};
  // Tax shortens the loading time but is not taken off `loaded`: 1000 goods at a tax of 1000 load
  // as 900, which takes 540 seconds at 100 a minute.
  const double net = double(loaded) * double(whole - offer.tax) / whole;
  return {loaded, fitted<std::int64_t>(std::ceil(net * 60 / offer.perMinute))};
}

}  // namespace kite
