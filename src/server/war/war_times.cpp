#include "kite/message/war/war_times.h"

#include "server/answer.h"
#include "server/calendar.h"

namespace server {
namespace {

const Feature warTimes([] {
  answer<WarTimesReq>([](Player& p, auto& m) {
    WarTimesRsp times;
    for (const auto event : m.events) {
      const Stage stage = stageOf(p.world, event);
      times.list.push_back(
          {event, stage.state, stage.until < never ? std::int64_t(stage.until) : 0});
    }
    return times;
  });
});

}  // namespace
}  // namespace server
