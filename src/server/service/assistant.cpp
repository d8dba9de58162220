/*
 * Answers for the day's development points and their milestone rewards, for chores done at one
 * request, and for hints on gaining power. Points are not counted up by a timer: a record holds
 * the points at one moment and the pace since then, and pointsOf works out the rest when somebody
 * asks. After a change that alters the pace, the record is renewed and the client is told.
 * Features register their chores through doesChore, and the request then runs those that it lists.
 */
#include "server/service/assistant.h"

#include <ranges>
#include <set>

#include "kite/core/clashes.h"
#include "kite/message/bag/bag.h"
#include "kite/message/build/timer.h"
#include "kite/message/service/assistant.h"
#include "kite/rule/role/role.h"
#include "kite/rule/service/task.h"
#include "server/answer.h"
#include "server/armory/orders.h"
#include "server/bag/bag.h"
#include "server/claims.h"
#include "server/deeds.h"
#include "server/open_days.h"
#include "server/service/rankings.h"
#include "server/service/unclaimed.h"
#include "server/ship/ship.h"

namespace server {
namespace {

// Development points grow at one pace from `since` on. Counting begins with the first question.
struct Development {
  using Quiet = void;  // nothing else depends on it
  double since = 0, pace = 0;
  double points = 0;  // at that time
};
struct MilestonesToday {
  std::int32_t day = 0;
  // Id of the milestone claimed last on that day, 0 before the first.
  std::int32_t last = 0;
};

// Built at the first call, so a chore can be registered before the other statics of this file
// exist.
auto& chores() {
  static std::map<Chore, std::function<void(Player&)>> all;
  return all;
}

// Each building order counts as a builder, but several weapon orders at one place count as one
// factory.
double paceOf(const Player& p) {
  std::int64_t builders = 0;
  std::set<std::int32_t> factories;
  for (const auto& order : p.read<Orders>().all) {
    builders += TimerKind(order.kind) == TimerKind::Building;
    if (TimerKind(order.kind) == TimerKind::Weapon) factories.insert(order.place);
  }
  const auto marches = std::ranges::count_if(
      p.read<Fleet>().ships, [](const auto& ship) { return ship.second.status == 1; });
  return developPace(marches, builders, std::ssize(factories));
}

// The pace is per minute, while time is in seconds. A record from before the day began brings no
// points along, only its pace: taken ten minutes before midnight with pace 6 and read ten minutes
// after it, it gives 0 + 600 * 6 / 60 = 60.
double pointsOf(const Player& p) {
  const auto& development = p.read<Development>();
  const double midnight = timeOn(dayOf(p.world.now));
  const double before = development.since >= midnight ? development.points : 0;
  return before + (p.world.now - std::max(development.since, midnight)) * development.pace / 60;
}

const Development& bringUpToDate(Player& p) {
  // Complete before it is stored, since pointsOf still needs the old time and pace.
  const Development now{p.world.now, paceOf(p), pointsOf(p)};
  return p.get<Development>() = now;
}

// Only the tier right after the last claimed one is accepted, so none can be skipped even with
// enough points. A row's id is also the number of points it takes.
ActivityRewardRsp claimMilestone(Player& p, const ActivityRewardReq& request) {
  auto& claimed = ofToday<MilestonesToday>(p);
  if (request.value <= claimed.last) refuse(Code::RewardTaken);
  const auto* next = nextTier<ActiveTaskCfg>(claimed.last);
  if (!next || next->id != request.value || pointsOf(p) < next->id) refuse(Code::RewardNotReached);
  giveAll(p, milestoneReward(*next, levelOf(p.role), openDays(p.world)));
  return {claimed.last = next->id};
}

const Feature assistant([] {
  answer<ActivityInfoReq>([](Player& p, auto&) {
    const auto& development = bringUpToDate(p);
    return ActivityInfoRsp{development.pace, development.points,
                           readToday<MilestonesToday>(p).last};
  });
  afterChange([](Player& p) {
    // With the same pace the old record still yields the right points.
    if (p.read<Development>().since == 0 || paceOf(p) == p.read<Development>().pace) return;
    const auto& development = bringUpToDate(p);
    p.push(ActivityPaceNotify{development.pace, development.points});
  });
  answer<ActivityRewardReq>(claimMilestone);
  lastsUntil(Lasting::Day, [](Player& p, auto) {
    if (!wasThere(p, today(p.world))) return;
    // Each claim moves `last` on and so opens the next tier. Rows that were taken or not reached
    // end in a refusal.
    for (const auto& milestone : config<ActiveTaskCfg>())
      wasGranted([&] { claimMilestone(p, {milestone.id}); });
  });

  // The map is sorted by Chore, so the order of the work doesn't depend on the order in the
  // request, and ids without a handler are passed over.
  answer<OneKeyAutoDoReq>([](Player& p, auto& m) {
    const auto* settings = config<xmsCommonCfg>().find(1);
    if (settings && levelOf(p.role) < settings->openLevel) refuse(Code::LevelTooLow);
    // Growth tasks come last, since the other chores can finish some.
    for (const auto& [chore, handler] : chores() | std::views::reverse)
      if (contains(m.idList, std::int32_t(chore))) handler(p);
    return OneKeyAutoDoRsp{};
  });

  answer<PowerPromoteReq>([](Player& p, auto&) {
    PowerPromoteRsp hints{.powerRank = powerRankOf(p)};
    for (const auto& hint : config<ZDLpromoteCfg>())
      hints.infoList.push_back({hint.id, counted(p.state(), {hint.deed, hint.subject})});
    return hints;
  });
});

}  // namespace

void doesChore(Chore chore, std::function<void(Player&)> handler, std::source_location where) {
  // Claimed first, because the assignment below would by itself replace an earlier handler.
  claimName("chore " + std::to_string(int(chore)), placeText(where));
  chores()[chore] = std::move(handler);
}

}  // namespace server
