/*
 * Cuts the available units into chunks of at most one place's capacity, sorts these by worth and
 * puts the best into the places. Power and load differ only in the function that values one unit.
 * The fills empty the troop first and choose officers before units, since the chunk size is read
 * from the troop afterwards.
 */
#include "kite/manager/armory_manager.h"
#include "kite/manager/role_manager.h"
#include "kite/manager/troop_manager.h"

// What fills a whole troop at once.
namespace kite {
namespace {

// As many of one kind as one place takes.
struct Chunk {
  // Points into the weapon configuration; the chunk doesn't own it.
  const WuQiCfg* weapon;
  // The worth is that of the whole chunk, num times one unit.
  std::int64_t num, worth;
};
using WorthOfOne = std::int64_t (*)(const WuQiCfg&);

std::int64_t powerOfOne(const WuQiCfg& weapon) {
  return the<ArmoryManager>().getWeaponPower(weapon.id);
}
std::int64_t loadOfOne(const WuQiCfg& weapon) { return weapon.zaizhong; }

// The best first. Of each kind no more full ones than there are places.
std::vector<Chunk> chunksOf(const TroopManager& troop, WorthOfOne worthOfOne) {
  const auto capacity = troop.getDaiBing();
  // Without capacity nothing fits, and the division below would be by zero.
  if (capacity <= 0) return {};
  std::vector<Chunk> chunks;
  for (const auto& [id, amount] : troop.getWeaponList()) {
    const auto* weapon = ArmoryManager::getWeaponCfgById(id);
    const auto each = worthOfOne(*weapon);
    // With a capacity of 100, 250 units give two full chunks and a rest of 50. 830 units give six
    // full ones, not eight, and a rest of 30.
    const auto full = std::size_t(std::min<std::int64_t>(amount / capacity, troopPlaces));
    chunks.insert(chunks.end(), full, {weapon, capacity, each * capacity});
    if (const auto rest = amount % capacity) chunks.push_back({weapon, rest, each * rest});
  }
  // Whole chunks compete, so 100 units worth 2 each go before a rest of 50 worth 3 each. Equal
  // ones keep the order of the weapon list.
  std::ranges::stable_sort(chunks, std::greater(), &Chunk::worth);
  return chunks;
}

std::vector<Chunk> bestChunks(const TroopManager& troop, WorthOfOne worthOfOne) {
  auto chunks = chunksOf(troop, worthOfOne);
  // The minimum matters: a plain resize would pad a short list with chunks whose weapon is null,
  // and place() would follow that pointer.
  chunks.resize(std::min<std::size_t>(chunks.size(), troopPlaces));
  return chunks;
}

void place(TroopManager& troop, const std::vector<Chunk>& chunks,
           std::array<int, troopPlaces> places = {1, 2, 3, 4, 5, 6}) {
  for (std::size_t i = 0; i < chunks.size(); ++i)
    troop.setTroopToLoc(chunks[i].weapon->id, places[i], chunks[i].num);
}

}  // namespace

void TroopManager::maxJiangling() {
  _jianglings = the<CommanderListManager>().getCommanderCanFightList(_purpose, _committed.officers);
  // Cuts a long list to the number of places and fills a short one with 0 for nobody.
  _jianglings.resize(troopPlaces);
  applyCapacity();
}

void TroopManager::maxPower() {
  constexpr std::int64_t lastBeginnerLevel = 15;
  returnAllToTroop();
  maxJiangling();
  auto chunks = bestChunks(*this, powerOfOne);
  const auto tank =
      std::ranges::find(chunks, TankKind, [](auto& chunk) { return chunk.weapon->leixing; });
  if (the<RoleManager>().getLevel() > lastBeginnerLevel || tank == chunks.end())
    return place(*this, chunks);
  // Beginners have few units: their best tanks stand in front, and the others behind them.
  std::rotate(chunks.begin(), tank, tank + 1);
  place(*this, chunks, {1, 4, 5, 6, 2, 3});
}

void TroopManager::maxLoad() {
  returnAllToTroop();
  maxJiangling();
  place(*this, bestChunks(*this, loadOfOne));
}

void TroopManager::useWeaponNum(std::int64_t useNum) {
  returnAllToTroop();
  const auto chunks = chunksOf(*this, powerOfOne);
  if (chunks.empty()) return;
  // For 60 units, chunks of 100, 100 and 40 lead to the second: the last is too small, and the
  // first is worth more than needed.
  const auto enough = std::find_if(chunks.rbegin(), chunks.rend(),
                                   [=](auto& chunk) { return chunk.num >= useNum; });
  setTroopToLoc((enough == chunks.rend() ? chunks.front() : *enough).weapon->id, 1, useNum);
}

}  // namespace kite
