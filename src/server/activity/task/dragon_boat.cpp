/*
 * Runs the boat event: offers tasks each day, tracks the one that is held, and turns claimed tasks
 * into points and boat levels. `showBoat` writes statuses and remaining allowances into the state,
 * and the handlers for claims and draws decide by those values. Progress of the held task is the
 * present count less `doneBefore`, so `held` and `doneBefore` must change together.
 */
#include <numeric>

#include "kite/core/random.h"
#include "kite/message/activity/sign_in.h"
#include "kite/rule/activity/task/goals.h"
#include "server/activity/claims.h"
#include "server/answer.h"

// The player holds one of ten offered tasks at a time. It counts from the moment it is taken, and
// its points move the boat. A claimed task is marked by the key of its row.
namespace server {
namespace {

// Never negative: paid refreshes are counted too, so 5 used of 3 free gives 0, not -2.
std::int64_t left(const Run& run, const char* limit, const char* used) {
  return std::max<std::int64_t>(run.state.cell(limit).number() - run.numberToday(used), 0);
}

// Rows count from 1 and the list from 0. A row outside the list gives an empty cell, which callers
// use as the end or as a refusal.
Cell taskInRow(const Run& run, std::int64_t row) {
  const auto offered = run.list("tasks");
  return row >= 1 && row <= std::ssize(offered) ? boatTask(offered[std::size_t(row) - 1]) : Cell();
}

std::int64_t doneOf(Run& run, Cell task) {
  return run.count(during(task["deed"].text(), task["subject"].id()));
}

// The task that is held stays in its row.
void offerTasks(Run& run) {
  const auto held = run.number("held");
  // Takes the task ids to be 1 up to the size of the table, without gaps.
  std::vector<std::int64_t> unused(std::size_t(activityTable("Act_12050_RenWuCfg").size()));
  std::iota(unused.begin(), unused.end(), 1);
  const auto heldId = taskInRow(run, held).key();
  // Taken out first, so that the held task cannot be drawn for a second row.
  std::erase(unused, heldId);
  std::vector<std::int64_t> offered;
  for (std::int32_t row = 1; row <= boatTaskRows && !unused.empty(); ++row) {
    offered.push_back(row == held ? heldId
                                  : unused[std::size_t(random(0, std::ssize(unused) - 1))]);
    std::erase(unused, offered.back());
    // The row has a new offer now, so an earlier claim of it must not count.
    run.forgetTaken(row);
  }
  run.setList("tasks", offered);
}

void offerEachDay(Run& run) {
  if (!run.isPlayed() || run.number("offerDay") == run.day()) return;
  run.set("offerDay", run.day());
  offerTasks(run);
}

int levelsDue(const Run& run) {
  // Level by points less levels already claimed: level 3 with 1 claimed leaves 2 due.
  return boatLevelOf(run.state, run.number("points")).level - int(run.taken(boatLevelRow));
}

void showBoat(Run& run) {
  run.state.setParam(2, left(run, "freeRefreshes", "refreshes"));
  run.state.setParam(3, left(run, "tasksEachDay", "done"));
  for (std::int32_t index = 1; const Cell task = taskInRow(run, index); ++index) {
    ActDetailRow row{.index = index, .subStatus = {task.key()}};
    // Claimed rows show the full requirement, because `doneBefore` may belong to another task by
    // now.
    if (run.taken(index) > 0) {
      row.value = task["canshu"].number();
      row.status = ActClaimed;
    } else if (run.number("held") == index) {
      // With 12 done before and 5 required, a count of 15 shows 3 and still runs; at 17 it can be
      // claimed.
      row.value = doneOf(run, task) - run.number("doneBefore");
      row.status = row.value >= task["canshu"].number() ? ActClaimable : BoatTaskRunning;
    }
    run.state.icon.num += row.status == ActClaimable;
    run.state.put(index) = row;
  }
  const bool isDue = levelsDue(run) > 0;
  run.state.put(boatLevelRow).status = isDue                         ? ActClaimable
                                       : run.taken(boatLevelRow) > 0 ? ActClaimed
                                                                     : ActUnmet;
  run.state.icon.num += isDue;
}

void finishTask(Run& run, std::int32_t row) {
  claimGoal(run, {.key = row, .status = run.state.status(row)});
  // Reads the points from the offered list, so this has to happen before new offers replace it.
  run.add("points", taskInRow(run, row)["jifen"].number());
  run.add("done");
  run.set("held", 0);
}

// A finished task still counts; only an unfinished one is given up.
void finishHeldTask(Run& run) {
  const auto held = std::int32_t(run.number("held"));
  if (run.state.status(held) == ActClaimable) finishTask(run, held);
}

// The `type` of the request is the row to take, or 0 for new offers.
bool takeOrRefresh(Run& run, const ActLotteryReq& request, ActLotteryRsp&) {
  if (!run.isPlayed()) refuse(Code::ActivityPlayOver);
  if (boatTasksLeft(run.state) == 0) refuse(Code::BoatNoTasksLeft);
  if (request.type == 0) {
    // Param 2 holds the free refreshes left, as `showBoat` wrote it. Gold is taken only when none
    // remain.
    if (run.state.param(2) <= 0)
      run.takeGold(ofGrade(run.state.common().onecost, run.state.grade()));
    run.add("refreshes");
    offerTasks(run);
    return true;
  }
  const Cell task = taskInRow(run, request.type);
  // Only an untouched row can be taken; one that is running, claimable or claimed is refused.
  if (!task || run.state.status(request.type) != ActUnmet) refuse(Code::ActivityLocked);
  // Must precede the two writes below, which overwrite the held row and its starting count and
  // would lose a finished task.
  finishHeldTask(run);
  run.set("held", request.type);
  run.set("doneBefore", doneOf(run, task));
  return true;
}

bool claim(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  if (request.index < 1 || request.index > boatLevelRow) return false;
  if (request.index == boatLevelRow) {
    const Goal goal{.key = boatLevelRow, .status = run.state.status(boatLevelRow)};
    // One request pays all levels due. Each `claimGoal` has to raise the taken count, which picks
    // the next reward and ends the loop: at level 3 with 1 claimed, it gives rewards 2 and 3. The
    // goal is built once, so its status stays the same for each pass.
    do {
      claimGoal(run, goal);
      run.give(run.state.table()[1].at("lzreward_", run.taken(boatLevelRow)).items());
    } while (levelsDue(run) > 0);
    return true;
  }
  finishTask(run, request.index);
  return true;
}

const RulesRow dragonBoat(GameDef::YYHD_DRAGON_BOAT, {.update = offerEachDay,
                                                      .detail = showBoat,
                                                      .claim = claim,
                                                      .draw = takeOrRefresh,
                                                      .playEnds = finishHeldTask});

}  // namespace
}  // namespace server
