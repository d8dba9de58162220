/*
 * Chooses officers and units for a whole troop, by power, by load or for one wanted number. The
 * fills empty the places first, because setTroopToLoc counts units that still stand elsewhere in
 * the troop as taken. Officers come before units, since they change getDaiBing(), the size that
 * the units are cut into.
 */
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/troop/troop_manager.h"
#include "kite/rule/officer/officer.h"
#include "kite/rule/troop/troop.h"

// What fills a whole troop at once.
namespace kite {
namespace {

std::int64_t powerOfOne(const WuQiCfg& weapon) {
  return the<ArmoryManager>().getWeaponPower(weapon.id);
}
std::int64_t loadOfOne(const WuQiCfg& weapon) { return weapon.zaizhong; }

void place(TroopManager& troop, const std::vector<Chunk>& chunks,
           std::array<int, troopPlaces> places = {1, 2, 3, 4, 5, 6}) {
  for (std::size_t i = 0; i < chunks.size(); ++i)
    troop.setTroopToLoc(chunks[i].weapon->id, places[i], chunks[i].num);
}

}  // namespace

void TroopManager::maxJiangling() {
  auto officers = roster().bestOfficers(_purpose, _committed.officers);
  // Those whom the troop keeps may serve wherever they are.
  for (const auto& kept : _sources.kept.generalUnitList)
    if (const auto id = std::int32_t(kept.id);
        roster().isBusy(id, _purpose) && !_committed.officers.contains(id))
      officers.push_back(id);
  // Sorting comes before the resize: exactRatingOf needs a real officer, and the resize may pad
  // the list with 0, which stands for an empty place.
  std::ranges::stable_sort(officers, std::greater(),
                           [this](auto id) { return exactRatingOf(*roster().officer(id)); });
  officers.resize(troopPlaces);
  chooseOfficers(std::move(officers));
}

void TroopManager::maxPower() {
  constexpr std::int64_t lastBeginnerLevel = 15;
  returnAllToTroop();
  maxJiangling();
  auto chunks = bestChunks(getWeaponList(), getDaiBing(), powerOfOne);
  const auto tank =
      std::ranges::find(chunks, TankKind, [](auto& chunk) { return chunk.weapon->leixing; });
  if (the<RoleManager>().getLevel() > lastBeginnerLevel || tank == chunks.end())
    return place(*this, chunks);
  // Beginners have few units: their best tanks stand in front, and the others behind them.
  std::rotate(chunks.begin(), tank, tank + 1);
  // With chunks A, B, tank, C the rotation gives tank, A, B, C, which go to places 1, 4, 5 and 6.
  // Places 2 and 3 fill last.
  place(*this, chunks, {1, 4, 5, 6, 2, 3});
}

void TroopManager::maxLoad() {
  returnAllToTroop();
  maxJiangling();
  place(*this, bestChunks(getWeaponList(), getDaiBing(), loadOfOne));
}

void TroopManager::useWeaponNum(std::int64_t useNum) {
  returnAllToTroop();
  const auto chunks = chunksOf(getWeaponList(), getDaiBing(), powerOfOne);
  if (chunks.empty()) return;
  // The search runs from the back, so it meets the least of the sufficient chunks first. If none
  // suffices, the front one is used and setTroopToLoc places what it can.
  const auto enough = std::find_if(chunks.rbegin(), chunks.rend(),
                                   [=](auto& chunk) { return chunk.num >= useNum; });
  setTroopToLoc((enough == chunks.rend() ? chunks.front() : *enough).weapon->id, 1, useNum);
}

}  // namespace kite
