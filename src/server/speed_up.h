#pragma once
#include <functional>

#include "kite/rule/speed_up.h"
#include "server/player.h"

namespace server {

// A feature says how its timers become shorter; speed-up items and their window then work for them.
//   const Feature base([] {
//     shortens(TimerKind::Building, [](Player& p, const CommonSpeedUpReq& m, std::int64_t seconds)
//     {
//       ... refuse(Code::NothingRuns);
//     });
//   });
using Shorten =
    std::function<void(Player& p, const kite::CommonSpeedUpReq& timer, std::int64_t seconds)>;
void shortens(kite::TimerKind kind, Shorten shorten);

}  // namespace server
