/*
 * Deals random tasks from a config column and shows how far each has come since it was dealt. The
 * run keeps two lists of equal order, the task ids and the counts at dealing, and progress is the
 * present count less the stored one. Renewing pays finished tasks first, then replaces both lists.
 */
#include "server/activity/task/dealt_tasks.h"

#include "kite/config/activity/task.h"
#include "kite/core/random.h"
#include "server/activity/claims.h"
#include "server/answer.h"

namespace server {
namespace {

constexpr auto dealt = "tasks", done = "before";

std::int64_t doneOf(Run& run, std::int64_t taskId) {
  const auto* task = config<Act_RenWuCfg>().find(std::int32_t(taskId));
  return task ? run.count(during(task->deed, task->subject)) : 0;
}

void deal(Run& run, const DealtTasks& tasks) {
  auto ids = run.state.cell(tasks.list).numbers();
  std::vector<std::int64_t> chosen, before;
  // Ends early when the column has fewer ids than `times`: 2 ids with `times` 3 give 2 tasks.
  while (!ids.empty() && std::ssize(chosen) < run.state.cell("times").number()) {
    const auto picked = ids.begin() + random(0, std::ssize(ids) - 1);
    // `chosen` has not grown yet, so its size is the offset of the new task's row. The old claim
    // there must not block the new task.
    run.forgetTaken(tasks.firstRow + std::int32_t(chosen.size()));
    chosen.push_back(*picked);
    before.push_back(doneOf(run, *picked));
    ids.erase(picked);
  }
  run.setList(dealt, std::move(chosen));
  run.setList(done, std::move(before));
}

void claimWaiting(Run& run, const DealtTasks& tasks) {
  const auto end = tasks.firstRow + std::ssize(run.list(dealt));
  for (const Part& part : run.activity.parts) {
    if (!part.goals) continue;
    for (const Goal& goal : goalsOf(run.state, *part.goals))
      if (goal.key >= tasks.firstRow && goal.key < end && goal.status == ActClaimable)
        claimGoal(run, goal);
  }
}

}  // namespace

void dealFirstTasks(Run& run, const DealtTasks& tasks) {
  if (run.list(done).empty()) deal(run, tasks);
}

void showDealtTasks(Run& run, const DealtTasks& tasks) {
  const auto chosen = run.list(dealt), before = run.list(done);
  // Only rows with both an id and a starting count can be shown.
  for (std::size_t i = 0; i < std::min(chosen.size(), before.size()); ++i) {
    ActDetailRow& row = run.state.put(tasks.firstRow + std::int32_t(i));
    row.value1 = std::to_string(chosen[i]);
    row.value = doneOf(run, chosen[i]) - before[i];
  }
}

void renewTasks(Run& run, const DealtTasks& tasks) {
  if (!run.isPlayed()) refuse(Code::ActivityPlayOver);
  // `times` limits renewals as well as tasks dealt: with 3, the fourth renewal is refused.
  if (run.taken(tasks.renewal) >= run.state.cell("times").number()) refuse(Code::ActivitySoldOut);
  run.takeGold(run.state.cell("refresh").number());
  run.markTaken(tasks.renewal);
  // Has to come before the deal, which replaces the list that gives the range of rows and clears
  // their claims.
  claimWaiting(run, tasks);
  deal(run, tasks);
}

}  // namespace server
