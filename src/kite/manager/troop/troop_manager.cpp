/*
 * Keeps two versions of a troop: _chosen is what the player wants, and _fielded is as much of it
 * as stock, officers and capacity allow now. keepUp() derives the second from the first, so units
 * and officers that are missing today can return later. Edits by hand go the other way: they
 * change _fielded and then copy it to _chosen. Stock is never booked here; what is free is worked
 * out from the armory, the committed units and the places at each call.
 */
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

// Records come from outside, and their places are used as index loc - 1, so others than 1 to
// troopPlaces must be dropped first.
bool isPlace(std::int32_t loc) { return loc >= 1 && loc <= troopPlaces; }

// With one = 1 and other = 4, place 1 becomes 4, 4 becomes 1, and 3 stays 3.
std::int32_t swapped(std::int32_t loc, int one, int other) {
  return loc == one ? other : loc == other ? one : loc;
}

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
  // This must precede keepUp(), which reaches usable() and so reads the kept units.
  _keptUnits = covering({}, _sources.kept.unitList);
  keepUp();
}

// Empty places are left out, so each entry carries its own place. The capacity is not recorded.
WeaponFormation TroopManager::LineUp::record() const {
  WeaponFormation record{.shipIndex = shipIndex};
  for (int loc = 1; loc <= troopPlaces; ++loc) {
    if (const auto& [id, num] = units[loc - 1]; num > 0) record.unitList.push_back({loc, id, num});
    if (const auto id = officers[loc - 1]) record.generalUnitList.push_back({loc, id});
  }
  return record;
}

bool TroopManager::useTroopInfo(const WeaponFormation& record, std::int64_t fullPlace) {
  _chosen = {.unitList = record.unitList,
             .shipIndex = record.shipIndex,
             .generalUnitList = record.generalUnitList};
  std::erase_if(_chosen.unitList, [](auto& unit) { return !isPlace(unit.index) || unit.id == 0; });
  std::erase_if(_chosen.generalUnitList, [](auto& officer) { return !isPlace(officer.location); });
  Ids officers;
  for (const auto& officer : _chosen.generalUnitList) officers.push_back(std::int32_t(officer.id));
  // Reckoned with all officers of the record, even those who can't serve now. Otherwise a place
  // that was full with them might not be recognized as full.
  _fullPlace = fullPlace > 0 ? fullPlace : capacityWith(officers);
  return keepUp();
}

// Starts again from an empty line-up with capacity 0, so the capacity must be set before any units
// are fielded. An officer listed twice serves in the first of the places, because mayServe()
// refuses one who is placed already.
bool TroopManager::keepUp() {
  _fielded = {.shipIndex = leaderFor(_chosen.shipIndex)};

  // The officers come first, for the room that they make.
  for (const auto& [loc, id] : _chosen.generalUnitList)
    if (mayServe(std::int32_t(id))) _fielded.officers[loc - 1] = std::int32_t(id);
  _fielded.capacity = capacityWith(_fielded.officers);

  // Two passes keep one growing place from taking another's units. With 210 units, two places of
  // 100 and a capacity that rose to 120, the first pass gives 100 and 100, the second 110 and 100;
  // a single pass would give 120 and 90. A place that the capacity cuts down also makes the result
  // false.
  bool storeEnough = true;
  for (const auto& [loc, id, amount] : _chosen.unitList)
    if (fieldUnits(loc, id, amount) < amount) storeEnough = false;
  // Full places follow the capacity as far as there are units.
  for (const auto& [loc, id, amount] : _chosen.unitList)
    if (amount >= _fullPlace) fieldUnits(loc, id, _fielded.capacity);
  return storeEnough;
}

