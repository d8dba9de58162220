#pragma once
#include <cstdint>

// What merit pays in a city war. In a siege of the capital, the score counts like merit.
namespace kite {

inline constexpr std::int64_t meritPerContribution = 5, mostMeritContribution = 1000;
inline constexpr std::int64_t meritPerCrate = 100, mostMeritCrates = 20;
inline constexpr std::int32_t meritCrate = 24000110;

}  // namespace kite
