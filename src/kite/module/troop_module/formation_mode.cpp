/*
 * Keeps the battle modes by enemy type: each FormationModeRow enters one, and formationMode()
 * looks it up.
 */
#include "kite/module/troop_module/formation_mode.h"

#include "kite/core/clashes.h"
#include "kite/core/find.h"

namespace kite {
namespace {

// Made on first use, since rows in other source files register during static initialization, in no
// fixed order.
std::map<std::int32_t, FormationMode>& modes() {
  static std::map<std::int32_t, FormationMode> all;
  return all;
}

}  // namespace

FormationModeRow::FormationModeRow(const FormationMode& mode, std::source_location where) {
  if (claimName("battle mode " + std::to_string(mode.enemyType), placeText(where)))
    modes()[mode.enemyType] = mode;
}

const FormationMode* formationMode(std::int32_t enemyType) { return findIn(modes(), enemyType); }

}  // namespace kite
