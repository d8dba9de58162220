#pragma once
#include <cstdint>
#include <string>

namespace kite {

// A number from CommonCfg; 0 when the key is missing.
std::int64_t commonCfg(const std::string& key);

// The level required on that day of the server, from a CommonCfg list of {last day, level}.
std::int32_t levelLimit(const std::string& key, std::int32_t openDays);

}  // namespace kite
