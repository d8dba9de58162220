#pragma once
#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {

// A short sound made by computation: "click", "reward" or "engine". Others are empty.
// Samples of 16 bits for two channels, soundRate a second.
constexpr int soundRate = 44100;
std::vector<std::int16_t> computeSound(std::string_view name);

}  // namespace engine
