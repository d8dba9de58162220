#include "server/open_days.h"

#include <cmath>
#include <ctime>

#include "kite/message/service/vip.h"
#include "server/answer.h"

namespace server {

static double noonOf(double seconds) {
  const auto time = std::time_t(seconds);
  const std::tm local = *std::localtime(&time);
  return seconds + (12 - local.tm_hour) * 3600 - local.tm_min * 60 - local.tm_sec;
}

// Rounded, because a day on which the clocks change is an hour off.
std::int32_t openDays(const World& world) {
  const double since = noonOf(world.now) - noonOf(world.shared.get<Opening>().at);
  return 1 + std::max(0, std::int32_t(std::lround(since / 86400)));
}

const Feature days([] {
  answer<OpenDaysReq>([](Player& p, auto&) {
    const auto today = openDays(p.world);
    return OpenDaysRsp{.days = today, .weeks = (today + 6) / 7};
  });
});

}  // namespace server
