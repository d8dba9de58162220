#include "server/service/unclaimed.h"

#include <set>

#include "server/activity/claims.h"
#include "server/activity/ranks.h"
#include "server/answer.h"
#include "server/as_of.h"
#include "server/servers.h"

// Rewards of events that nobody has claimed in time.
namespace server {
namespace {

using Claim = std::tuple<std::int32_t, std::int32_t, std::int32_t>;  // index, subIndex and type
using Claims = std::set<Claim>;

bool isOnSale(const Run& run, std::int32_t row) {
  return std::ranges::any_of(run.activity.parts, [&](const Part& part) {
    return part.offers && std::ranges::count(packsOf(run.state, *part.offers), row, &Pack::key);
  });
}

// What the player could claim now, purchases left out.
Claims waitingIn(const Run& run) {
  Claims claims;
  std::set<std::int32_t> goals;
  for (const Part& part : run.activity.parts) {
    if (part.goals) {
      for (const Goal& goal : goalsOf(run.state, *part.goals)) {
        goals.insert(goal.key);
        if (goal.status == ActClaimable) claims.emplace(goal.claimIndex, goal.subIndex, 0);
      }
    }
    const auto* ranks = part.ranks.get();
    if (ranks && ranks->claimKey != 0 && rankRewardStatus(run.state, *ranks) == ActClaimable)
      claims.emplace(ranks->claimKey, 0, ranks->claimType);
  }
  // Where a row has several rewards, its first `subStatus` tells which one waits.
  for (const auto& row : run.state.detail.detailList)
    if (row.status == ActClaimable && !goals.contains(row.index) && !isOnSale(run, row.index))
      claims.emplace(row.index, row.subStatus.empty() ? 0 : std::int32_t(row.subStatus[0]), 0);
  return claims;
}

// A claim can bring up the next step of its track. What is refused is not tried again.
void claimAll(Run& run, Claims done) {
  constexpr std::size_t mostClaims = 100;
  for (std::size_t count = 0; count < mostClaims; ++count) {
    const auto waiting = waitingIn(run);
    const auto next =
        std::ranges::find_if(waiting, [&](auto& each) { return !done.contains(each); });
    if (next == waiting.end()) return;
    const auto [index, subIndex, type] = *next;
    const ActRewardDrawReq request{run.id, index, subIndex, type};
    ActRewardDrawRsp unsent;
    if (!wasGranted([&] { carryOut(run, request, unsent); })) done.insert(*next);
    run.read();
  }
}

// Troops that were out already can score for a player who is away all the time.
bool tookPart(const Player& p, EventId event, Days days) {
  return wasThere(p, days) || hasScored(p.world, event, p.id);
}

// What was done by the end of play counts, so each run is read then, and what has a single use is
// used up. Everything else can be claimed until the end of the run.
void mailAtTheEnd(World& world, EventId event) {
  constexpr std::int32_t eventMail = 2102, usedMail = 2104;
  const Stage stage = stageOf(world, event);
  const auto& rules = rulesOf(event);
  const bool isPlayOver = stage.state == PlayStage;
  const bool isLast = stage.until >= stage.runUntil;
  if (!findActivity(event) || !(isPlayOver || isLast)) return;
  const double lastMoment = std::min(world.now, stage.until - 1);
  for (const RoleId id : humansIn(world)) {
    Player p(world, id);
    const Days days{dayOf(stage.runFrom), dayOf(lastMoment)};
    if (!runsFor(p, event) || !tookPart(p, event, days)) continue;
    const auto mail = isLast ? eventMail : usedMail;
    mailUnclaimed(p, lastMoment, {.cfgId = mail, .args = {MailArgument::nameOf(event)}}, [&] {
      if (!runsFor(p, event)) return;  // it opened to this player only later
      Run run(p, event);
      if (isLast) claimAll(run, {});  // some rewards are draws, which are then used up too
      if (isPlayOver && rules.playEnds) {
        rules.playEnds(run);
        run.read();
      }
      if (!isLast) return;
      claimAll(run, {});
      if (rules.ends) rules.ends(run);
    });
  }
}

// Claims only what is gone by now: goals that are new each day, and days that have expired.
void claimWhatHasExpired(Player& p, double now) {
  const bool wasHere = wasThere(p, today(p.world));
  for (const EventId event : runningEvents(p.world)) {
    if (!runsFor(p, event) || stageOf(p.world, event).runFrom > p.world.now) continue;
    Claims kept;
    bool isOver = false;  // for this player; the calendar tells of all other ends
    {
      const AsOf present(p.world, now);
      isOver = !runsFor(p, event);
      if (!isOver && !wasHere) continue;
      if (!isOver) kept = waitingIn(Run(p, event, Run::Reading::WithoutUpdate));
    }
    Run run(p, event);
    claimAll(run, std::move(kept));
    if (isOver && run.rules.ends) run.rules.ends(run);
  }
}

// Goals of a corps, which the player could no longer claim outside of it.
void claimWithTheCorps(Player& p) {
  for (const EventId event : runningEvents(p.world)) {
    const auto* activity = findActivity(event);
    const auto* ranks = activity ? activity->ranks() : nullptr;
    const bool isOfCorps = (ranks && ranks->isOfCorps) || rulesOf(event).hasCorpsGoals;
    if (!isOfCorps || !runsFor(p, event)) continue;
    Run run(p, event);
    claimAll(run, {});
  }
}

const Feature unclaimed([] {
  lastsUntil(Lasting::Corps, [](Player& p, auto) { claimWithTheCorps(p); });
  beforeStageEnds(mailAtTheEnd);
  lastsUntil(Lasting::Day, claimWhatHasExpired);
});

}  // namespace
}  // namespace server
