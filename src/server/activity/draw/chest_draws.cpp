#include "kite/rule/activity/draw/chest_draws.h"

#include "kite/config/activity/task.h"
#include "kite/core/random.h"
#include "server/activity/draw/own_prizes.h"
#include "server/activity/draws.h"
#include "server/answer.h"

namespace server {
namespace {

void showGifts(Run& run) {
  for (int chest = 1; chest <= run.activity.draw()->pools; ++chest) {
    run.state.put(chest).value = run.taken(chest);
    run.state.icon.num += chestGifts(run.state, chest).waiting() > 0;
  }
}

// All gifts that wait in one chest.
bool claimGifts(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  const auto track = chestGifts(run.state, request.index);
  const auto gifts = run.state.row().at("gift_", request.index).items();
  if (track.waiting() == 0) refuse(Code::ActivityGoalUnmet);
  for (int number = 1; number <= std::ssize(gifts); ++number)
    if (track.state(number) == Chest::Waiting) run.give({gifts[std::size_t(number) - 1]});
  run.markTaken(request.index, track.waiting());
  return true;
}

const ActivityRules pointChests{.detail = showGifts, .claim = claimGifts};
const RulesRow adjutants(adjutantChests, pointChests);
const RulesRow medals(medalChests, pointChests);

bool chooseOrClaim(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp& answer) {
  return keepChoice(run, request, "xchests_") || claimGifts(run, request, answer);
}

bool drawWithChoice(Run& run, const ActLotteryReq& request, ActLotteryRsp& answer) {
  const Draw& draw = *run.activity.draw();
  const auto prizes = withChoice(run, draw.pool, "xchests_", request.type);
  payForDraw(run, draw, request);
  for (int i = 0; i < request.num; ++i) drawItem(prizes, answer);
  awardDraw(run, draw, answer);
  return true;
}

const RulesRow fleet(fleetChests,
                     {.detail = showGifts, .claim = chooseOrClaim, .draw = drawWithChoice});

// A task counts from when it was dealt, so what was done before is kept beside it.
Count countOfTask(std::int64_t taskId) {
  const auto* task = config<Act_RenWuCfg>().find(std::int32_t(taskId));
  return task ? during(task->deed, task->subject) : Count();
}

void dealTasks(Run& run) {
  auto ids = run.state.cell("renwu").numbers();
  std::vector<std::int64_t> tasks, before;
  while (!ids.empty() && std::ssize(tasks) < run.state.cell("times").number()) {
    const auto picked = ids.begin() + random(0, std::ssize(ids) - 1);
    tasks.push_back(*picked);
    before.push_back(run.count(countOfTask(*picked)));
    ids.erase(picked);
    run.forgetTaken(packageTaskBase + std::int32_t(tasks.size()));
  }
  run.setList("tasks", std::move(tasks));
  run.setList("before", std::move(before));
}

void showTasks(Run& run) {
  run.state.setParam(packagesBoughtIn, run.taken(packageKey));
  run.state.setParam(refreshesIn, run.taken(refreshKey));
  const auto tasks = run.list("tasks"), before = run.list("before");
  for (std::size_t i = 0; i < std::min(tasks.size(), before.size()); ++i) {
    ActDetailRow& row = run.state.put(packageTaskBase + std::int32_t(i) + 1);
    row.value1 = std::to_string(tasks[i]);
    row.value = run.count(countOfTask(tasks[i])) - before[i];
  }
}

bool refreshTasks(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  if (request.index != refreshKey) return false;
  if (!run.isPlayed()) refuse(Code::ActivityPlayOver);
  if (run.taken(refreshKey) >= run.state.cell("times").number()) refuse(Code::ActivitySoldOut);
  run.takeGold(run.state.cell("refresh").number());
  run.markTaken(refreshKey);
  dealTasks(run);
  return true;
}

const RulesRow grand(grandChests, {.update =
                                       [](Run& run) {
                                         if (run.list("tasks").empty()) dealTasks(run);
                                       },
                                   .prepare = showTasks,
                                   .claim = refreshTasks});

}  // namespace
}  // namespace server
