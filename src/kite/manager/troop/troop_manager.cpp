#include "kite/manager/troop/troop_manager.h"

#include "engine/storage.h"
#include "kite/data/serialize.h"
#include "kite/game/role_key.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/commander/commander_tupo_manager.h"
#include "kite/manager/corps/team_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/login/login.h"
#include "kite/rule/officer/officer.h"
#include "kite/rule/ship/ship.h"

namespace kite {
namespace {

bool isPlace(std::int32_t loc) { return loc >= 1 && loc <= troopPlaces; }

std::int64_t amountIn(const Stock& stock, std::int32_t weaponId) {
  const auto found = stock.find(weaponId);
  return found == stock.end() ? 0 : found->second;
}

}  // namespace

void TroopManager::initTroop(Formation purpose, Committed committed, TroopSources sources) {
  *this = {};
  _purpose = purpose;
  _committed = std::move(committed);
  _sources = std::move(sources);
  _keptUnits = covering({}, _sources.kept.unitList);
  applyCapacity();
}

WeaponFormation TroopManager::recordOf(const Slots& units, const Ids& officers) const {
  WeaponFormation record{.shipIndex = _shipIndex};
  for (int loc = 1; loc <= troopPlaces; ++loc) {
    if (const auto& [id, num] = units[loc - 1]; num > 0) record.unitList.push_back({loc, id, num});
    if (const auto id = officers[loc - 1]) record.generalUnitList.push_back({loc, id});
  }
  return record;
}

bool TroopManager::useTroopInfo(const WeaponFormation& record) {
  const bool leads =
      roster().carrier(record.shipIndex) && !_committed.ships.contains(record.shipIndex);
  _shipIndex = leads ? record.shipIndex : 0;

  // The officers come first, for the room that they make.
  returnAllToTroop();
  _jianglings = _wholeJianglings = Ids(troopPlaces);
  for (const auto& officer : record.generalUnitList) {
    const auto id = std::int32_t(officer.id);
    if (!isPlace(officer.location)) continue;
    _wholeJianglings[officer.location - 1] = id;
    if (mayServe(id)) _jianglings[officer.location - 1] = id;
  }
  applyCapacity();

  bool storeEnough = true;
  for (const auto& [loc, id, amount] : record.unitList) {
    if (isPlace(loc) && id != 0 && setTroopToLoc(id, loc, amount) < amount) storeEnough = false;
  }
  return storeEnough;
}

bool TroopManager::canField(const WeaponFormation& record) const {
  Stock wanted;
  for (const auto& unit : record.unitList) wanted[unit.id] += unit.amount;
  const auto standsBy = [this](auto& kind) { return getStandbyNum(kind.first) >= kind.second; };
  const auto isBusy = [this](auto& officer) {
    return roster().isBusy(std::int32_t(officer.id), Formation::Attack);
  };
  const auto ship = roster().carrier(record.shipIndex);
  return std::ranges::all_of(wanted, standsBy) &&
         std::ranges::none_of(record.generalUnitList, isBusy) && ship && ship->data.status == 0 &&
         !_committed.ships.contains(record.shipIndex);
}

void TroopManager::keepUp() {
  applyCapacity();
  useTroopInfo(getWholeTroop());
}

bool TroopManager::canAttack() const {
  return std::ranges::any_of(_goutWeapons, [](auto& slot) { return slot.num > 0; });
}

std::int64_t TroopManager::usable(std::int32_t weaponId) const {
  return std::max(amountIn(_keptUnits, weaponId), the<ArmoryManager>().getWeaponAmount(weaponId) -
                                                      amountIn(_committed.units, weaponId));
}

std::int64_t TroopManager::getStandbyNum(std::int32_t weaponId) const {
  auto left = usable(weaponId);
  for (const auto& slot : _goutWeapons)
    if (slot.weaponId == weaponId) left -= slot.num;
  return std::max<std::int64_t>(0, left);
}

std::vector<WeaponRecord> TroopManager::getWeaponList() const {
  auto offered = the<ArmoryManager>().getWeaponList();
  for (const auto& [id, amount] : _keptUnits)
    if (!the<ArmoryManager>().getWeaponDataById(id)) offered.push_back({id, amount});
  for (auto& kind : offered) kind.amount = usable(kind.id);
  return offered;
}

TroopLoad TroopManager::getZaiZhong() const {
  const auto carrier = roster().carrier(_shipIndex);
  Cargo cargo{.rate = (carrier ? getShipRate(*carrier) : 0) +
                      the<TeamManager>().growth.getTechnologyZZDS() +
                      talentLoadRate(the<CommanderManager>().talents.getTalentInfo()),
              .fanRong = role().fanRong,
              .fanRongMax = role().fanRongMax};
  for (const auto& [id, num] : _goutWeapons) {
    const auto* weapon = ArmoryManager::getWeaponCfgById(id);
    if (!weapon) continue;
    cargo.raw += weapon->zaizhong * num;
    cargo.research +=
        double(weapon->zaizhong * num) * CommanderTuPoManager::getWeaponZaiZhongRate(id);
  }
  return troopLoad(cargo);
}

std::int64_t TroopManager::setTroopToLoc(std::int32_t weaponId, int loc,
                                         std::optional<std::int64_t> amount) {
  auto& [wholeId, wholeNum] = _wholeWeapons.at(loc - 1);
  _goutWeapons[loc - 1] = {};
  const auto fits = std::min({amount.value_or(_capacity), _capacity, getStandbyNum(weaponId)});
  const auto num = std::max<std::int64_t>(0, fits);
  if (num > 0) _goutWeapons[loc - 1] = {weaponId, num};
  wholeNum = amount.value_or(wholeId == weaponId ? std::max(wholeNum, num) : num);
  wholeId = weaponId;
  return num;
}

void TroopManager::returnToTroop(int loc) {
  _goutWeapons.at(loc - 1) = _wholeWeapons.at(loc - 1) = {};
}

void TroopManager::returnAllToTroop() { _goutWeapons = _wholeWeapons = {}; }

void TroopManager::switchLoc(int one, int other) {
  for (auto* units : {&_goutWeapons, &_wholeWeapons})
    std::swap(units->at(one - 1), units->at(other - 1));
}

bool TroopManager::isPlaced(std::int32_t officerId) const {
  return std::ranges::count(_jianglings, officerId) > 0;
}

bool TroopManager::isKept(std::int32_t officerId) const {
  return std::ranges::count(_sources.kept.generalUnitList, officerId, &GeneralUnit::id) > 0;
}

// A defense that was set keeps an officer who has left meanwhile; nobody can choose one.
bool TroopManager::mayServe(std::int32_t officerId) const {
  return roster().officer(officerId) && !isPlaced(officerId) &&
         !_committed.officers.contains(officerId) &&
         (isKept(officerId) || !roster().isBusy(officerId, _purpose));
}

bool TroopManager::canPlace(std::int32_t officerId) const {
  return mayServe(officerId) &&
         (isKept(officerId) || roster().officer(officerId)->info.status != OFFICER_AWAY);
}

std::vector<OfficerView> TroopManager::getOfferedOfficers() const {
  auto officers = roster().officers();
  std::erase_if(officers, [this](const OfficerView& officer) {
    const auto id = officer.info.id;
    if (officer.info.status != OFFICER_AWAY) return !mayServe(id);
    return isPlaced(id) || _committed.officers.contains(id);
  });
  return officers;
}

void TroopManager::setJiangLingToLoc(int loc, std::int32_t officerId) {
  _jianglings.at(loc - 1) = _wholeJianglings.at(loc - 1) = officerId;
  applyCapacity();
}

void TroopManager::switchJiangLing(int one, int other) {
  for (auto* officers : {&_jianglings, &_wholeJianglings})
    std::swap(officers->at(one - 1), officers->at(other - 1));
}

std::int64_t TroopManager::capacityNow() const {
  const auto usual = role().daiBing + roster().addedCapacity(_jianglings);
  return _sources.capacity ? _sources.capacity(usual) : usual;
}

void TroopManager::applyCapacity() {
  const auto before = std::exchange(_capacity, capacityNow());
  if (_capacity == before) return;
  for (int loc = 1; loc <= troopPlaces; ++loc) {
    const auto [id, num] = getWeaponInfoByLoc(loc);
    if (num > 0 && (num == before || num > _capacity)) setTroopToLoc(id, loc);
  }
}

static std::string lastAttackKey() { return keyOfRole("LAST_ATTACK"); }

void LastAttack::registerAll() {
  on<PlayerLoginRes>([this] { readStored(the<engine::Storage>().text(lastAttackKey()), *troop); });
}

void LastAttack::save() const {
  the<engine::Storage>().setText(lastAttackKey(), storedText(*troop));
}

const ManagerRow<LastAttack> lastAttackRow;

}  // namespace kite
