#pragma once
#include <cstdint>

namespace kite {

namespace Code {
constexpr std::int32_t NotSaved = 20005;
constexpr std::int32_t AccountUnfit = 20006;
constexpr std::int32_t NotRanked = 20007;
constexpr std::int32_t RankClaimed = 20008;
constexpr std::int32_t GameLost = 20009;
constexpr std::int32_t ServerFault = 20010;  // a mistake in a handler; no refusal
constexpr std::int32_t PartLost = 20011;
}  // namespace Code

// Something is wrong with the server, but no request was refused.
struct ServerWarningNotify {
  std::int32_t code = 0;
};
// The warning PartLost is on the screen. Until then it comes again.
struct PartLostShownReq {};

}  // namespace kite
