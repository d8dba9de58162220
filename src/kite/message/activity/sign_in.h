/*
 * Result codes for boat tasks and for welcoming by name.
 */
#pragma once
#include <cstdint>

namespace kite::Code {

constexpr std::int32_t BoatNoTasksLeft = 24500;
constexpr std::int32_t WelcomeUnknownName = 24600;
constexpr std::int32_t WelcomeOwnName = 24601;

}  // namespace kite::Code