bool TroopManager::canField(const WeaponFormation& record) const {
  // Amounts are added up by kind first: two places with 60 of the same kind need 120 standing by,
  // not 60 twice.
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

bool TroopManager::canAttack() const {
  return std::ranges::any_of(_fielded.units, [](auto& slot) { return slot.num > 0; });
}

// The kept units are a lower limit, not an addition. With 80 in the armory, 60 committed and 50
// kept, the troop may use 50, not 20 or 70. Units already placed in this troop are still included.
std::int64_t TroopManager::usable(std::int32_t weaponId) const {
  return std::max(amountIn(_keptUnits, weaponId), the<ArmoryManager>().getWeaponAmount(weaponId) -
                                                      amountIn(_committed.units, weaponId));
}

std::int64_t TroopManager::getStandbyNum(std::int32_t weaponId) const {
  auto left = usable(weaponId);
  for (const auto& slot : _fielded.units)
    if (slot.weaponId == weaponId) left -= slot.num;
  // The stock may have shrunk since the units were fielded, which would make the difference
  // negative until the next keepUp().
  return std::max<std::int64_t>(0, left);
}

std::vector<WeaponRecord> TroopManager::getWeaponList() const {
  auto offered = the<ArmoryManager>().getWeaponList();
  for (const auto& [id, amount] : _keptUnits)
    if (!the<ArmoryManager>().getWeaponDataById(id)) offered.push_back({id, amount});
  // Replaces every amount, including the one just pushed for kept kinds that the armory doesn't
  // list. A kind may end up with 0 and still be in the list.
  for (auto& kind : offered) kind.amount = usable(kind.id);
  return offered;
}

TroopLoad TroopManager::getZaiZhong() const {
  const auto carrier = roster().carrier(getShipIndex());
  Cargo cargo{.rate = (carrier ? getShipRate(*carrier) : 0) +
                      the<TeamManager>().growth.getTechnologyZZDS() +
                      talentLoadRate(the<CommanderManager>().talents.getTalentInfo()),
              .fanRong = role().fanRong,
              .fanRongMax = role().fanRongMax};
  // The raw load and the part that research adds are summed separately, because the research rate
  // differs by weapon while cargo.rate is one for the whole troop. Slots without a known weapon
  // add nothing.
  for (const auto& [id, num] : _fielded.units) {
    const auto* weapon = ArmoryManager::getWeaponCfgById(id);
    if (!weapon) continue;
    cargo.raw += weapon->zaizhong * num;
    cargo.research +=
        double(weapon->zaizhong * num) * CommanderTuPoManager::getWeaponZaiZhongRate(id);
  }
  return troopLoad(cargo);
}

// Returns how many: no more than are free and fit.
std::int64_t TroopManager::fieldUnits(int loc, std::int32_t weaponId, std::int64_t amount) {
  // The place is cleared before the stock is asked, so its own former units count as free. Without
  // that, setting 100 again where all 100 units already stand would place none. If nothing can be
  // placed, the slot stays empty.
  auto& slot = _fielded.units.at(loc - 1) = {};
  const auto num = std::min({amount, _fielded.capacity, getStandbyNum(weaponId)});
  if (num > 0) slot = {weaponId, num};
  return slot.num;
}

// What doesn't fit or isn't free is forgotten, because chooseShown() makes the result the new
// choice; keepUp() won't bring it back later.
std::int64_t TroopManager::setTroopToLoc(std::int32_t weaponId, int loc,
                                         std::optional<std::int64_t> amount) {
  const auto num = fieldUnits(loc, weaponId, amount.value_or(getDaiBing()));
  chooseShown();
  return num;
}

void TroopManager::returnToTroop(int loc) {
  _fielded.units.at(loc - 1) = {};
  chooseShown();
}

void TroopManager::returnAllToTroop() {
  _fielded.units = {};
  chooseShown();
}

// Both line-ups are changed alike instead of calling chooseShown(), which would drop the missing
// units. The order of the list stays, and with it who gets scarce units first.
void TroopManager::switchLoc(int one, int other) {
  std::swap(_fielded.units.at(one - 1), _fielded.units.at(other - 1));
  for (auto& unit : _chosen.unitList) unit.index = swapped(unit.index, one, other);
}

bool TroopManager::isPlaced(std::int32_t officerId) const {
  return std::ranges::count(_fielded.officers, officerId) > 0;
}

bool TroopManager::isKept(std::int32_t officerId) const {
  return std::ranges::count(_sources.kept.generalUnitList, officerId, &GeneralUnit::id) > 0;
}

// A defense that was set keeps an officer who has left meanwhile; nobody can choose one.
bool TroopManager::mayServe(std::int32_t officerId) const {
  // Being kept overrides being busy, but not being committed to another troop. Refusing those who
  // are placed keeps one officer from serving twice.
  return roster().officer(officerId) && !isPlaced(officerId) &&
         !_committed.officers.contains(officerId) &&
         (isKept(officerId) || !roster().isBusy(officerId, _purpose));
}

bool TroopManager::canPlace(std::int32_t officerId) const {
  return mayServe(officerId) && !isAway(officerId);
}

bool TroopManager::isAway(std::int32_t officerId) const {
  const auto officer = roster().officer(officerId);
  return officer && officer->info.status == OFFICER_AWAY && !isKept(officerId);
}

std::vector<OfficerView> TroopManager::getOfferedOfficers() const {
  auto officers = roster().officers();
  std::erase_if(officers, [this](const OfficerView& officer) {
    const auto id = officer.info.id;
    // Officers who are away are offered even if mayServe() would refuse them as busy, so that the
    // player sees them. canPlace() still turns them down unless they are kept.
    if (officer.info.status != OFFICER_AWAY) return !mayServe(id);
    return isPlaced(id) || _committed.officers.contains(id);
  });
  return officers;
}

// Works on a copy of those who serve now, so a chosen officer who couldn't be fielded is dropped
// from the choice. An id of 0 empties the place.
void TroopManager::setJiangLingToLoc(int loc, std::int32_t officerId) {
  auto officers = _fielded.officers;
  officers.at(loc - 1) = officerId;
  chooseOfficers(std::move(officers));
}

void TroopManager::switchJiangLing(int one, int other) {
  std::swap(_fielded.officers.at(one - 1), _fielded.officers.at(other - 1));
  for (auto& officer : _chosen.generalUnitList)
    officer.location = swapped(officer.location, one, other);
}

// The current capacity becomes the mark of a full place, so places that are full now grow with the
// next officers.
void TroopManager::chooseShown() {
  _chosen = _fielded.record();
  _fullPlace = _fielded.capacity;
}

// Places keep what they have grown by, so that none gives units to another. Full ones stay full.
void TroopManager::applyCapacity() {
  // A chosen 100 that has grown to 110 under a capacity of 120 becomes 110, and a chosen 150
  // becomes 120. std::clamp needs its bounds in order: fieldUnits() holds num to the capacity,
  // which must not be negative.
  for (auto& [loc, id, amount] : _chosen.unitList)
    amount = std::clamp(amount, getWeaponInfoByLoc(loc).num, getDaiBing());
  _fullPlace = std::min(_fullPlace, getDaiBing());
}

// The first call fixes the amounts reached with the old officers, before keepUp() fields
// everything anew. The second fits the choice to the new capacity. The list needs troopPlaces
// entries, because record() reads one for each place.
void TroopManager::chooseOfficers(Ids officers) {
  applyCapacity();
  _chosen.generalUnitList = LineUp{.officers = std::move(officers)}.record().generalUnitList;
  keepUp();  // they make other room
  applyCapacity();
}

void TroopManager::setShipIndex(std::int32_t index) {
  _chosen.shipIndex = index;
  _fielded.shipIndex = leaderFor(index);
}

// A wanted 0 stays 0 without asking the source. Whatever the source names must exist and be
// uncommitted, or the troop has no carrier; _chosen keeps the wanted one, so a later keepUp() can
// restore it.
std::int32_t TroopManager::leaderFor(std::int32_t wanted) const {
  const auto index = wanted == 0 ? 0 : _sources.leader(wanted);
  return roster().carrier(index) && !_committed.ships.contains(index) ? index : 0;
}

std::int64_t TroopManager::capacityWith(const Ids& officers) const {
  return _sources.capacity(role().daiBing + roster().addedCapacity(officers));
}

static std::string lastAttackKey() { return keyOfRole("LAST_ATTACK"); }
static std::string fullPlaceKey() { return keyOfRole("LAST_ATTACK_FULL_PLACE"); }

void LastAttack::registerAll() {
  on<PlayerLoginRes>([this] {
    // The troop and its full place belong together: useTroopInfo() needs both to tell which places
    // follow the capacity.
    readStored(the<engine::Storage>().text(lastAttackKey()), *troop);
    *fullPlace = the<engine::Storage>().number(fullPlaceKey());
  });
}

void LastAttack::save() const {
  the<engine::Storage>().setText(lastAttackKey(), storedText(*troop));
  the<engine::Storage>().setNumber(fullPlaceKey(), *fullPlace);
}

const ManagerRow<LastAttack> lastAttackRow;

}  // namespace kite
