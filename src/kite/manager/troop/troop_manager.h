#pragma once
#include <array>
#include <map>
#include <set>

#include "kite/game/base_manager.h"
#include "kite/manager/troop/roster.h"
#include "kite/rule/armory/stock.h"
#include "kite/rule/campaign/fight.h"
#include "kite/rule/troop/march.h"
#include "kite/rule/troop/purpose.h"

namespace kite {

struct TroopSlot {
  std::int32_t weaponId = 0;  // both are 0 in an empty one
  std::int64_t num = 0;
};

// What other troops of the same fight, or a line-up elsewhere, hold already.
struct Committed {
  std::map<std::int32_t, std::int64_t> units;
  std::set<std::int32_t> officers, ships, ammoPieces;
};

// What a troop is made from, where that is not simply what the player owns.
struct TroopSources {
  const Roster* roster = &ownRoster();
  WeaponFormation kept = {};  // its units and officers are free for this troop, wherever they are
  std::function<std::int64_t(std::int64_t usual)> capacity = {};
};

// One troop under construction: units and an officer for each place, and a carrier. The manager
// keeps only what is placed; what is still free follows from the stock whenever it is asked for.
// Places count from 1.
class TroopManager {
 public:
  using Ids = std::vector<std::int32_t>;

  // Begins with an empty troop.
  void initTroop(Formation purpose, Committed committed = {}, TroopSources sources = {});
  const Roster& roster() const { return *_sources.roster; }
  const Committed& getCommitted() const { return _committed; }

  // The troop as records and requests carry it, without ammunition.
  WeaponFormation getTroopInfo() const { return recordOf(_goutWeapons, _jianglings); }
  // Together with what its places lack for now: units that are injured or away, and officers.
  WeaponFormation getWholeTroop() const { return recordOf(_wholeWeapons, _wholeJianglings); }
  // Takes as much of a record as the player can field. False: some of its units are missing.
  bool useTroopInfo(const WeaponFormation& record);
  // Whether all of a record stands ready beside the units that are placed.
  bool canField(const WeaponFormation& record) const;
  // Follows the capacity, lets go of what the player can't field now, and takes back what can be
  // fielded again.
  void keepUp();
  bool hasNewCapacity() const { return capacityNow() != _capacity; }

  // Units.
  const TroopSlot& getWeaponInfoByLoc(int loc) const { return _goutWeapons.at(loc - 1); }
  bool canAttack() const;
  std::int64_t getStandbyNum(std::int32_t weaponId) const;  // free to be placed
  // The kinds that the troop may draw on with all that it may have of each, the best first.
  std::vector<WeaponRecord> getWeaponList() const;
  std::int64_t getDaiBing() const { return _capacity; }  // units in each place
  TroopLoad getZaiZhong() const;                         // what it carries, with all rates
  // Returns how many were placed: no more than are free and fit. Without an amount, all of those.
  std::int64_t setTroopToLoc(std::int32_t weaponId, int loc,
                             std::optional<std::int64_t> amount = {});
  void returnToTroop(int loc);
  void returnAllToTroop();
  void switchLoc(int one, int other);

  // Officers. Each change applies the capacity.
  const Ids& getJiangLingList() const { return _jianglings; }  // by place; 0: nobody
  std::int32_t getJiangLingByLoc(int loc) const { return _jianglings.at(loc - 1); }
  // The officers who are not placed yet, for the player to choose from. Those who are away come
  // last.
  std::vector<OfficerView> getOfferedOfficers() const;
  bool canPlace(std::int32_t officerId) const;
  void setJiangLingToLoc(int loc, std::int32_t officerId);
  void switchJiangLing(int one, int other);

  std::int32_t getShipIndex() const { return _shipIndex; }
  void setShipIndex(std::int32_t index) { _shipIndex = index; }

  // Fills (troop_fill.cpp). Those for power and load choose the officers first.
  void maxJiangling();
  void maxPower();
  void maxLoad();
  // Places `useNum` units of the weakest kind that has so many, in the first place alone.
  void useWeaponNum(std::int64_t useNum);

 private:
  using Slots = std::array<TroopSlot, troopPlaces>;

  WeaponFormation recordOf(const Slots& units, const Ids& officers) const;
  // Full places follow the capacity as far as there are units; others are only cut to it.
  void applyCapacity();
  std::int64_t capacityNow() const;
  std::int64_t usable(std::int32_t weaponId) const;
  bool isPlaced(std::int32_t officerId) const;
  bool isKept(std::int32_t officerId) const;
  bool mayServe(std::int32_t officerId) const;

  Formation _purpose = Formation::Attack;
  Committed _committed;
  TroopSources _sources;
  Stock _keptUnits;
  Slots _goutWeapons{}, _wholeWeapons{};
  Ids _jianglings = Ids(troopPlaces), _wholeJianglings = _jianglings;
  std::int32_t _shipIndex = 0;
  std::int64_t _capacity = 0;
};

// The troop that the player last put together for an attack, with its ammunition. The next attack
// begins with as much of it as is at home and unhurt. Every other troop belongs to its editor
// alone.
class LastAttack final : public BaseManager {
 public:
  PerRole<WeaponFormation> troop{this};
  void save() const;  // on the device

 private:
  void registerAll() override;
};

}  // namespace kite
