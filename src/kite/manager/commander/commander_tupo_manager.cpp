/*
 * Follows the chains of breakthrough tasks for the current login. On entry it asks for the state
 * of the chains, then for the current task of those that are begun and not complete; a finished
 * task leads either to a request for the next one or to the end of its chain. The queries read
 * three records that the answers fill: the complete flags, the begun flags and the current task by
 * chain. The talent and technology queries keep nothing here and work from levels held elsewhere.
 */
#include "kite/manager/commander/commander_tupo_manager.h"

#include "kite/event/commander/commander.h"
#include "kite/event/main/guide.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/kit/things.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/role/role_manager.h"

namespace kite {

void CommanderTuPoManager::registerAll() {
  on<CommandTuPoTaskListRsp>([this](auto& all) {
    // The flags are written over one by one and not cleared first, so a chain that the answer
    // leaves out keeps its state.
    for (const auto& [chain, state] : all.taskList) _session->complete[chain] = state;
    for (const auto& [chain, begun] : all.activityList) _session->begun[chain] = begun;
    // This must follow the two loops above, as both conditions read the flags they have just
    // stored.
    for (std::int32_t chain = 1; chain <= chains; ++chain)
      if (getTaskIsActivityByType(Chain(chain)) && !getTaskStateByType(Chain(chain)))
        reqCommandTuPoTaskReq(Chain(chain));
  });
  on<CommandTuPoTaskRsp>([this](auto& task) {
    _session->tasks.merge({task});
    // This also covers a chain that was just started, so canBegin turns false without a new list.
    _session->begun[task.taskType] = 1;
  });
  on<CommandTuPoTaskCompletedRsp>(&CommanderTuPoManager::onCompleted);
  askAt(When::Entry, CommandTuPoTaskListReq{});
}

void CommanderTuPoManager::onCompleted(CommandTuPoTaskCompletedRsp& done) {
  // The finished task goes first, so getTaskProInfo returns null until the next task arrives.
  _session->tasks.erase(done.taskType);
  const auto* task = config<TupoTaskCfg>().find(done.keyId);
  if (!task) return;
  // nexttaskid only tells that the chain goes on; the request names the chain, not the task.
  if (task->nexttaskid != 0) return reqCommandTuPoTaskReq(Chain(done.taskType));
  _session->complete[done.taskType] = 1;
  closes<TuPoTaskMod>()(done);
  // The commander's own chain ends in a window that gets the guide's id; the other chains show a
  // tip and send the guide as an event.
  if (Chain(task->type) == Chain::Commander) return open(RoleTuPoSuccessMod{task->guideid});
  the<TipsWordManager>().showKeyWithBg("breakthrough_done");
  dispatchEvent(EventName::ADD_GUIDE{.id = task->guideid, .checkComplete = true});
}

bool CommanderTuPoManager::hasChain(Chain chain) {
  return chain != Chain::Talents || hasTalentTree(languageCode());
}

bool CommanderTuPoManager::isCanFinishByTaskType(Chain chain) const {
  const auto* task = hasChain(chain) ? getTaskProInfo(chain) : nullptr;
  const auto* deed = task ? deedOf(task->keyId) : nullptr;
  // Reaching the number is enough: with a canshu of 5, a curVal of 5 can finish and 4 can't. No
  // task or no deed counts as not finished.
  return deed && task->curVal >= deed->canshu;
}

bool CommanderTuPoManager::isCanFinish() const {
  for (std::int32_t chain = 1; chain <= chains; ++chain)
    if (isCanFinishByTaskType(Chain(chain))) return true;
  return false;
}

bool CommanderTuPoManager::getIsCommanderTuPo() { return role().SilingDengJi > 0; }

bool CommanderTuPoManager::canBegin(Chain chain) const {
  return hasChain(chain) && isChainOpen(chain, role()) && !getTaskIsActivityByType(chain) &&
         !getTaskStateByType(chain);
}

bool CommanderTuPoManager::canBeginAny() const {
  for (std::int32_t chain = 1; chain <= chains; ++chain)
    if (canBegin(Chain(chain))) return true;
  return false;
}

bool CommanderTuPoManager::isShowCommanderTuPoIcon() const {
  // Before the first breakthrough the chains don't matter. After it, a chain from Buildings on
  // shows the icon while it is open and incomplete, whether it has begun or not.
  if (!getIsCommanderTuPo()) return isAtTheTop(role());
  for (auto chain = std::int32_t(Chain::Buildings); chain <= chains; ++chain)
    if (hasChain(Chain(chain)) && isChainOpen(Chain(chain), role()) &&
        !getTaskStateByType(Chain(chain)))
      return true;
  return false;
}

bool CommanderTuPoManager::getIsActivityTianFu(std::int32_t talent, std::int32_t level) {
  return the<CommanderManager>().talents.getTalentInfo(talent) >= level;
}

bool CommanderTuPoManager::getIsActivityTianFuById(std::int32_t talent) {
  // The row is looked up first, so an unknown talent isn't taken for one whose conditions are all
  // met.
  return config<SilingTianfuCfg>().find(talent) &&
         unmetTalents(talent, the<CommanderManager>().talents.getTalentInfo()).empty();
}

static std::int64_t researched(std::int32_t tech) { return ownedAmount(NeedKind::Skill, tech); }

bool CommanderTuPoManager::getIsActivityKeJi(std::int32_t tech, std::int32_t level) {
  // At least one level is needed: asking for level 0 of a technology that is at 0 gives false,
  // since 0 >= 1 fails.
  return researched(tech) >= std::max(1, level);
}

bool CommanderTuPoManager::getIsActivityKeJiById(std::int32_t tech) {
  return isFutureTechOpen(tech, researched);
}

std::int64_t CommanderTuPoManager::getWeaponSpeedPercent(std::int32_t tech) {
  return techRate(tech, TechEffect::Speed, researched);
}

std::int64_t CommanderTuPoManager::getWeaponSpeedCostNum(std::int32_t tech) {
  return techRate(tech, TechEffect::Cost, researched);
}

double CommanderTuPoManager::getWeaponZaiZhongRate(std::int32_t weaponId) {
  // The conversion comes before the division to keep the fraction: 2500 gives 0.25, not 0.
  return double(loadRateOf(weaponId, researched)) / 10000;
}

// The new level is all the answer.
void CommanderTuPoManager::reqCommandTuPoUpgradeReq() {
  requestOnce<PlayerAttrNotify>(CommandTuPoUpgradeReq{});
}

void CommanderTuPoManager::reqCommandTuPoActiveTaskReq(Chain chain) {
  // A chain without a first task sends nothing.
  if (const auto* task = firstTask(chain))
    requestOnce<CommandTuPoTaskRsp>(CommandTuPoActiveTaskReq{task->type, task->id}, task->type);
}

void CommanderTuPoManager::reqCommandTuPoTaskCompletedReq(Chain chain) {
  if (const auto* task = getTaskProInfo(chain))
    requestOnce<CommandTuPoTaskCompletedRsp>(
        CommandTuPoTaskCompletedReq{task->taskType, task->keyId}, task->taskType);
}

const ManagerRow<CommanderTuPoManager> commanderTuPoManagerRow;

}  // namespace kite
