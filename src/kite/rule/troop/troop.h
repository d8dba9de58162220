#pragma once
#include <cstdint>
#include <functional>
#include <vector>

#include "kite/config/armory/armory.h"
#include "kite/message/records.h"
#include "kite/message/troop/formation.h"

namespace kite {

// As many of one kind as one place of a troop takes.
struct Chunk {
  const WuQiCfg* weapon;
  std::int64_t num, worth;
};
using WorthOfOne = std::function<std::int64_t(const WuQiCfg&)>;

// Splits a stock into chunks, the best first, with no more full chunks of a unit than a troop has
// places.
std::vector<Chunk> chunksOf(const std::vector<WeaponRecord>& stock, std::int64_t capacity,
                            const WorthOfOne& worthOfOne);
// The chunks that one troop takes.
std::vector<Chunk> bestChunks(const std::vector<WeaponRecord>& stock, std::int64_t capacity,
                              const WorthOfOne& worthOfOne);

// Whether two troops are the same, whatever number and name they are saved under.
bool isSameTroop(const WeaponFormation& one, const WeaponFormation& other);

}  // namespace kite
