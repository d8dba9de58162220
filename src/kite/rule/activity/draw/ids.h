/*
 * Names the ids of five activities in a header that needs only <cstdint>.
 */
#pragma once
#include <cstdint>

namespace kite::activity {

constexpr std::int32_t YYHD_BOMBING_RUN = 12148, YYHD_VOYAGE = 12151, YYHD_SUPPLY_RING = 12171,
                       YYHD_SEASON_DRAW = 12203, YYHD_DOUBLE_FORTUNE = 12207;

}  // namespace kite::activity
