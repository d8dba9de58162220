#include "kite/rule/activity/special/ids.h"
#include "server/activity/claims.h"
#include "server/activity/ranks.h"
#include "server/answer.h"

// What runs after servers have merged.
namespace server {
namespace {

using namespace GameDef;

const RulesRow repeatedRecharge(YYHD_ACT_12123_ID,
                                {.claimed = [](Run& run, auto&, auto&) { run.add("claims"); }});
const RulesRow packs(YYHD_ACT_12124_ID, {.detail = showPackSteps});

std::optional<std::int64_t> pointsOfCorps(Run& run, const std::string& name) {
  const auto corpsId = corpsInRace(run.p.world, run.id, run.p.id);
  if (name != "corpsPoints" || corpsId == 0) return {};
  return corpsRanks(run.p.world, run.id).scoreOf(corpsId);
}

const RulesRow race(YYHD_ACT_12125_ID,
                    {.count = pointsOfCorps,
                     .prepare = [](Run& run) { run.state.setParam(3, run.day()); },
                     .hasCorpsGoals = true});

}  // namespace
}  // namespace server
