#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/core/item_count.h"

namespace kite {

// A number from CommonCfg; 0 when the key is missing.
std::int64_t commonCfg(const std::string& key);

// A reward from a CommonCfg list of {item, count}.
std::vector<ItemCount> commonItems(const std::string& key);

// The level required on that day of the server, from a CommonCfg list of {last day, level}.
std::int32_t levelLimit(const std::string& key, std::int32_t openDays);

}  // namespace kite
