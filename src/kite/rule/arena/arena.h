#pragma once
#include <cmath>
#include <optional>

#include "kite/config/arena/arena.h"
#include "kite/rule/common.h"
#include "kite/rule/service/vip.h"

namespace kite {

inline constexpr int challengePurchases = 5;  // the function of VIP levels

// The gold for one more challenge; none when the VIP level allows no more today.
inline std::optional<std::int64_t> arenaChallengePrice(std::int64_t bought, std::int64_t vip) {
  if (bought >= vipGives(vip, challengePurchases)) return {};
  const auto settings = arenaSettings();
  return settings.cost_1 + settings.cost_2 * std::max<std::int64_t>(bought, 0);
}

// The gold that ends a cooldown: every minute begun costs a whole one.
inline std::int64_t arenaCooldownPrice(double secondsLeft) {
  const double minutes = std::ceil(std::clamp(secondsLeft, 0.0, 1e9) / 60);
  return commonCfg("lengque_jinBi") * std::int64_t(minutes);
}

}  // namespace kite
