#include "bars.h"
#include "kite/config/calendar.h"
#include "kite/data/resources.h"
#include "kite/message/activity/activity.h"
#include "kite/message/service/cheat.h"
#include "server/phone.h"

// What a request costs doesn't grow with the number of events.
namespace {

using namespace server;

// So much time passes between two requests.
void requestDuring(benchmark::State& state, const char* calendar, double seconds) {
  if (calendar) EXPECT_TRUE(replaceConfig("CalendarCfg", calendar));
  {
    LocalServer server;
    Phone anna(server, "anna");
    for (const auto& event : config<CalendarCfg>())
      anna.ask(CheatReq{"stage " + std::to_string(event.id)});
    anna.ask(ActStateListReq{});
    anna.ask(ActInfoReq{12120});
    for (auto _ : state) {
      server.clock.advance(seconds);
      anna.ask(CheatReq{"addItem 24000001 1"});
    }
  }
  useResources("res");
}
BENCHMARK_CAPTURE(requestDuring, allEvents, nullptr, 0)->UseRealTime();
BENCHMARK_CAPTURE(requestDuring, noEvent, "{}", 0)->UseRealTime();
const NoSlower events("A request while all events run", "requestDuring/allEvents", "none",
                      "requestDuring/noEvent", 2);

// The red dots of all events are worked out once a second, and only while the player is active.
BENCHMARK_CAPTURE(requestDuring, allEventsSlowly, nullptr, 1)->UseRealTime();
const Within dots("A request and the red dots of all events", "requestDuring/allEventsSlowly", 10);

}  // namespace
