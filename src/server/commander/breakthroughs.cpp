#include "server/commander/breakthroughs.h"

#include "kite/message/commander/breakthrough.h"
#include "kite/rule/commander/breakthrough.h"
#include "kite/rule/commander/commander.h"
#include "kite/rule/role/role.h"
#include "server/answer.h"
#include "server/build/base.h"
#include "server/commander/commander.h"
#include "server/pay.h"

namespace server {

namespace {

std::int64_t progress(Player& p, ChainGoal deed) {
  std::int64_t sum = 0;
  const auto& own = p.get<Commander>();
  switch (deed) {
    case ChainGoal::BuildingLevels:
      for (const auto& [id, building] : p.get<Base>().buildings) sum += building.lv;
      break;
    case ChainGoal::SkillLevels:
      for (const auto& [id, skill] : own.skills) sum += kite::levelOf(skill);
      break;
    case ChainGoal::TalentPoints:
      for (const auto& [talent, level] : own.talents) sum += level;
      break;
  }
  return sum;
}

CommandTuPoTaskRsp taskOf(Player& p, std::int32_t chain) {
  const auto task = p.get<Breakthroughs>().tasks.at(chain);
  const auto* deed = deedOf(task);
  if (!deed) refuse(Code::Impossible);
  return {chain, task, progress(p, ChainGoal(deed->type))};
}

}  // namespace

const Feature breakthroughs([] {
  command("completeChain", [](Player& p, const Words& words) {
    const auto chain = words.number(0, 1);
    if (chain > chains) refuse(Code::Impossible);
    p.get<Breakthroughs>().tasks[chain] = 0;
    p.push(CommandTuPoTaskListRsp{.taskList = {{chain, 1}}, .activityList = {{chain, 1}}});
  });
  answer<CommandTuPoTaskListReq>([](Player& p, auto&) {
    CommandTuPoTaskListRsp all;
    for (const auto& [chain, task] : p.get<Breakthroughs>().tasks) {
      all.taskList.push_back({chain, task == 0});
      all.activityList.push_back({chain, 1});
    }
    return all;
  });
  answer<CommandTuPoTaskReq>([](Player& p, auto& m) { return taskOf(p, m.taskType); });
  answer<CommandTuPoActiveTaskReq>([](Player& p, auto& m) {
    const auto* first = firstTask(Chain(m.taskType));
    auto& tasks = p.get<Breakthroughs>().tasks;
    if (!first || tasks.contains(m.taskType) || !isChainOpen(Chain(m.taskType), p.role))
      refuse(Code::Impossible);
    tasks[m.taskType] = first->id;
    return taskOf(p, m.taskType);
  });
  answer<CommandTuPoTaskCompletedReq>([](Player& p, auto& m) {
    const auto task = taskOf(p, m.taskType);
    if (task.keyId != m.keyId || task.curVal < deedOf(m.keyId)->canshu) refuse(Code::Impossible);
    p.get<Breakthroughs>().tasks[m.taskType] = config<TupoTaskCfg>().find(m.keyId)->nexttaskid;
    if (Chain(m.taskType) == Chain::Commander &&
        p.get<Breakthroughs>().isComplete(Chain::Commander))
      ++p.role.SilingDengJi;  // the first one is his reward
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
