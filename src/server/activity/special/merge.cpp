#include "kite/rule/activity/special/ids.h"
#include "server/activity/claims.h"
#include "server/activity/ranks.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/bag/parcel.h"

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

// A token is a point as soon as it is earned. Since a mail may be opened much later, it brings what
// the tokens hold.
void openMailedTokens(Run& run, const ActRewardDrawReq&, const ActRewardDrawRsp&) {
  auto* parcel = Parcel::openFor(run.p);
  if (!parcel) return;
  for (const auto& [itemId, count] : std::exchange(parcel->items, {})) {
    if (itemId != ITEM_MERGE_POINT) {
      parcel->add(itemId, count);
      continue;
    }
    did(run.p, Deed::Gained, count, itemId);
    for (auto left = count; left > 0; --left) giveContents(run.p, itemId);
  }
}

const RulesRow race(YYHD_ACT_12125_ID,
                    {.count = pointsOfCorps,
                     .prepare = [](Run& run) { run.state.setParam(3, run.day()); },
                     .claimed = openMailedTokens,
                     .playEnds = byClaims({{1}, {2}, {3}, {4}, {5}, {6}, {7}}),
                     .hasCorpsGoals = true});

}  // namespace
}  // namespace server
