#include "kite/rule/war/capital_war.h"
#include "kite/rule/war/peak_war.h"
#include "server/answer.h"
#include "server/chat/chat.h"
#include "server/city/cities.h"
#include "server/war/warlord.h"

// All players read in the chat when the battles of a war begin.
namespace server {
namespace {

struct WarNews {
  EventId event = 0;
  std::int32_t state = 0, notice = 0;  // a row of GongGaoCfg
};
constexpr WarNews allNews[] = {{cityWarOn(WorldMap), fightingStage(WorldMap), 6},
                               {capitalWarEvent, 1, 7},
                               {cityWarOn(CrossServerMap), fightingStage(CrossServerMap), 8},
                               {warlordEvent, WarlordFighting, 9},
                               {peakWarEvent, PeakFighting, 10}};

const Feature warNews([] {
  onAnyStage([](World& world, EventId event, const Stage& stage) {
    const auto* news = std::ranges::find(allNews, event, &WarNews::event);
    const bool isFirstRound = stage.sub <= 1;
    const bool isOver = stage.until <= world.now;  // while the server was stopped
    if (news != std::end(allNews) && stage.state == news->state && isFirstRound && !isOver)
      announce(world, {TopicKind::Server, homeServer}, news->notice);
  });
});

}  // namespace
}  // namespace server
