#pragma once
#include <cstdint>

namespace kite {

namespace Code {
constexpr std::int32_t NotSaved = 20005;  // a warning: the request was carried out
constexpr std::int32_t AccountUnfit = 20006;
constexpr std::int32_t NotRanked = 20007;
constexpr std::int32_t RankClaimed = 20008;
}  // namespace Code

}  // namespace kite
