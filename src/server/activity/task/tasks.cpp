#include "kite/rule/activity/task/goals.h"
#include "server/activity/claims.h"
#include "server/activity/task/spans.h"
#include "server/activity/task/steps.h"
#include "server/answer.h"

namespace server {
namespace {

using namespace GameDef;
using Counted = std::optional<std::int64_t>;

// The arms race keeps a record of its claims.

void recordClaim(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  auto& records = run.changeProgress().draws;
  for (const auto& [itemId, count] : run.state.row().at("reward_", request.index).items())
    records.push_back({std::int64_t(run.p.world.now), itemId, count});
}

const RulesRow armsRace(YYHD_ARMS_RACE, {.claimed = recordClaim});

// Every answer of the chip tasks tells how often the offer can still be bought.

std::int64_t chipOffersLeft(const Run& run) {
  return run.state.cell("number").number() - run.taken(1);
}

const RulesRow chipTasks(YYHD_CHIP_TASKS,
                         {.prepare = [](Run& run) { run.state.setParam(2, chipOffersLeft(run)); },
                          .claimed =
                              [](Run& run, auto&, auto& answer) {
                                answer.subIndex = std::int32_t(chipOffersLeft(run));
                              }});

// A line of the task board counts its tasks that are done, claimed or not.

Counted tasksDoneInLine(Run& run, const std::string& line) {
  return std::ranges::count_if(tasksOfLine(std::stoi(line)),
                               [&](auto key) { return run.state.status(key) != ActUnmet; });
}

const RulesRow taskBoard(YYHD_TASK_BOARD, {.count = tasksDoneInLine});

// The Snow Wolves are the pirates on the map. The stronger they are, the more points they give.

Counted countWolves(Run& run, const std::string& name) {
  constexpr std::int32_t highestLevel = 100;
  const auto beaten = run.count(during(Deed::MonsterBeaten));
  if (name == "leaders") return beaten / std::max<std::int64_t>(run.state.cell("pack").number(), 1);
  auto points = beaten * run.state.cell("points").number();
  for (std::int32_t level = 1; beaten > 0 && level <= highestLevel; ++level)
    points += level * run.count(during(Deed::MonsterBeaten, level));
  return points;
}

constexpr const char* wolfColumns[] = {"ptrequire", "xyrequire", "jfrequire"};

void showWolfSteps(Run& run) {
  for (int key = 1; key <= std::ssize(wolfColumns); ++key) showSteps(run, key);
}

void nextWolfStep(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  if (request.index >= 1 && request.index <= std::ssize(wolfColumns))
    nextStep(run, request.index, wolfColumns[request.index - 1]);
}

const RulesRow snowWolf(YYHD_SNOW_WOLF,
                        {.count = countWolves, .prepare = showWolfSteps, .claimed = nextWolfStep});

// Only the number of claimed boxes is told, so a claim also pays the boxes before the one it names.

void showTracks(Run& run) {
  const Cell rate = run.state.cell("ldjf");
  const auto plunder = run.count(during(Deed::Looted)) /
                       std::max<std::int64_t>(rate[1].number(), 1) * rate[2].number();
  for (std::int32_t track : {1, 2}) {
    run.state.put(track) = {.index = track,
                            .value = track == 1 ? plunder : run.count(during(Deed::DestroyedOnMap)),
                            .value1 = std::to_string(run.taken(track))};
    for (const Goal& box : trackBoxes(run.state, track))
      run.state.icon.num += box.status == ActClaimable;
  }
}

void claimUpTo(Run& run, const std::vector<Goal>& boxes, std::int32_t number) {
  if (number < 1 || number > std::ssize(boxes)) refuse(Code::Impossible);
  claimGoal(run, boxes[std::size_t(number) - 1]);
  for (const Goal& box : boxes)
    if (box.number < number && box.status == ActClaimable) claimGoal(run, box);
}

bool claimBox(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  if (request.index != 1 && request.index != 2) refuse(Code::Impossible);
  auto boxes = trackBoxes(run.state, request.index);
  for (Goal& box : boxes) box.key = request.index;
  claimUpTo(run, boxes, request.subIndex);
  return true;
}

void claimAllBoxes(Run& run) {
  for (std::int32_t track : {1, 2})
    for (const Goal& box : trackBoxes(run.state, track)) byClaims({{track, box.number}})(run);
}

const RulesRow pointTracks(YYHD_POINT_TRACKS,
                           {.detail = showTracks, .claim = claimBox, .ends = claimAllBoxes});

// The activeness of a returning player is the sum of the points of the tasks that are done.

std::vector<Goal> activenessChests(const Run& run) {
  return goalsOf(run.state, *run.activity.parts.front().goals);
}

Counted countActiveness(Run& run, const std::string& name) {
  if (name == "claimed") return std::ssize(run.progress().taken);
  std::int64_t points = 0;
  for (const Goal& task : activenessTasks(run.state))
    if (run.count(task.counts) >= task.need) points += task.tagValue;
  return points;
}

void showActiveness(Run& run) {
  for (const Goal& task : activenessTasks(run.state))
    run.state.put(task.key).value = run.count(task.counts);
}

bool claimChest(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  claimUpTo(run, activenessChests(run), request.index);
  return true;
}

const RulesRow activeness(YYHD_BACK_ACTIVENESS, forReturners({.count = countActiveness,
                                                              .detail = showActiveness,
                                                              .claim = claimChest}));

// Level gifts and recommendations leave the player's screen when nothing is left to claim.

ActivityRules untilAllClaimed(std::int32_t actId) {
  return {.isOpenTo = [actId](const Player& p) {
    const auto claimed = readRun<ActivityProgress>(p.world, p.id, actId).taken.size();
    const ActivityState state = stateOf(p.world, actId);
    return claimed < goalsOf(state, *state.activity().parts.front().goals).size();
  }};
}

const RulesRow levelGifts(YYHD_ROLE_LEVEL_ID, untilAllClaimed(YYHD_ROLE_LEVEL_ID));
const RulesRow recommendations(YYHD_RECOMMEND_PLAY, untilAllClaimed(YYHD_RECOMMEND_PLAY));

}  // namespace
}  // namespace server
