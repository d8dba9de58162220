#include "bars.h"
#include "kite/config/calendar.h"
#include "kite/data/resources.h"
#include "kite/message/activity/activity.h"
#include "kite/message/service/cheat.h"
#include "server/phone.h"

// What a request costs doesn't grow with the number of events.
namespace {

using namespace server;

// A busy player, who asks for something every half second.
void requestDuring(benchmark::State& state, const char* calendar) {
  if (calendar) EXPECT_TRUE(replaceConfig("CalendarCfg", calendar));
  {
    LocalServer server;
    Phone anna(server, "anna");
    for (const auto& event : config<CalendarCfg>())
      anna.ask(CheatReq{"stage " + std::to_string(event.id)});
    anna.ask(ActStateListReq{});
    anna.ask(ActInfoReq{12120});
    for (auto _ : state) {
      server.clock.advance(0.5);
      anna.ask(CheatReq{"addItem 24000001 1"});
    }
  }
  useResources("res");
}
BENCHMARK_CAPTURE(requestDuring, allEvents, nullptr)->UseRealTime();
BENCHMARK_CAPTURE(requestDuring, noEvent, "{}")->UseRealTime();
const NoSlower events("A request while all events run", "requestDuring/allEvents", "none",
                      "requestDuring/noEvent", 2);

}  // namespace
