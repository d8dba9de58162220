#pragma once
#include <cstdint>
#include <optional>
#include <set>
#include <vector>

#include "kite/rule/troop/purpose.h"

namespace kite {

struct Carrier;
struct OfficerView;

// The officers and carriers that a troop can be given. A battle mode that lends its own lists them
// in the first two functions; all the others follow from those.
class Roster {
 public:
  using Ids = std::vector<std::int32_t>;
  using Taken = std::set<std::int32_t>;  // by other troops of the same fight
  virtual ~Roster() = default;

  // In the order in which the player chooses from them.
  virtual std::vector<OfficerView> officers() const = 0;
  virtual std::vector<Carrier> carriers(AttackType type) const = 0;

  virtual std::optional<OfficerView> officer(std::int32_t id) const;
  virtual bool isBusy(std::int32_t /*officerId*/, Formation) const { return false; }
  virtual Ids bestOfficers(Formation purpose, const Taken& taken) const;  // at most six
  virtual std::int64_t addedCapacity(const Ids& officerIds) const;

  // Carriers are known by their index; 0 stands for none.
  virtual std::optional<Carrier> carrier(std::int32_t index) const;
  virtual std::int32_t strongestCarrier(AttackType type, const Taken& taken) const;
  virtual std::int32_t roomiestCarrier(AttackType type) const;
  // The wanted one if it can go, else the one that leads in its place.
  virtual std::int32_t leadingCarrier(std::int32_t wanted, AttackType type) const;
};

// The player's own officers and carriers.
const Roster& ownRoster();

}  // namespace kite
