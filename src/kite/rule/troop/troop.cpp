/*
 * Cuts a stock of units into portions that fit one place of a troop, ranks them by worth, and
 * compares saved troops.
 */
#include "kite/rule/troop/troop.h"

#include <algorithm>

#include "kite/config/table.h"
#include "kite/core/reflect.h"
#include "kite/rule/campaign/fight.h"

namespace kite {

std::vector<Chunk> chunksOf(const std::vector<WeaponRecord>& stock, std::int64_t capacity,
                            const WorthOfOne& worthOfOne) {
  // Also keeps the divisions below from dividing by zero.
  if (capacity <= 0) return {};
  std::vector<Chunk> chunks;
  for (const auto& [id, amount] : stock) {
    const auto* weapon = config<WuQiCfg>().find(id);
    if (!weapon || amount <= 0) continue;
    const auto each = worthOfOne(*weapon);
    // A stock of 250 with capacity 100 gives 100, 100 and 50. Capping the full chunks at
    // troopPlaces keeps the list short for huge stocks; the rest is added even then.
    const auto full = std::size_t(std::min<std::int64_t>(amount / capacity, troopPlaces));
    chunks.insert(chunks.end(), full, {weapon, capacity, each * capacity});
    if (const auto rest = amount % capacity) chunks.push_back({weapon, rest, each * rest});
  }
  // Stable, so chunks of equal worth keep the order of the stock.
  std::ranges::stable_sort(chunks, std::greater(), &Chunk::worth);
  return chunks;
}

std::vector<Chunk> bestChunks(const std::vector<WeaponRecord>& stock, std::int64_t capacity,
                              const WorthOfOne& worthOfOne) {
  auto chunks = chunksOf(stock, capacity, worthOfOne);
  // Cutting the tail keeps the best because chunksOf has sorted them; the minimum prevents padding
  // with empty chunks.
  chunks.resize(std::min<std::size_t>(chunks.size(), troopPlaces));
  return chunks;
}

bool isSameTroop(const WeaponFormation& one, const WeaponFormation& other) {
  // Both may be the strongest one, though one of them was formed a moment earlier.
  const bool areStrongest = one.growth == GrowsWithArmy && other.growth == GrowsWithArmy;
  // The ammunition must match even between two strongest troops.
  return sameFields(one.ammoInfo, other.ammoInfo) &&
         (areStrongest || (sameFields(one.unitList, other.unitList) &&
                           sameFields(one.generalUnitList, other.generalUnitList) &&
                           one.shipIndex == other.shipIndex));
}

}  // namespace kite
