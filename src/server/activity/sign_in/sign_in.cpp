/*
 * Runs the daily sign-in in two phases, a calendar and then a slot machine, and hasCalendar
 * decides the phase for display, claim and spin alike. A spin stores its result in the list
 * "stops" and counts itself in "spins". The claim turns the stops into items and empties the list.
 * An empty list with a spin counted today therefore means that today's spin is used up.
 */
#include "kite/message/activity/services.h"
#include "kite/rule/activity/ids.h"
#include "server/activity/draws.h"
#include "server/answer.h"

// The calendar comes first. From the day after its last claim there is a spin each day.
namespace server {
namespace {

using GameDef::ACTIVITY_SIGNIN_ID;

constexpr std::int32_t slotMachine = 2;  // as the status of the record

// An unclaimed day compares 0 with 0 and one claimed today 1 with 1, so either keeps the calendar.
// A day claimed earlier compares 1 with 0; the slot machine begins once all rows are like that.
bool hasCalendar(const Run& run) {
  return std::ranges::any_of(run.state.rows(), [&](Cell day) {
    return run.taken(std::int32_t(day.key())) == run.takenToday(std::int32_t(day.key()));
  });
}

std::vector<Cell> reels() { return activityTable("MeiRiDengLuCfg")[0].series("award_"); }

void showSlotMachine(Run& run) {
  if (hasCalendar(run)) return;
  const bool isUsed = run.numberToday("spins") > 0 && run.list("stops").empty();
  run.state.icon.status = slotMachine;
  run.state.icon.num = !isUsed;
  run.state.detail.detailList = {{.index = 1, .status = isUsed ? ActClaimed : ActClaimable}};
}

bool claimSpin(Run& run, const ActRewardDrawReq&, ActRewardDrawRsp&) {
  if (hasCalendar(run)) return false;
  const auto stops = run.list("stops");
  const auto all = reels();
  if (stops.empty())
    refuse(run.numberToday("spins") > 0 ? Code::ActivityClaimed : Code::ActivityGoalUnmet);
  // Stops count from 1, as the spin stored them. The smaller size guards against a table that now
  // has fewer reels than the stored result.
  for (std::size_t i = 0; i < std::min(stops.size(), all.size()); ++i)
    run.give(all[i][stops[i]].items());
  run.setList("stops", {});
  return true;
}

void doubleForVip(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  const Cell day = run.state.table()[request.index];
  const auto vip = day["vip"].number();
  // Once the slot machine is on, the index no longer means a calendar day, so nothing is doubled.
  // A vip of 0 in the row means that the day has no doubling.
  if (run.state.icon.status != slotMachine && vip > 0 && run.p.role.vip >= vip)
    run.give(day["award"].items());
}

const RulesRow signIn(ACTIVITY_SIGNIN_ID,
                      {.detail = showSlotMachine, .claim = claimSpin, .claimed = doubleForVip});

const Feature spins([] {
  // A spin keeps its result until it is claimed, so spinning again changes nothing.
  answer<ActDayLoginLoteryReq>([](Player& p, auto&) {
    Run run(p, ACTIVITY_SIGNIN_ID);
    if (hasCalendar(run)) refuse(Code::ActivityLocked);
    auto stops = run.list("stops");
    // A result left from an earlier day is returned without counting as today's spin, which is
    // still free after the claim.
    if (stops.empty()) {
      if (run.numberToday("spins") > 0) refuse(Code::ActivityNoDrawsLeft);
      for (Cell reel : reels()) stops.push_back(std::int64_t(pickPrize(reel.prizes())) + 1);
      run.add("spins");
    }
    run.setList("stops", stops);
    // The answer reads three stops, so a shorter list is filled up with zeros, after the true one
    // has been stored.
    stops.resize(3);
    return ActDayLoginLoteryRsp{std::int32_t(stops[0]), std::int32_t(stops[1]),
                                std::int32_t(stops[2])};
  });
});

}  // namespace
}  // namespace server
