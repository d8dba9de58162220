#include <set>

#include "kite/rule/activity/draw_counters.h"
#include "server/activity/claims.h"
#include "server/activity/draws.h"
#include "server/answer.h"
#include "server/command.h"

namespace server {
namespace {

// What the client was last told, as sums of the messages. It follows the details it has asked for.
struct ToldActivities {
  using Quiet = void;  // to have told something is no reason to look at all events again
  bool hasList = false;
  std::int32_t page = 0;  // the activity whose detail was asked for last
  std::map<std::int32_t, std::int64_t> icons, details;
};

constexpr std::int64_t outdated = -1;

template <class Message>
std::int64_t sumOf(const Message& message) {
  return opcodeOf(encode(message));
}

std::vector<std::int32_t> runningFor(const Player& p) {
  auto ids = runningEvents(p.world);
  std::erase_if(ids, [&](auto id) { return !runsFor(p, id); });
  return ids;
}

void tellEnd(Player& p, std::int32_t actId) {
  const auto& known = p.read<ToldActivities>();
  if (!known.icons.contains(actId) && !known.details.contains(actId)) return;
  auto& told = p.get<ToldActivities>();
  told.details.erase(actId);
  if (told.icons.erase(actId) > 0) p.push(ActStateNotify{{.id = actId}});
}

// The detail goes first, so that a page is never older than its red dot.
void tellChanges(Player& p, std::int32_t actId) {
  if (!runsFor(p, actId)) return tellEnd(p, actId);
  const ToldActivities& told = p.read<ToldActivities>();
  const bool followsDetail = told.details.contains(actId);
  if (!told.hasList && !followsDetail) return;
  const Run run(p, actId);
  const auto detail = sumOf(run.state.detail), icon = sumOf(run.state.icon);
  if (followsDetail && told.details.at(actId) != detail) {
    p.push(run.state.detail);
    p.get<ToldActivities>().details[actId] = detail;
  }
  if (!told.icons.contains(actId) || told.icons.at(actId) != icon) {
    p.push(ActStateNotify{run.state.icon});
    p.get<ToldActivities>().icons[actId] = icon;
  }
}

void tellAllChanges(Player& p) {
  if (!isOnline(p.world, p.id)) return;
  const auto running = runningEvents(p.world);
  std::set<std::int32_t> ids(running.begin(), running.end());
  const auto& told = p.read<ToldActivities>();
  for (const auto* sums : {&told.icons, &told.details})
    for (const auto& [id, sum] : *sums) ids.insert(id);
  for (const auto id : ids) tellChanges(p, id);
}

// To work out every event after every request would take most of the server's time. So only the
// open page, and what the request was about, follow at once. The red dots of the others come soon
// after, once for all that was done meanwhile.
void tellAfterRequest(Player& p) {
  constexpr double pause = 1;
  if (!isOnline(p.world, p.id)) return;
  std::vector<std::int32_t> atOnce;
  for (const auto& [id, sum] : p.read<ToldActivities>().details)
    if (id == p.read<ToldActivities>().page || sum == outdated) atOnce.push_back(id);
  for (const auto id : atOnce) tellChanges(p, id);
  if (!p.world.deadlines.when(p.id, "activityDots", 0)) p.again(pause, "activityDots");
}

// The client has changed its own copy by the answer, so it gets the true one in any case.
void followAnswer(Run& run, bool isSilent) {
  tellAgain(run.p, run.id);
  if (isSilent) run.p.get<ToldActivities>().details[run.id] = sumOf(run.state.detail);
}

// Refuses numbers that no row has, since the handlers do arithmetic with them.
void refuseAbsurd(std::initializer_list<std::int32_t> numbers) {
  constexpr std::int32_t most = 1'000'000'000;
  for (auto number : numbers)
    if (number < -most || number > most) refuse(Code::Impossible);
}

ActRewardDrawRsp claim(Player& p, const ActRewardDrawReq& request) {
  refuseAbsurd({request.index, request.subIndex, request.type});
  Run run(p, request.id);
  ActRewardDrawRsp answer{request.id, request.index, request.subIndex, request.type,
                          request.param1};
  const auto key = carryOut(run, request, answer);
  if (runsFor(p, run.id)) run.read();  // a last claim may close it for this player
  if (sameFields(answer.info, ActDetailRow())) {
    const auto* row = run.state.find(key) ? run.state.find(key) : run.state.findRankRow(key);
    answer.info = row ? *row : ActDetailRow{.index = key, .status = ActClaimed};
  }
  followAnswer(run, run.rules.isSilentAfterClaim);
  return answer;
}

ActLotteryRsp draw(Player& p, const ActLotteryReq& request) {
  refuseAbsurd({request.num, request.type});
  Run run(p, request.id);
  ActLotteryRsp answer{.id = request.id, .num = request.num, .type = request.type};
  const bool isOwn = run.rules.draw && run.rules.draw(run, request, answer);
  if (!isOwn && !run.activity.draw()) refuse(Code::Impossible);
  if (!isOwn) drawPrizes(run, *run.activity.draw(), request, answer);
  if (run.rules.drawn) run.rules.drawn(run, request, answer);
  run.read();
  copyIntoAnswer(run.state, answer);
  followAnswer(run, run.rules.isSilentAfterDraw);
  return answer;
}

const Feature activities([] {
  atLogin([](Player& p, auto&) { p.get<ToldActivities>() = {}; });
  answer<ActStateListReq>([](Player& p, auto&) {
    ActStateListRsp list;
    std::map<std::int32_t, std::int64_t> icons;
    for (auto id : runningFor(p))
      icons[id] = sumOf(list.infoList.emplace_back(Run(p, id).state.icon));
    auto& told = p.get<ToldActivities>();
    told.hasList = true;
    told.icons = std::move(icons);
    return list;
  });
  answer<ActInfoReq>([](Player& p, auto& m) {
    const Run run(p, m.id);
    auto& told = p.get<ToldActivities>();
    told.page = m.id;
    told.details[m.id] = sumOf(run.state.detail);
    return run.state.detail;
  });
  answer<ActRewardDrawReq>([](Player& p, auto& m) { return claim(p, m); });
  answer<ActLotteryReq>([](Player& p, auto& m) { return draw(p, m); });

  afterChange(tellAfterRequest);
  for (auto name : {"day", "activityReminder", "activityDots"})
    due(name, [](Player& p, auto) { tellAllChanges(p); });

  onAnyStage([](World& world, EventId event, auto&) {
    if (findActivity(event)) tellActivities(world);
  });
  due("activitiesChanged", [](World& world, auto) {
    for (const auto& [id, presence] : std::map(world.online)) {
      Player p(world, id);
      tellAllChanges(p);
    }
  });

  // activityCount ACTIVITY NAME AMOUNT adds to a number that the run keeps.
  command("activityCount", [](Player& p, const Words& words) {
    Run(p, words.number(0)).add(words.text(1), words.bigNumber(2));
  });
});

}  // namespace

void tellAgain(Player& p, std::int32_t actId) {
  auto& told = p.get<ToldActivities>();
  told.icons[actId] = told.details[actId] = outdated;
}

void tellActivities(World& world) {
  if (!world.online.empty()) world.later(0, "activitiesChanged");
}

}  // namespace server
