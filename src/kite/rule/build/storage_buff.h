#pragma once
#include <cstdint>
#include <functional>

namespace kite {

// A storage cap, raised while the player has a buff of the same coverage type as the storage buff.
std::int64_t withStorageBuff(std::int64_t cap,
                             const std::function<bool(std::int32_t buffId)>& isCovered);

}  // namespace kite
