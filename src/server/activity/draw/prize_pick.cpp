/*
 * Lets players choose a prize for a pool and then draw from that pool. The request's type fixes
 * the pool, the price and the number of prizes. A draw checks the choice and the limit before it
 * charges, then counts the draws per pool.
 */
#include "kite/rule/activity/draw/prize_pick.h"

#include "server/activity/draw/own_prizes.h"
#include "server/activity/draws.h"
#include "server/answer.h"

namespace server {
namespace {

std::string drawnFrom(int pool) { return "drawn" + std::to_string(pool); }

bool choose(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  return keepChoice(run, request, "xreward_");
}

bool drawPicked(Run& run, const ActLotteryReq& request, ActLotteryRsp& answer) {
  if (!run.isPlayed()) refuse(Code::ActivityPlayOver);
  // The type says how many prizes are drawn.
  if (request.num != 0 || request.type < PickForGems || request.type > PickFive)
    refuse(Code::Impossible);
  const auto type = PickType(request.type);
  const int pool = poolOf(type);
  const auto prizes = withChoice(run, "reward_", "xreward_", pool);
  if (type == PickForGems && isPickedOut(run.state)) refuse(Code::ActivityNoDrawsLeft);

  const auto price = pickPrice(run.state, type);
  // Only a single draw can be free, and it then counts toward freeDraws instead of costing gold.
  if (type == PickOnce && freeDrawsLeft(run, *run.activity.draw()) > 0)
    run.add("freeDraws");
  else
    run.take({{type == PickForGems ? GameDef::ITEM_GEM : GameDef::ITEM_GOLD, price}});

  const int draws = type == PickFive ? 5 : 1;
  for (int i = 0; i < draws; ++i) drawItem(prizes, answer);
  run.add(drawnFrom(pool), draws);
  // request.num is 0 here, so awardDraw is given the real number and the request's value is put
  // back afterwards.
  answer.num = draws;
  awardDraw(run, *run.activity.draw(), answer);
  answer.num = request.num;
  return true;
}

void showPicks(Run& run) {
  // Shows one more than was drawn, so 1 appears as 2; a pool without draws is left out.
  for (int pool : {1, 2})
    if (const auto drawn = run.number(drawnFrom(pool))) run.state.setParam(2 + pool, drawn + 1);
}

const RulesRow prizePick(YYHD_PRIZE_PICK,
                         {.prepare = showPicks, .claim = choose, .draw = drawPicked});

}  // namespace
}  // namespace server
