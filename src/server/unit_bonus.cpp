/*
 * Keeps the registered bonus sources in a function-local static, so that registrations during
 * static initialisation find it constructed.
 */
#include "server/unit_bonus.h"

namespace server {

static std::vector<BonusSource>& sources() {
  static std::vector<BonusSource> all;
  return all;
}

void addsToUnits(BonusSource source) { sources().push_back(std::move(source)); }
const std::vector<BonusSource>& bonusSources() { return sources(); }

}  // namespace server
