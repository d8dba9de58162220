/*
 * Lets points pay for draws in two ways. The research activities hand their points to
 * keepFreeDraws, while the tank wheel holds a balance that claimTankPoints fills from goals,
 * drawForPoints spends, and spendPoints uses up at the end. Claims and draws of another kind get
 * false.
 */
#include "kite/rule/activity/draw/prize_boards.h"

#include "kite/message/activity/shop.h"
#include "server/activity/claims.h"
#include "server/activity/draws.h"
#include "server/answer.h"
#include "server/service/unclaimed.h"

namespace server {
namespace {

void countResearchDraws(Run& run) { keepFreeDraws(run, run.number("points"), "jifen"); }

const RulesRow ships(shipResearch, {.prepare = countResearchDraws, .playEnds = useFreeDraws});
const RulesRow targets(researchTargets, {.prepare = countResearchDraws, .playEnds = useFreeDraws});

std::int32_t pointsItem(const Run& run) { return run.state.cell("jifenID").id(); }

// Some goals pay in points, which never lie in the bag. The client adds those of `subIndex`.
bool claimTankPoints(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp& answer) {
  for (Goal& goal : goalsOf(run.state, *run.activity.parts.back().goals)) {
    if (goal.key != request.index || goal.reward.front().id != pointsItem(run)) continue;
    const auto points = goal.reward.front().count;
    // Emptied before claimGoal so that the points are not handed out as an item too; their count
    // had to be read first.
    goal.reward.clear();
    claimGoal(run, goal);
    run.add("points", points);
    answer.subIndex = std::int32_t(points);
    return true;
  }
  return false;
}

bool drawForPoints(Run& run, const ActLotteryReq& request, ActLotteryRsp& answer) {
  if (request.num != pointsDraw) return false;
  if (!run.isPlayed()) refuse(Code::ActivityPlayOver);
  const auto price = run.state.cell("qmjifen").number();
  if (run.number("points") < price) refuse(Code::ActivityTokensShort);
  run.add("points", -price);
  const auto prizes = prizesOf(run.state, *run.activity.draw());
  for (auto left = run.state.cell("qmnum").number(); left > 0; --left)
    run.give({drawItem(prizes, answer)});
  noteWin(run.p, run.id, answer.itemList);
  return true;
}

// Goals that nobody claimed have paid their points by then.
void spendPoints(Run& run) {
  ActLotteryRsp unsent;
  const ActLotteryReq draw{.id = run.id, .num = pointsDraw};
  // Every granted draw lowers the points by one price until drawForPoints refuses: 25 points at a
  // price of 10 pay for two draws and leave 5. The price must be above 0 for the loop to end.
  while (wasGranted([&] { drawForPoints(run, draw, unsent); })) {
  }
}

const RulesRow tanks(tankWheel,
                     {.claim = claimTankPoints, .draw = drawForPoints, .ends = spendPoints});

}  // namespace
}  // namespace server
