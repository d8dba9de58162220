#include "kite/rule/activity/recharge/tiers.h"

#include "kite/message/activity/services.h"
#include "kite/rule/activity/ids.h"
#include "kite/rule/rates.h"
#include "kite/rule/role/role.h"
#include "kite/rule/service/vip.h"
#include "server/activity/claims.h"
#include "server/answer.h"
#include "server/service/store.h"

// The rules of recharge and spending rewards that no descriptor can say.
namespace server {
namespace {

using namespace GameDef;

const ActivityProgress& progressOf(const Player& p, std::int32_t actId) {
  return readRun<ActivityProgress>(p.world, p.id, actId);
}

// The first recharge returns a share of its gold with the reward, and is then gone.

struct FirstRecharge {
  std::int64_t gold = 0;
};

const RulesRow firstRecharge(
    YYHD_FIRST_CHARGE_ID,
    {.isOpenTo = [](const Player& p) { return progressOf(p, YYHD_FIRST_CHARGE_ID).taken.empty(); },
     .claimed =
         [](Run& run, auto&, ActRewardDrawRsp& answer) {
           const auto percent = run.state.cell("returngold").number();
           run.give({{ITEM_GOLD, run.p.read<FirstRecharge>().gold * percent / 100}});
           answer.info = {.index = 1, .status = ActClaimed};
         }});

// The growth fund is shown from its VIP level on, until its last step has been claimed. It pays far
// more than it costs, so a level that a trial lends is not enough.

bool hasGrowthFund(const Player& p) {
  const ActivityState fund{.icon = {.id = YYHD_GROWUP_ID}};
  const auto& progress = progressOf(p, YYHD_GROWUP_ID);
  if (!progress.numbers.contains("bought"))
    return earnedVipLevel(p.role.vipExp) >= fund.cell("viplimit").number();
  return std::ssize(progress.taken) < fund.cell("condition").size();
}

const RulesRow growthFund(YYHD_GROWUP_ID,
                          {.isOpenTo = hasGrowthFund,
                           .claimed = [](Run&, auto& request, ActRewardDrawRsp& answer) {
                             answer.info = {.index = request.index, .status = ActClaimed};
                           }});

// The rebate can be claimed as often as more of it has come together.

std::int64_t rebateOwed(const Run& run) {
  return part(run.state.param(1), run.state.cell("fanli").number(), Round::Down) -
         run.number("paidOut");
}

void showRebate(Run& run) {
  const auto owed = rebateOwed(run);
  ActDetailRow& row = run.state.put(1);
  row.value = owed;
  // Whoever has claimed can still recharge for more.
  row.status = owed > 0 ? ActClaimable : ActUnmet;
  run.state.icon.num += owed > 0;
}

bool claimRebate(Run& run, const ActRewardDrawReq&, ActRewardDrawRsp&) {
  const auto owed = rebateOwed(run);
  claimGoal(run, {.key = 1, .reward = {{ITEM_GOLD, owed}}, .status = run.state.status(1)});
  run.add("paidOut", owed);
  return true;
}

const RulesRow rebate(YYHD_RECHARGE_REBATE, {.detail = showRebate, .claim = claimRebate});

// Each monthly track moves on to its next stage with a claim.

void showTracks(Run& run) {
  const std::pair<const char*, Count> tracks[] = {{"pujungong", during(Deed::MeritEarned)},
                                                  {"techongzhi", recharged()}};
  for (int type = 0; const auto& [column, counts] : tracks) {
    const Cell needs = run.state.cell(column);
    const auto claimed = run.taken(++type), value = run.count(counts);
    const auto stage = std::min(claimed + 1, needs.size());
    const auto status = claimed >= needs.size()          ? ActClaimed
                        : value >= needs[stage].number() ? ActClaimable
                                                         : ActUnmet;
    run.state.put(type) = {.index = type, .status = status, .value = value, .subStatus = {stage}};
    run.state.icon.num += status == ActClaimable;
  }
}

bool claimTrack(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  for (const Goal& track : monthlyTracks(run.state)) {
    if (track.key != request.index || track.subIndex != request.subIndex) continue;
    claimGoal(run, track);
    return true;
  }
  refuse(Code::ActivityLocked);
}

const RulesRow monthly(YYHD_MONTHLY_GENERAL, {.detail = showTracks, .claim = claimTrack});

// A gift for every so much gold that is spent; one claim collects all that wait.

void showWaitingGifts(Run& run) {
  const auto cost = run.state.cell("cost").number();
  const auto waiting = cost > 0 ? run.state.param(1) / cost - run.taken(1) : 0;
  run.state.setParam(2, waiting);
  run.state.icon.num += waiting > 0;
}

bool collectGifts(Run& run, const ActRewardDrawReq&, ActRewardDrawRsp&) {
  const auto waiting = run.state.param(2);
  if (waiting <= 0) refuse(Code::ActivityGoalUnmet);
  run.markTaken(1, waiting);
  run.give({{run.state.cell("gift").id(), waiting}});
  return true;
}

const RulesRow spendingGifts(YYHD_SPENDING_GIFTS, {.detail = showWaitingGifts,
                                                   .claim = collectGifts,
                                                   .ends = byClaims({{1, 0}})});

// Luck comes with recharged gold. The second parameter is the first luck gift still to be claimed.

std::optional<std::int64_t> countLuck(Run& run, const std::string&) {
  return run.count(recharged()) / std::max<std::int64_t>(run.state.cell("goldPerLuck").number(), 1);
}

void showNextLuckGift(Run& run) {
  std::int32_t next = 1;
  while (run.taken(luckGiftBase + next) > 0) ++next;
  run.state.setParam(2, next);
}

const RulesRow luckGifts(YYHD_LUCK_GIFTS, {.count = countLuck, .prepare = showNextLuckGift});

const Feature rechargeRewards([] {
  afterPurchase([](Player& p, auto) {
    if (p.read<FirstRecharge>().gold == 0)
      p.get<FirstRecharge>().gold = counted(p.state(), Deed::Recharged);
  });
  answer<ActPmtpBuyReq>([](Player& p, auto&) {
    Run run(p, YYHD_GROWUP_ID);
    if (run.number("bought") > 0) refuse(Code::ActivitySoldOut);
    run.takeGold(run.state.cell("cost").number());
    run.add("bought");
    return ActPmtpBuyRsp{};
  });
});

}  // namespace
}  // namespace server
