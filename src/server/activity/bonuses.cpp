/*
 * Supplies what running activities change elsewhere: the research sale, the notices about merge
 * protection and the gold price of finishing timers. Prices are asked through activitiesIn, which
 * lets an event count a little beyond its end, while the notices at login and on request ask
 * isRunning.
 */
#include "server/activity/bonuses.h"

#include "kite/core/random.h"
#include "kite/message/activity/services.h"
#include "server/activity/run.h"
#include "server/answer.h"
#include "server/build/research.h"
#include "server/topics.h"

namespace server {
namespace {

constexpr EventId mergeProtection = 1221;

// Kinds that are not named here get tier 0.
int saleTierOf(TimerKind kind) {
  if (kind == TimerKind::Weapon) return 3;
  if (kind == TimerKind::Research) return 1;
  if (kind == TimerKind::Refit) return 4;
  if (kind == TimerKind::Workshop) return 6;
  return kind == TimerKind::Building ? 5 : 0;
}

const Feature researchPrices([] {
  researchSale([](Player& p) {
    const auto running = activitiesIn(p.world);
    return ResearchSale{getAct12208CfgPerValue(running, Conversion::ResearchCost),
                        getAct12208CfgPerValue(running, Conversion::ResearchSpeed)};
  });
});

const Feature mergePrices([] {
  atLogin([](Player& p, auto&) {
    if (isRunning(p.world, mergeProtection)) p.push(MergeProtectStateNotify{1});
  });
  answer<MergeProtectStateReq>([](Player& p, auto&) {
    return MergeProtectStateNotify{isRunning(p.world, mergeProtection)};
  });
  onStage(mergeProtection, [](World& world, const Stage& stage) {
    tell(world, Topic{TopicKind::Everyone}, MergeProtectStateNotify{stage.state != 0});
  });
});

}  // namespace

// The function it returns refers to the world and must not outlive it.
Running activitiesIn(const World& world) {
  return [&world](std::int32_t id) {
    const Stage stage = stageOf(world, id);
    // An event that ended at 1000 still counts before 1002. One with no run yet is left out.
    const bool hasJustEnded =
        stage.state == 0 && stage.run > 0 && world.now < stage.from + double(lateTaps);
    return hasJustEnded ? stateOf(world, id).icon : iconOf(world, id);
  };
}

std::int64_t rollSalePrice(const World& world, TimerKind kind, std::int64_t gold) {
  return rollSalePrice(world, saleTierOf(kind), gold);
}

// Each call rolls anew, so a price to be shown and then charged has to be kept. Without a sale the
// gold comes back unchanged.
std::int64_t rollSalePrice(const World& world, int tier, std::int64_t gold) {
  const auto prices = checkBuildSpeedSaleOFF(activitiesIn(world), tier, gold, world.now,
                                             [](double time) { return timeOn(dayOf(time)); });
  return prices ? random(prices->lowest, prices->highest) : gold;
}

bool hasMergePrices(const World& world) { return activitiesIn(world)(mergeProtection).has_value(); }

}  // namespace server
