#pragma once
#include <cstdint>
#include <string>

namespace kite {

inline constexpr std::int64_t vipTrialLevel = 3;  // what a trial card lends

// What a VIP level gives for one of its functions; 0 where the table says nothing.
std::int32_t vipGives(std::int64_t vip, int function);
inline constexpr int vipQueuePlaces = 1;  // the function that lengthens the queues
inline constexpr int vipBuilders = 3;     // the one that lets more builders be hired

// The level that so much VIP experience has earned. A trial may lend a higher one.
std::int64_t earnedVipLevel(std::int64_t vipExp);

}  // namespace kite
