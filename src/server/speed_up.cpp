/*
 * Turns speed-up items into seconds and hands them to the function that a feature has registered
 * for that kind of timer.
 */
#include "server/speed_up.h"

#include "server/answer.h"
#include "server/bag.h"

namespace server {
namespace {

// The map is made on first use, so features in other files can register during static
// initialization, whatever their order.
std::map<TimerKind, Shorten>& timers() {
  static std::map<TimerKind, Shorten> timers;
  return timers;
}

}  // namespace

void shortens(TimerKind kind, Shorten shorten) { timers()[kind] = std::move(shorten); }

const Feature speedUp([] {
  answer<CommonSpeedUpReq>([](Player& p, auto& m) {
    const auto* item = config<ShengChanJiaSuCfg>().find(m.itemId);
    const auto timer = timers().find(TimerKind(m.type));
    if (!item || timer == timers().end() || !fits(*item, timer->first)) refuse(Code::Impossible);
    take(p, m.itemId, m.count);
    timer->second(p, m, item->speed * m.count);
  });
});

}  // namespace server
