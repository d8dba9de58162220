#pragma once
#include <cstdint>
#include <optional>

// How long a troop is on its way, and what it carries. Rates are in 1/10000.
namespace kite {

enum class MarchTo : std::uint8_t { Target, Garrison, Trade, Rescue, Drill };

struct March {
  MarchTo to = MarchTo::Target;
  int tiles = 0;
  std::int64_t bonus = 0;          // of the player, the VIP level, the officers and a capital war
  double carrierPercent = 0;       // getShipSudu
  std::int64_t garrisonBonus = 0;  // on top of those, on the way to a garrison
  // Factors of the speed, where they hold; 0: they do not.
  std::int64_t warOfficeFactor = 0;  // to the target of its task, which is attacked without delay
  std::int64_t warlordFactor = 0;    // to a target or a rescue while the warlords fight
  std::optional<double> convoySeconds = {};  // a convoy is met after a time of its own
};
double marchSpeed(const March& march);  // tiles a second
double marchTime(const March& march);   // seconds

struct Cargo {
  std::int64_t raw = 0;  // what the units carry by themselves
  double rate = 0;       // of carrier, talent and corps: 0.1 is 10 % more
  double research = 0;   // load that research adds
  std::int64_t fanRong = 0, fanRongMax = 0;
};
struct TroopLoad {
  std::int64_t load = 0;
  bool isCut = false;  // by lost prosperity
};
TroopLoad troopLoad(const Cargo& cargo);

// The share of its prosperity that a rescue gives back to a base: `cure` with a load of `fullLoad`.
std::int64_t rescueCure(std::int64_t load, std::int64_t fullLoad, std::int64_t cure);

struct TradeOffer {
  std::int64_t amount = 0, cap = 0;  // of goods: what is there, and what one troop may take
  std::int64_t tax = 0;
  double perMinute = 0;  // goods loaded
};
struct TradeForecast {
  std::int64_t loaded = 0, seconds = 0;
};
TradeForecast tradeForecast(std::int64_t load, const TradeOffer& offer);

}  // namespace kite
