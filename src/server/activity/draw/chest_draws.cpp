/*
 * Attaches rules to four chest draws. Two of them share pointChests, which shows and hands out the
 * gifts a chest has earned; the fleet adds a prize of the player's choice to the pool and sends
 * claims that carry no choice on to claimGifts. The grand chests instead deal tasks on update and
 * renew them on a claim with refreshKey.
 */
#include "kite/rule/activity/draw/chest_draws.h"

#include "server/activity/claims.h"
#include "server/activity/draw/own_prizes.h"
#include "server/activity/draws.h"
#include "server/activity/task/dealt_tasks.h"
#include "server/answer.h"

namespace server {
namespace {

void showGifts(Run& run) {
  for (int chest = 1; chest <= run.activity.draw()->pools; ++chest) {
    run.state.put(chest).value = run.taken(chest);
    // Counts chests and not gifts: three waiting gifts in one chest add 1.
    run.state.icon.num += chestGifts(run.state, chest).waiting() > 0;
  }
}

// All gifts that wait in one chest.
bool claimGifts(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  const auto track = chestGifts(run.state, request.index);
  const auto gifts = run.state.row().at("gift_", request.index).items();
  if (track.waiting() == 0) refuse(Code::ActivityGoalUnmet);
  for (int number = 1; number <= std::ssize(gifts); ++number)
    if (track.state(number) == Chest::Waiting) run.give({gifts[std::size_t(number) - 1]});
  // Recorded under the chest's number, from which showGifts reads it back; the amount is the
  // number of gifts, not 1 per claim.
  run.markTaken(request.index, track.waiting());
  return true;
}

// Names chests 1 to 3 outright, while showGifts follows the pools of the draw, so another chest
// would need an entry here.
const auto giveAllGifts = byClaims({{1, 0}, {2, 0}, {3, 0}});
const ActivityRules pointChests{.detail = showGifts, .claim = claimGifts, .ends = giveAllGifts};
const RulesRow adjutants(adjutantChests, pointChests);
const RulesRow medals(medalChests, pointChests);

bool chooseOrClaim(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp& answer) {
  return keepChoice(run, request, "xchests_") || claimGifts(run, request, answer);
}

bool drawWithChoice(Run& run, const ActLotteryReq& request, ActLotteryRsp& answer) {
  const Draw& draw = *run.activity.draw();
  // Stands before the payment, so a draw without a valid choice is refused before anything is
  // charged.
  const auto prizes = withChoice(run, draw.pool, "xchests_", request.type);
  payForDraw(run, draw, request);
  for (int i = 0; i < request.num; ++i) drawItem(prizes, answer);
  awardDraw(run, draw, answer);
  return true;
}

const RulesRow fleet(fleetChests, {.detail = showGifts,
                                   .claim = chooseOrClaim,
                                   .draw = drawWithChoice,
                                   .ends = giveAllGifts});

constexpr DealtTasks packageTasks{
    .list = "renwu", .firstRow = packageTaskBase + 1, .renewal = refreshKey};

void showPackage(Run& run) {
  run.state.setParam(packagesBoughtIn, run.taken(packageKey));
  run.state.setParam(refreshesIn, run.taken(refreshKey));
  showDealtTasks(run, packageTasks);
}

const RulesRow grand(grandChests,
                     {.update = [](Run& run) { dealFirstTasks(run, packageTasks); },
                      .prepare = showPackage,
                      .claim =
                          [](Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
                            if (request.index != refreshKey) return false;
                            renewTasks(run, packageTasks);
                            return true;
                          }});

}  // namespace
}  // namespace server
