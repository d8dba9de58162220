#pragma once
#include "kite/kit/parts/rows.h"

namespace kite {

// A super weapon, for infoRow. A count of 0 is not shown.
InfoRow superWeaponRow(std::int32_t weaponId, std::int32_t count = 0);

}  // namespace kite
