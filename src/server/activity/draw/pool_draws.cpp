/*
 * Covers five activities side by side. The prepare hooks fill parameters or rows with free draws,
 * the day's price or the materials held; the three draw methods pay, pick request.num times, fill
 * the answer and finish with awardDraw. A pick comes back as a position, so weights must stand in
 * the same order as the outcomes or sites they belong to.
 */
#include "kite/core/random.h"
#include "kite/rule/activity/draw/assembly.h"
#include "kite/rule/activity/draw/conscription.h"
#include "kite/rule/activity/draw/parts_exploration.h"
#include "kite/rule/activity/ids.h"
#include "server/activity/draws.h"
#include "server/answer.h"
#include "server/pay.h"

// Draws whose prizes, prices or free draws follow rules of their own.
namespace server {
namespace {

// The gold that was spent brings further draws.
void countDailyDraws(Run& run) { keepFreeDraws(run, run.state.param(2), "jinbi"); }

const RulesRow dailyDraw(GameDef::YYHD_DAILY_DRAW_ID,
                         {.prepare = countDailyDraws, .playEnds = useFreeDraws});

// The price rises from day to day.
void showPriceOfDay(Run& run) {
  const auto prices = std::ssize(run.state.common().onecost);
  // With 5 prices, day 7 still shows 5. The inner max keeps the upper bound at 1 when there are no
  // prices, as clamp must not get a lower bound above the upper.
  run.state.setParam(1, std::clamp<std::int64_t>(run.day(), 1, std::max<std::int64_t>(prices, 1)));
}

// Ten draws show the combination of the best one among them, the first with a gift.
bool drawCombinations(Run& run, const ActLotteryReq& request, ActLotteryRsp& answer) {
  const Draw& draw = *run.activity.draw();
  payForDraw(run, draw, request);
  const auto all = outcomes();
  std::vector<Prize> weights;
  for (const Outcome& outcome : all) weights.push_back({{}, outcome.weight});
  bool hasGift = false;
  for (int i = 0; i < request.num; ++i) {
    const Outcome& drawn = all[pickPrize(weights)];
    const auto gift = giftFor(run.state, drawn.combination);
    // Follows each draw until one had a gift and then stays; if none has one, the last combination
    // is shown.
    if (!hasGift) answer.index = drawn.combination;
    hasGift |= !gift.empty();
    for (const auto* items : {&drawn.reward, &gift})
      for (const auto& [itemId, count] : *items) answer.itemList.push_back({itemId, count});
  }
  awardDraw(run, draw, answer);
  return true;
}

const RulesRow reels(conscription, {.prepare = showPriceOfDay, .draw = drawCombinations});

bool explore(Run& run, const ActLotteryReq& request, ActLotteryRsp& answer) {
  const Draw& draw = *run.activity.draw();
  payForDraw(run, draw, request);
  const auto sites = sitesOf(run.state);
  for (int i = 0; i < request.num; ++i) {
    const Site& site = sites[pickPrize(draw.prizes(run.state, 0))];
    drawItem(site.prizes, answer);
    // The upper bound is raised to fewest if most is lower, so the range is never reversed.
    answer.wuZi += random(site.fewest, std::max(site.fewest, site.most));
  }
  awardDraw(run, draw, answer);
  return true;
}

const RulesRow exploration(partsExploration, {.draw = explore});

// The parts of an assembly are counted in the bag.
std::int64_t inBag(Run& run, std::int32_t itemId) { return owned(run.p, NeedKind::Item, itemId); }

void showParts(Run& run) {
  // Keys 1 and 2 land in parameters 2 and 3, and only the first item of each price is counted.
  for (std::int32_t key : {1, 2})
    run.state.setParam(key + 1, inBag(run, assemblyOf(run.state, key).price[0].id));
}

const RulesRow lions(warLions, {.prepare = showParts});

void showMaterials(Run& run) {
  for (const auto& part : assemblyOf(run.state).price)
    run.state.put(part.id).value = inBag(run, part.id);
}

bool drawMaterials(Run& run, const ActLotteryReq& request, ActLotteryRsp& answer) {
  const Draw& draw = *run.activity.draw();
  payForDraw(run, draw, request);
  const auto pools = run.state.series("cjreward_");
  for (int i = 0; i < request.num; ++i) {
    // The stored number does not change inside the loop, so i moves the turn on. After 4 draws and
    // with 3 pools, the next ones take the second pool, the third, then the first.
    const auto turn = std::size_t(run.number("draws") + i) % pools.size();
    drawItem(pools[turn].prizes(), answer);
  }
  awardDraw(run, draw, answer);
  return true;
}

const RulesRow missile(missileProgram, {.prepare = showMaterials, .draw = drawMaterials});

}  // namespace
}  // namespace server
