/*
 * Gives three activities their own rules: a chest prize on top of larger draws, a pool steered by
 * stored luck with a multiplier for each prize, and tickets dropped by play. The two draw methods
 * pay first, collect prizes in the answer and pass it to awardDraw at the end. Tickets are found
 * on update and counted in the detail.
 */
#include "kite/rule/activity/draw/ids.h"
#include "server/activity/draws.h"
#include "server/activity/tokens.h"
#include "server/answer.h"
#include "server/pay.h"

namespace server {
namespace {

// Whoever draws ten times at once also gets a prize from the chest.
bool drawWithChest(Run& run, const ActLotteryReq& request, ActLotteryRsp& answer) {
  const Draw& draw = *run.activity.draw();
  payForDraw(run, draw, request);
  rollPrizes(run, draw, answer);
  if (request.num > 1) drawItem(run.state.cell("reward_sp").prizes(), answer);
  awardDraw(run, draw, answer);
  return true;
}

// Every draw adds luck. When there is enough, it is spent on a special prize.
std::size_t pickWithLuck(Run& run, std::vector<Prize> prizes) {
  const auto needed = run.state.cell("costxingyunzhi").number();
  const auto special = run.state.cell("spereward").numbers();
  const auto isSpecial = [&](const Prize& prize) {
    return std::ranges::count(special, prize.item.id) > 0;
  };
  // Luck is tested before this draw adds its own. If 100 are needed and each draw adds 10, the
  // eleventh draw spends them and leaves 10. Without a special prize in the pool nothing is spent,
  // as all weights would become 0.
  if (needed > 0 && run.number("luck") >= needed && std::ranges::any_of(prizes, isSpecial)) {
    run.add("luck", -needed);
    // The list is a by-value copy, so the weights change for this draw only. Its order stays, so
    // the returned place also fits the caller's list.
    for (Prize& prize : prizes)
      if (!isSpecial(prize)) prize.weight = 0;
  }
  run.add("luck", run.state.cell("daojubeishu").number());
  return pickPrize(prizes);
}

bool drawTwice(Run& run, const ActLotteryReq& request, ActLotteryRsp& answer) {
  const Draw& draw = *run.activity.draw();
  payForDraw(run, draw, request);
  const auto prizes = prizesOf(run.state, draw);
  std::vector<Prize> multiples;
  // The count of these entries serves as a multiplier: a prize of 20 with a box of 3 gives 60.
  for (Cell box : run.state.cell("shuliangreward").entries())
    multiples.push_back({{0, box[1].number()}, box[2].number()});
  for (int i = 0; i < request.num; ++i) {
    const auto place = pickWithLuck(run, prizes), box = pickPrize(multiples);
    const auto& [itemId, count] = prizes[place].item;
    answer.itemList.push_back({itemId, count * multiples[box].item.count});
    // Overwritten in each round, so index and param1 report the last draw; both count from 1.
    answer.index = std::int32_t(place) + 1;
    answer.param1 = std::int64_t(box) + 1;
  }
  awardDraw(run, draw, answer);
  return true;
}

// Tickets for the season's board come with what the player does anyway.
void dropTickets(Run& run) {
  if (!run.isPlayed()) return;
  const auto found = 5 * newDrops(run, {during(Deed::LoginDay)}) +
                     newDrops(run, {during(Deed::TaskDone), 10000, 2}) +
                     newDrops(run, {during(Deed::BattleWon), 5000}) +
                     newDrops(run, {during(Deed::MonsterBeaten), 5000});
  if (found > 0) run.give({{run.activity.draw()->currency, found}});
}

void countTickets(Run& run) {
  const auto tickets = owned(run.p, NeedKind::Item, run.activity.draw()->currency);
  run.state.detail.param3 = tickets;
  run.state.icon.num += run.isPlayed() ? tickets : 0;
}

const RulesRow supplyRing(YYHD_SUPPLY_RING, {.draw = drawWithChest});
const RulesRow doubleFortune(YYHD_DOUBLE_FORTUNE, {.draw = drawTwice});
const RulesRow blossomSeason(YYHD_SEASON_DRAW, {.update = dropTickets, .detail = countTickets});

}  // namespace
}  // namespace server
