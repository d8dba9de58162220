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
  std::function<std::int64_t(std::int64_t usual)> capacity = std::identity();
  // The carrier that leads it: the wanted one, or another instead.
  std::function<std::int32_t(std::int32_t wanted)> leader = std::identity();
};

// One troop under construction: units and an officer for each place, and a carrier. It is as much
// of the chosen troop as the player can field now; what is still free follows from the stock
// whenever it is asked for. Places count from 1.
class TroopManager {
 public:
  using Ids = std::vector<std::int32_t>;

  // Begins with an empty troop.
  void initTroop(Formation purpose, Committed committed = {}, TroopSources sources = {});
  const Roster& roster() const { return *_sources.roster; }
  const Committed& getCommitted() const { return _committed; }

  // The troop as records and requests carry it, without ammunition.
  WeaponFormation getTroopInfo() const { return _fielded.record(); }
  // The chosen one, with all that is injured or away for now. Placing or removing units by hand
  // chooses what is shown, and no more. Moving them, or changing officers, leaves the missing units
  // to come back.
  const WeaponFormation& getWholeTroop() const { return _chosen; }
  std::int64_t getFullPlace() const { return _fullPlace; }
  // Takes as much of a record as the player can field. False: some of its units are missing.
  // Places with `fullPlace` units follow the capacity; if that is 0, those that are full today.
  bool useTroopInfo(const WeaponFormation& record, std::int64_t fullPlace = 0);
  // Whether all of a record stands ready beside the units that are placed.
  bool canField(const WeaponFormation& record) const;
  // Follows the capacity, lets go of what the player can't field now, and takes back what can be
  // fielded again. False as above.
  bool keepUp();
  bool hasNewCapacity() const { return capacityWith(_fielded.officers) != _fielded.capacity; }

  // Units.
  const TroopSlot& getWeaponInfoByLoc(int loc) const { return _fielded.units.at(loc - 1); }
  bool canAttack() const;
  std::int64_t getStandbyNum(std::int32_t weaponId) const;  // free to be placed
  // The kinds that the troop may draw on with all that it may have of each, the best first.
  std::vector<WeaponRecord> getWeaponList() const;
  std::int64_t getDaiBing() const { return _fielded.capacity; }  // units in each place
  TroopLoad getZaiZhong() const;                                 // what it carries, with all rates
  // Returns how many were placed: no more than are free and fit. Without an amount, all of those.
  std::int64_t setTroopToLoc(std::int32_t weaponId, int loc,
                             std::optional<std::int64_t> amount = {});
  void returnToTroop(int loc);
  void returnAllToTroop();
  void switchLoc(int one, int other);

  // Officers. Each change applies the capacity.
  const Ids& getJiangLingList() const { return _fielded.officers; }  // by place; 0: nobody
  std::int32_t getJiangLingByLoc(int loc) const { return _fielded.officers.at(loc - 1); }
  // The officers who are not placed yet, for the player to choose from. Those who are away come
  // last.
  std::vector<OfficerView> getOfferedOfficers() const;
  bool canPlace(std::int32_t officerId) const;
  // Whether the officer is on a march and this troop doesn't keep him all the same. The home
  // defense keeps his place, but fights without him.
  bool isAway(std::int32_t officerId) const;
  void setJiangLingToLoc(int loc, std::int32_t officerId);
  void switchJiangLing(int one, int other);

  std::int32_t getShipIndex() const { return _fielded.shipIndex; }
  void setShipIndex(std::int32_t index);

  // Fills (troop_fill.cpp). Those for power and load choose the officers first.
  void maxJiangling();
  void maxPower();
  void maxLoad();
  // Places `useNum` units of the weakest kind that has so many, in the first place alone.
  void useWeaponNum(std::int64_t useNum);

 private:
  struct LineUp {
    std::array<TroopSlot, troopPlaces> units{};
    Ids officers = Ids(troopPlaces);
    std::int32_t shipIndex = 0;
    std::int64_t capacity = 0;
    WeaponFormation record() const;
  };

  void chooseShown();
  void applyCapacity();
  void chooseOfficers(Ids officers);  // by place
  std::int32_t leaderFor(std::int32_t wanted) const;
  std::int64_t fieldUnits(int loc, std::int32_t weaponId, std::int64_t amount);
  std::int64_t capacityWith(const Ids& officers) const;
  std::int64_t usable(std::int32_t weaponId) const;
  bool isPlaced(std::int32_t officerId) const;
  bool isKept(std::int32_t officerId) const;
  bool mayServe(std::int32_t officerId) const;

  Formation _purpose = Formation::Attack;
  Committed _committed;
  TroopSources _sources;
  Stock _keptUnits;
  WeaponFormation _chosen;      // where units are short, the first of its list get them
  std::int64_t _fullPlace = 0;  // places with so many units follow the capacity
  LineUp _fielded;              // follows from the chosen one: see keepUp()
};

// The troop that the player last put together for an attack, with its ammunition. The next attack
// begins with as much of it as is at home and unhurt. Every other troop belongs to its editor
// alone.
class LastAttack final : public BaseManager {
 public:
  PerRole<WeaponFormation> troop{this};
  PerRole<std::int64_t> fullPlace{this};  // as many units as filled a place of it; 0: unknown
  void save() const;                      // on the device

 private:
  void registerAll() override;
};

}  // namespace kite
