/*
 * Follows chains of tasks in which a chain has one current task at a time. The list asked for on
 * entry tells which chains are begun or complete, and the current task of each open chain is then
 * requested. A completed task leads to a request for its successor, or marks the chain complete if
 * it has none.
 */
#include "kite/manager/commander_tupo_manager.h"

#include "kite/event/commander.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/tips_word_manager.h"
#include "kite/manager/role_manager.h"

namespace kite {

void CommanderTuPoManager::registerAll() {
  on<CommandTuPoTaskListRsp>([this](auto& all) {
    for (const auto& [chain, state] : all.taskList) _session->complete[chain] = state;
    for (const auto& [chain, begun] : all.activityList) _session->begun[chain] = begun;
    for (std::int32_t chain = 1; chain <= chains; ++chain)
      if (getTaskIsActivityByType(Chain(chain)) && !getTaskStateByType(Chain(chain)))
        reqCommandTuPoTaskReq(Chain(chain));
  });
  // This also answers the request that activates a chain's first task, so its arrival marks the
  // chain as begun.
  on<CommandTuPoTaskRsp>([this](auto& task) {
    _session->tasks.merge({task});
    _session->begun[task.taskType] = 1;
  });
  on<CommandTuPoTaskCompletedRsp>(&CommanderTuPoManager::onCompleted);
  askAt(When::Entry, CommandTuPoTaskListReq{});
}

void CommanderTuPoManager::onCompleted(CommandTuPoTaskCompletedRsp& done) {
  // Dropped before the lookup, so the old task is gone even if its id has no row and the handler
  // stops there.
  _session->tasks.erase(done.taskType);
  const auto* task = config<TupoTaskCfg>().find(done.keyId);
  if (!task) return;
  if (task->nexttaskid != 0) return reqCommandTuPoTaskReq(Chain(done.taskType));
  _session->complete[done.taskType] = 1;
  the<TipsWordManager>().showKeyWithBg("breakthrough_done");
}

// Reaching the goal is enough: a curVal of 10 meets a canshu of 10. Without a current task or a
// deed for it the answer is false.
bool CommanderTuPoManager::isCanFinishByTaskType(Chain chain) const {
  const auto* task = getTaskProInfo(chain);
  const auto* deed = task ? deedOf(task->keyId) : nullptr;
  return deed && task->curVal >= deed->canshu;
}

bool CommanderTuPoManager::isCanFinish() const {
  for (std::int32_t chain = 1; chain <= chains; ++chain)
    if (isCanFinishByTaskType(Chain(chain))) return true;
  return false;
}

bool CommanderTuPoManager::getIsCommanderTuPo() { return role().SilingDengJi > 0; }

void CommanderTuPoManager::reqCommandTuPoActiveTaskReq(Chain chain) {
  if (const auto* task = firstTask(chain))
    requestOnce<CommandTuPoTaskRsp>(CommandTuPoActiveTaskReq{task->type, task->id}, task->type);
}

void CommanderTuPoManager::reqCommandTuPoTaskCompletedReq(Chain chain) {
  if (const auto* task = getTaskProInfo(chain))
    requestOnce<CommandTuPoTaskCompletedRsp>(
        CommandTuPoTaskCompletedReq{task->taskType, task->keyId}, task->taskType);
}

}  // namespace kite
