#pragma once
#include <map>
#include <vector>

#include "kite/message/troop/formation.h"

namespace kite {

using Stock = std::map<std::int32_t, std::int64_t>;  // amounts by unit

// At least as many as a line-up holds: a troop that is stored keeps its units, wherever they are.
Stock covering(Stock stock, const std::vector<WeaponUnit>& lineUp);

}  // namespace kite
