/*
 * Answers two requests of players about the calendar: how the events they name stand now, and the
 * open days of the server.
 */
#include "kite/message/war/war_times.h"
#include "kite/message/war/open_day.h"

#include "server/answer.h"
#include "server/calendar.h"
#include "server/open_days.h"

namespace server {
namespace {

const Feature warTimes([] {
  answer<WarTimesReq>([](Player& p, auto& m) {
    WarTimesRsp times;
    for (const auto event : m.events) {
      const Stage stage = stageOf(p.world, event);
      // A stage that has no end is told with 0 as its end.
      times.list.push_back(
          {event, stage.state, stage.until < never ? std::int64_t(stage.until) : 0});
    }
    return times;
  });
  answer<KfActOpenDayReq>(
      [](Player& p, auto& m) { return KfActOpenDayRsp{m.id, openDays(p.world)}; });
});

}  // namespace
}  // namespace server
