#pragma once
#include <cstdint>

namespace kite::activity {

// Raffles whose tickets are earned by recharging.
constexpr std::int32_t YYHD_GOLD_RAFFLE = 12186, YYHD_CROWD_RAFFLE = 12194;

}  // namespace kite::activity
