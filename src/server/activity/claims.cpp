/*
 * Carries out claims in activities: rewards for goals, purchases of packs and rewards for ranks. A
 * request enters through carryOut, which lets the event's own rule try first and otherwise has
 * claimByDescriptor search the activity's parts for the entry that is meant. Purchases for money
 * come from the store instead and meet the others in buyPack. A refusal breaks off the claim at
 * that point, so checks stand before anything is taken or given.
 */
#include "server/activity/claims.h"

#include "server/activity/ranks.h"
#include "server/activity/tokens.h"
#include "server/answer.h"
#include "server/service/store.h"
#include "server/service/unclaimed.h"

namespace server {
namespace {

// An entry with subIndex 0 accepts whatever subIndex the request has.
template <class Entry>
bool isNamed(const Entry& entry, const ActRewardDrawReq& request) {
  return entry.claimIndex == request.index &&
         (entry.subIndex == 0 || entry.subIndex == request.subIndex);
}

// Tokens come first, then a plain price, and last a price in gold that vouchers may cover in part.
void pay(Run& run, const Pack& pack, std::int64_t times) {
  if (!pack.held.empty()) return spendTokens(run, pack.price, times);
  // Free packs must leave here, because the lines below read the first entry of the price.
  if (pack.voucherShare == 0 || pack.isFree()) return run.take(pack.price, times);
  const auto price = pack.price[0].count;
  const auto vouchers = vouchersFor(price, pack.voucherShare, pack.vouchers.count, times);
  // Each voucher replaces one gold: three packs at 100 with 50 vouchers take 50 vouchers and 250
  // gold.
  run.take({{pack.vouchers.id, vouchers}, {GameDef::ITEM_GOLD, price * times - vouchers}});
}

std::int32_t buyByRequest(Run& run, const Offers& offers, const Pack& pack,
                          const ActRewardDrawReq& request) {
  // In a batch this is the amount to buy; otherwise one pack is bought.
  const auto subIndex = request.subIndex;
  constexpr std::int32_t mostAtOnce = 999;
  const bool isBatch = offers.buying == Buying::Batch && pack.isSteady;
  // Packs whose request names an amount can't be bought without one.
  if (pack.money != 0 || (isBatch && (subIndex < pack.subIndex || subIndex > mostAtOnce)))
    refuse(Code::Impossible);
  // The client may send the terms it showed, and a purchase under other terms is refused. Without
  // them there is no comparison.
  if (!request.param1.empty() && request.param1 != termsOf(pack))
    refuse(Code::ActivityOfferChanged);
  // A batch pack whose own subIndex is 0 lets an amount of 0 through, which buys one.
  buyPack(run, pack, isBatch ? std::max(subIndex, 1) : 1);
  return pack.key;
}

std::int32_t claimAllGoals(Run& run, const Goals& goals) {
  // Stays 0 if nothing was claimable, so 0 can't serve as the key of a goal.
  std::int32_t last = 0;
  for (const Goal& goal : goalsOf(run.state, goals)) {
    if (goal.status != ActClaimable) continue;
    claimGoal(run, goal);
    last = goal.key;
  }
  if (last == 0) refuse(Code::ActivityGoalUnmet);
  return last;
}

const Feature packsForMoney([] {
  constexpr std::int32_t activityPack = 3;
  // Returns the pack's price in money, or 0 if no pack for money matches.
  sells(activityPack, [](Player& p, const Purchase& purchase) {
    const auto* activity = findActivity(purchase.id);
    if (!activity) return 0;
    Run run(p, purchase.id);
    for (const Part& part : activity->parts) {
      for (const Pack& pack :
           part.offers ? packsOf(run.state, *part.offers) : std::vector<Pack>()) {
        if (pack.key != purchase.index || pack.money == 0) continue;
        buyPack(run, pack);
        // No client request is waiting here, but the event's rule needs an answer to write to.
        ActRewardDrawRsp unsent;
        if (run.rules.claimed) run.rules.claimed(run, {run.id, pack.key}, unsent);
        return pack.money;
      }
    }
    return 0;
  });
});

}  // namespace

void claimGoal(Run& run, const Goal& goal) {
  if (goal.status == ActClaimed) refuse(Code::ActivityClaimed);
  if (goal.status != ActClaimable) refuse(Code::ActivityGoalUnmet);
  run.markTaken(goal.key);
  run.give(goal.reward);
}

// Buys all or nothing: with a limit of 5 and 3 bought, asking for 3 more is refused as a whole. A
// limit of 0 means none, and so does a missing stock.
void buyPack(Run& run, const Pack& pack, std::int64_t times) {
  if (!run.isPlayed()) refuse(Code::ActivityPlayOver);
  if (run.p.role.vip < pack.vip) refuse(Code::ActivityVipTooLow);
  if (!pack.locked.empty()) refuse(Code::ActivityLocked);
  if (pack.limit > 0 && pack.bought + times > pack.limit) refuse(Code::ActivitySoldOut);
  if (pack.stock && times > *pack.stock) refuse(Code::ActivitySoldOut);
  pay(run, pack, times);
  run.markTaken(pack.key, times);
  run.give(pack.goods, times);
}

void showPackSteps(Run& run) {
  // Shows the step that comes next: after two purchases the value is 3.
  for (auto& row : run.state.detail.detailList) row.value = run.taken(row.index) + 1;
}

std::int32_t carryOut(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp& answer) {
  // A rule that returns true has done the claim itself, and the request's index then serves as the
  // key.
  const bool isOwn = run.rules.claim && run.rules.claim(run, request, answer);
  const auto key = isOwn ? request.index : claimByDescriptor(run, request);
  if (run.rules.claimed) run.rules.claimed(run, request, answer);
  return key;
}

// Makes a function that repeats each named claim until it is refused, at most 100 times.
std::function<void(Run&)> byClaims(std::vector<NamedClaim> claims) {
  return [claims = std::move(claims)](Run& run) {
    constexpr int mostTimes = 100;
    for (const auto& [index, subIndex, type] : claims) {
      ActRewardDrawRsp unsent;
      const ActRewardDrawReq request{run.id, index, subIndex, type};
      // The state is read again after each success, so that the next round doesn't see goals or
      // packs as they were before.
      for (int i = 0; i < mostTimes && wasGranted([&] { carryOut(run, request, unsent); }); ++i)
        run.read();
    }
  };
}

// The first entry that matches, in the order of the parts, settles the request.
std::int32_t claimByDescriptor(Run& run, const ActRewardDrawReq& request) {
  for (const Part& part : run.activity.parts) {
    if (part.goals) {
      // Index 0 asks for all claimable goals of such a part together.
      if (part.goals->isClaimedAtOnce && request.index == 0) return claimAllGoals(run, *part.goals);
      for (const Goal& goal : goalsOf(run.state, *part.goals))
        if (isNamed(goal, request)) return claimGoal(run, goal), goal.key;
    } else if (part.offers) {
      const bool isBatch = part.offers->buying == Buying::Batch;
      for (const Pack& pack : packsOf(run.state, *part.offers)) {
        // In a batch the request's subIndex is an amount, so it can't help to choose the pack.
        if (isBatch ? pack.claimIndex == request.index : isNamed(pack, request))
          return buyByRequest(run, *part.offers, pack, request);
      }
    } else if (part.ranks && part.ranks->claimKey != 0 && part.ranks->claimKey == request.index) {
      claimRankReward(run, *part.ranks);
      return part.ranks->stateKey != 0 ? part.ranks->stateKey : request.index;
    }
  }
  refuse(Code::ActivityLocked);
}

}  // namespace server
