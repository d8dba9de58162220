#include "kite/rule/activity/special/ids.h"
#include "server/activity/ranks.h"
#include "server/answer.h"

// What runs after servers have merged.
namespace server {
namespace {

using namespace GameDef;

// The next claim takes as much gold again.
void openNextClaim(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  run.add("claims");
  if (run.number("claims") < run.state.cell("times").number()) run.forgetTaken(request.index);
}

const RulesRow repeatedRecharge(YYHD_ACT_12123_ID, {.claimed = openNextClaim});

std::optional<std::int64_t> pointsOfCorps(Run& run, const std::string& name) {
  if (name != "corpsPoints" || run.p.role.junTuanId == 0) return {};
  std::int64_t sum = 0;
  for (const auto& [id, score, rank] : standingsOf(run.p.world, run.id).entries)
    if (look(run.p.world, id).get<Role>().junTuanId == run.p.role.junTuanId) sum += score;
  return sum;
}

const RulesRow race(YYHD_ACT_12125_ID, {.count = pointsOfCorps, .prepare = [](Run& run) {
                                          run.state.setParam(3, run.day());
                                        }});

}  // namespace
}  // namespace server
