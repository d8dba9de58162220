#pragma once
#include <cstdint>
#include <string>

namespace kite {

// What a VIP level gives for one of its functions; 0 where the table says nothing.
std::int32_t vipGives(std::int64_t vip, int function);

}  // namespace kite
