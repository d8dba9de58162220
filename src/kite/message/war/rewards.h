#pragma once
#include <cstdint>

// Why a war does not pay.
namespace kite::Code {
constexpr std::int32_t WarRewardClaimed = 22701;
constexpr std::int32_t WarTargetUnmet = 22702;
}  // namespace kite::Code
