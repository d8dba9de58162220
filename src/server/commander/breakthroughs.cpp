/*
 * Leads the player through chains of tasks and raises SilingDengJi when the Commander chain is
 * done. beginTask stores a chain's task and the count from which it is measured; taskOf then
 * derives progress from the present count minus that one. tellTask remembers what was sent, and
 * after a change tellProgress sends a task again if its shown progress differs. Completing a task
 * begins the next, and a next id of 0 ends the chain.
 */
#include "server/commander/breakthroughs.h"

#include "kite/message/commander/breakthrough.h"
#include "kite/rule/armory/weapon_part.h"
#include "kite/rule/commander/breakthrough.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/build/research.h"
#include "server/commander/commander.h"
#include "server/deeds.h"
#include "server/pay.h"
#include "server/rows.h"

namespace server {

namespace {

// How far each chain's present task was when the client last heard of it.
struct ToldBreakthroughs {
  std::map<std::int32_t, std::int64_t> progress;
};

// A state, such as a level, counts as it is; deeds count from the moment that the task began.
std::int64_t progress(const Player& p, std::int32_t chain, const Act_RenWuCfg& goal) {
  const auto& before = p.read<Breakthroughs>().before;
  // With 40 stored and 47 counted now, progress is 7; a chain without a stored count is measured
  // from 0.
  const auto earlier = before.contains(chain) ? before.at(chain) : 0;
  return counted(p.state(), {goal.deed, goal.subject}) - earlier;
}

CommandTuPoTaskRsp taskOf(const Player& p, std::int32_t chain) {
  const auto task = required(p.read<Breakthroughs>().tasks, chain);
  const auto* goal = deedOf(task);
  if (!goal) refuse(Code::Impossible);
  return {chain, task, progress(p, chain, *goal)};
}

// Deeds read from state start at 0, so a level of 12 meets a goal of 10 at once. Others start at
// the present count: with 40 done, a goal of 10 is met at 50. A task without a goal stores 0.
void beginTask(Player& p, std::int32_t chain, std::int32_t task) {
  const auto* goal = deedOf(task);
  auto& own = p.get<Breakthroughs>();
  own.tasks[chain] = task;
  own.before[chain] =
      goal && !isReadFromState(goal->deed) ? counted(p.state(), {goal->deed, goal->subject}) : 0;
}

// The cap keeps progress beyond the goal from causing more messages: with a goal of 10, counts of
// 10 and 14 both show 10.
std::int64_t shownProgress(const Player& p, std::int32_t chain, const Act_RenWuCfg& goal) {
  return std::min<std::int64_t>(progress(p, chain, goal), goal.canshu);
}

// The chain's task, to be sent to the client. Notes the progress that the client then knows.
CommandTuPoTaskRsp tellTask(Player& p, std::int32_t chain) {
  const auto task = taskOf(p, chain);
  p.get<ToldBreakthroughs>().progress[chain] = shownProgress(p, chain, *deedOf(task.keyId));
  return task;
}

void tellProgress(Player& p) {
  if (!isOnline(p.world, p.id)) return;
  // A copy, since tellTask writes to the same map while this loop runs.
  const auto told = p.read<ToldBreakthroughs>().progress;
  for (const auto& [chain, progress] : told) {
    const auto* goal = deedOf(p.read<Breakthroughs>().tasks.at(chain));
    if (goal && shownProgress(p, chain, *goal) != progress) p.push(tellTask(p, chain));
  }
}

}  // namespace

const Feature breakthroughs([] {
  afterChange(tellProgress);
  measures(Deed::TalentPoints, [](const State& role, auto) {
    std::int64_t sum = 0;
    for (const auto& [talent, level] : role.get<Commander>().talents) sum += level;
    return sum;
  });
  measures(Deed::TechLevels, [](const State& role, auto) {
    std::int64_t sum = 0;
    for (const auto& [tech, level] : role.get<Research>().levels) sum += level;
    return sum;
  });
  measures(Deed::PartLevels, [](const State& role, auto) {
    std::int64_t sum = 0;
    for (const auto& [pos, part] : role.get<Bag>().equip) sum += isPartWorn(part) ? part.level : 0;
    return sum;
  });
  command("completeChain", [](Player& p, const Words& words) {
    const auto chain = words.number(0, 1);
    if (chain > chains) refuse(Code::Impossible);
    // Ends the chain without raising SilingDengJi, unlike the completion of the last task below.
    p.get<Breakthroughs>().tasks[chain] = 0;
    p.push(CommandTuPoTaskListRsp{.taskList = {{chain, 1}}, .activityList = {{chain, 1}}});
  });
  answer<CommandTuPoTaskListReq>([](Player& p, auto&) {
    CommandTuPoTaskListRsp all;
    for (const auto& [chain, task] : p.read<Breakthroughs>().tasks) {
      all.taskList.push_back({chain, task == 0});
      all.activityList.push_back({chain, 1});
    }
    return all;
  });
  answer<CommandTuPoTaskReq>([](Player& p, auto& m) { return tellTask(p, m.taskType); });
  answer<CommandTuPoActiveTaskReq>([](Player& p, auto& m) {
    const auto* first = firstTask(Chain(m.taskType));
    // A complete chain keeps its entry with 0, so it cannot be begun again.
    if (!first || p.read<Breakthroughs>().tasks.contains(m.taskType) ||
        !isChainOpen(Chain(m.taskType), p.role))
      refuse(Code::Impossible);
    beginTask(p, m.taskType, first->id);
    return tellTask(p, m.taskType);
  });
  answer<CommandTuPoTaskCompletedReq>([](Player& p, auto& m) {
    const auto task = taskOf(p, m.taskType);
    // keyId is compared with the present task, so a repeated request is refused once the chain has
    // moved on.
    if (task.keyId != m.keyId || task.curVal < deedOf(m.keyId)->canshu) refuse(Code::Impossible);
    beginTask(p, m.taskType, config<TupoTaskCfg>().find(m.keyId)->nexttaskid);
    // Must follow beginTask, which has just stored the 0 that isComplete looks for.
    if (Chain(m.taskType) == Chain::Commander &&
        p.get<Breakthroughs>().isComplete(Chain::Commander))
      ++p.role.SilingDengJi;  // the first level is the reward
    return CommandTuPoTaskCompletedRsp{m.taskType, m.keyId};
  });
  answer<CommandTuPoUpgradeReq>([](Player& p, auto&) {
    const auto* next = config<RenwuTupoCfg>().find(std::int32_t(p.role.SilingDengJi) + 1);
    if (!next || !p.get<Breakthroughs>().isComplete(Chain::Commander)) refuse(Code::Impossible);
    pay(p, needsOf(next->cost));
    ++p.role.SilingDengJi;
  });
});

}  // namespace server
