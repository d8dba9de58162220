/*
 * Keeps what the server last reported about the tower, its shop and the trial field, and answers
 * questions by joining that state with the config tables. Requests go out from the header's
 * methods or at midnight, and the replies hooked up in registerAll update the state. Before a
 * reply has come, the trial field's stage reads 0 and its next boss 1.
 */
#include "kite/manager/campaign/tower_manager.h"

#include "kite/kit/edition.h"
#include "kite/kit/screen/gain.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/campaign/chapter.h"
#include "kite/rule/common.h"

namespace kite {

void TowerManager::registerAll() {
  askAt(When::Midnight, ExpeditionInfoReq{}, ExpeditionStoreInfoReq{}, TrialFieldInfoReq{});
  on<ExpeditionInfoRsp>(keep(_tower->info));
  on<ExpeditionSweepRsp>(received(), [this](auto& swept) {
    // After the last floor this points one past the table: with 50 floors, a sweep that ends at 50
    // gives 51.
    if (_tower->info) _tower->info->currIndex = std::min(swept.index, getTowerMaxPass()) + 1;
  });
  on<ExpeditionStoreInfoRsp>(merge(_tower->bought, &ExpeditionStoreInfoRsp::buyList));
  on<ExpeditionStoreBuyRsp>(merge(_tower->bought, &ExpeditionStoreBuyRsp::info), received());

  on<TrialFieldInfoRsp>(
      [this](auto& info) {
        // The old stage has to be read before keep() replaces the info. Going from 4 to 5 is a
        // normal step and 4 to 6 sets the flag; 0 means there is no earlier stage to compare with.
        const std::int64_t before = getTestFielCurrIndex();
        if (before != 0 && info.currIndex > before + 1) _trial->isJump = true;
      },
      keep(_trial->info), merge(_trial->bossHp, &TrialFieldInfoRsp::bossList));
  on<TriRewardDrawRsp>(set(_trial->info.status, &TriRewardDrawRsp::rewardStatus), received());
}

std::int64_t TowerManager::getTowerLevel() {
  return isFantiGloal() ? earlyTowerLevel : usualTowerLevel;
}

std::vector<WeaponUnit> TowerManager::getTowerMonster(std::int32_t floor) {
  const auto* row = getTowerCfg(floor);
  return lineUp(row ? row->monster_id : 0);
}

std::int32_t TowerManager::checkTowerSweepTims() const {
  return _tower->info ? floorsToSweep(*_tower->info) : 0;
}

std::int32_t TowerManager::getShopBuyTimes(std::int32_t key) const {
  const auto* bought = _tower->bought.find(key);
  return bought ? bought->value : 0;
}

std::vector<WeaponUnit> TowerManager::getTestFieldMonster(std::int32_t bossId) {
  const auto* boss = getTestFieldCfg(bossId);
  return lineUp(boss ? boss->monster_id : 0);
}

std::int32_t TowerManager::getTestFielTimesNum() const {
  const bool isOpen =
      hasTrialField(languageCode()) && the<RoleManager>().getLevel() >= commonCfg("SLCopenlv");
  return isOpen ? _trial->info.times : 0;
}

std::int32_t TowerManager::getTrialWaiting() const {
  // The comparison adds 1 for a claimable box, so two attempts and a box give 3.
  return getTestFielTimesNum() + (_trial->info.status == TrialBoxClaimable);
}

std::int32_t TowerManager::getTestFielBossList(std::int32_t bossId) const {
  const auto* hp = _trial->bossHp.find(bossId);
  return hp ? std::clamp(hp->value, 0, 100) : 0;
}

std::int64_t TowerManager::trialAttribute(std::int32_t propertyId) const {
  for (const auto& [id, value] : _trial->info.attrValue)
    if (id == propertyId) return value;
  return 0;
}

std::map<std::int32_t, std::vector<ItemCount>> TowerManager::getTestFielRewardList() const {
  std::map<std::int32_t, std::vector<ItemCount>> groups;
  for (const auto& [stage, itemId, count] : _trial->info.rewardList)
    groups[stage].push_back({itemId, count});
  return groups;
}

// Takes the first boss that has hit points left; getBoss ends the loop with null after the last
// one. A boss without a record reads as 0 percent and is passed over.
std::int32_t TowerManager::getCurFightIndex() const {
  for (std::int32_t index = 1; const auto* boss = getBoss(index); ++index)
    if (getTestFielBossList(boss->id) > 0) return index;
  return 1;
}

const SLCBossCfg* TowerManager::getBoss(std::int32_t index) const {
  const auto* stage = getSLCGuanQiaCfg(getTestFielCurrIndex());
  if (!stage || index < 1 || index > std::ssize(stage->bosslist)) return nullptr;
  return getTestFieldCfg(stage->bosslist[std::size_t(index) - 1]);
}

std::vector<WeaponUnit> TowerManager::getTestFieldUnitList() const {
  std::vector<WeaponUnit> units;
  for (std::int32_t index = 0; const auto& [id, amount] : _trial->info.unitList) {
    // Counted before the filter, so a unit keeps its place in the list: amounts 5, 0 and 3 give
    // the indexes 1 and 3.
    ++index;
    if (amount > 0) units.push_back({index, std::int32_t(id), amount});
  }
  return units;
}

const ManagerRow<TowerManager> towerManagerRow;

}  // namespace kite
