/*
 * Adds up what all troops but one hold, so that the same unit, officer, carrier or ammunition
 * piece isn't given out twice.
 */
#include "kite/manager/troop/troops_side_by_side.h"

namespace kite {

Committed committedBeside(std::span<const CorpsWarTroop> troops, int number) {
  Committed held;
  for (int other = 1; const auto& troop : troops) {
    // The count moves on even for the skipped troop. A number outside the span skips none.
    if (other++ == number) continue;
    for (const auto& units : troop.unitList) held.units[units.id] += units.amount;
    for (const auto& officer : troop.generalUnitList)
      held.officers.insert(std::int32_t(officer.id));
    if (troop.shipIndex != 0) held.ships.insert(troop.shipIndex);
    if (troop.ammoInfo.key != 0) held.ammoPieces.insert(std::int32_t(troop.ammoInfo.value));
  }
  return held;
}

}  // namespace kite
