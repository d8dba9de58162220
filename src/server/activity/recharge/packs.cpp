#include "kite/rule/activity/recharge/packs.h"

#include "server/activity/bonuses.h"
#include "server/activity/claims.h"
#include "server/activity/task/spans.h"
#include "server/answer.h"
#include "server/build/research.h"
#include "server/open_days.h"

// The rules of gift packs that no descriptor can say.
namespace server {
namespace {

using namespace GameDef;

// Each gold that is recharged earns a coupon.
const RulesRow coupons(
    YYHD_COUPON_PACK_ID,
    {.prepare =
         [](Run& run) { run.state.put(1).value = run.count(recharged()) - run.number("used"); },
     .claimed = [](Run& run, auto&, auto&) { run.add("used", couponDeduction(run.state)); }});

const RulesRow returnPacks(YYHD_RETURN_PACKS, forReturners({}));

std::int64_t levelsBought(const Run& run, std::int32_t series) {
  std::int32_t levels = 0;
  while (run.taken(series * keysOfSeries + levels + 1) > 0) ++levels;
  return levels;
}

void showLevels(Run& run) {
  for (int series = 1; run.state.row().at("reward_", series); ++series)
    run.state.setParam(series, levelsBought(run, series));
}

const RulesRow levelPacks(YYHD_LEVEL_PACKS, {.prepare = showLevels});

// Each day has its officer; the last one stays.
void showOfficer(Run& run) {
  const auto officers = std::int32_t(run.state.cell("junguanlibiao").size());
  const auto place = std::min(run.day(), officers);
  run.state.setParam(1, place);
  run.state.setParam(2, place < officers ? place + 1 : 0);
  run.state.setParam(3, levelsBought(run, place));
}

const RulesRow officerPacks(YYHD_OFFICER_PACKS, {.prepare = showOfficer});

// The packs of a new server appear with its first stage, and are gone once all are bought.
const RulesRow openingPacks(
    YYHD_OPENING_PACKS,
    {.isOpenTo =
         [](const Player& p) {
           const Cell days = stateOf(p.world, YYHD_OPENING_PACKS).cell("openday");
           const auto& taken = readRun<ActivityProgress>(p.world, p.id, YYHD_OPENING_PACKS).taken;
           return openDays(p.world) >= days[1].number() &&
                  std::ssize(taken) < days.size() * packsOfOpeningSet;
         },
     .count = [](Run& run, auto&) -> std::optional<std::int64_t> { return openDays(run.p.world); },
     .claimed =
         [](Run&, auto& request, ActRewardDrawRsp& answer) {
           if (request.index % keysOfSeries == 0)
             answer.info = {.index = freeOpeningPack, .status = ActClaimed};
         }});

// Free recharge: an option that was bought pays its price back in gold after some days.

std::string dueName(std::int32_t option) { return "rebateAt" + std::to_string(option); }
std::string paidName(std::int32_t option) { return "rebatePaid" + std::to_string(option); }

bool hasFreeRecharge(const Player& p) {
  return stageOf(p.world, YYHD_FREE_RECHARGE).state == PlayStage ||
         !readRun<ActivityProgress>(p.world, p.id, YYHD_FREE_RECHARGE).taken.empty();
}

void showRebates(Run& run) {
  auto& rows = run.state.detail.detailList;
  std::erase_if(rows, [&](const ActDetailRow& row) { return run.taken(row.index) == 0; });
  for (ActDetailRow& row : rows) {
    row.value = run.number(dueName(row.index));
    row.status = run.number(paidName(row.index)) > 0    ? ActClaimed
                 : run.p.world.now >= double(row.value) ? ActClaimable
                                                        : ActUnmet;
    run.state.icon.num += row.status == ActClaimable;
  }
  run.state.setParam(1, run.state.icon.time2);
}

bool claimRebate(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  const auto gold = run.state.row().at("fanli_", request.index).number();
  claimGoal(run, {.key = request.index,
                  .reward = {{ITEM_GOLD, gold}},
                  .status = run.state.status(request.index)});
  run.add(paidName(request.index));
  return true;
}

void beginWaiting(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  if (run.number(dueName(request.index)) != 0) return;  // this was the claim of the rebate
  const auto wait = run.state.row().at("time_", request.index).number();
  run.set(dueName(request.index), std::int64_t(run.p.world.now) + wait);
  // Each option has a reminder of its own; remindAt() would keep only the last.
  run.p.later(double(wait), "activityReminder", run.id * keysOfSeries + request.index);
}

// Pays rebates that were not due yet too, since the options have been paid for.
void payLastRebates(Run& run) {
  for (const auto& [option, bought] : run.progress().taken) {
    if (run.number(paidName(option)) > 0) continue;
    run.add(paidName(option));
    run.give({{GameDef::ITEM_GOLD, run.state.row().at("fanli_", option).number()}});
  }
}

const RulesRow freeRecharge(YYHD_FREE_RECHARGE, {.isOpenTo = hasFreeRecharge,
                                                 .detail = showRebates,
                                                 .claim = claimRebate,
                                                 .claimed = beginWaiting,
                                                 .ends = payLastRebates});

const Feature rechargePacks([] {
  researchSale([](Player& p) {
    const auto running = activitiesIn(p.world);
    return ResearchSale{whileRunning(running, YYHD_ACT_12178_ID, "costdown").number(),
                        whileRunning(running, YYHD_ACT_12178_ID, "speedup").number()};
  });
});

}  // namespace
}  // namespace server
