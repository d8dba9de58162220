/*
 * Follows the player along a chain of tasks and a chain of reward boxes, and derives from both
 * positions the type that is current. An info reply replaces the states, then sets the two
 * positions, then the type, each step reading what the one before has stored. A claim marks one
 * entry as taken and moves that position on, but the type changes only once its last task and last
 * box are taken.
 */
#include "kite/manager/campaign/fight_office_manager.h"

#include "kite/config/table.h"
#include "kite/kit/screen/gain.h"

namespace kite {

static const ManagerRow<FightOfficeManager> fightOfficeManagerRow;

void FightOfficeManager::registerAll() {
  askAt(When::Entry, OfficeIconReq{});
  on<OfficeIconRsp>(set(_session->waiting, &OfficeIconRsp::num));
  on<OfficeInfoRsp>(&FightOfficeManager::onInfo);
  on<OfficeTakeTaskRewardRsp>(patch(_session->tasks, &OfficeTakeTaskRewardRsp::id,
                                    [this](auto& task, auto&) {
                                      // The state must be set before standOnTask, which moves on
                                      // only from a task that is already taken. Boxes follow the
                                      // same order.
                                      task.value = OfficeTaskTaken;
                                      standOnTask(task.key);
                                      afterClaim();
                                    }),
                              received());
  on<OfficeTakeBoxRewardRsp>(patch(_session->boxes, &OfficeTakeBoxRewardRsp::boxId,
                                   [this](auto& box, auto&) {
                                     box.value = OfficeBoxTaken;
                                     standOnBox(box.key);
                                     afterClaim();
                                   }),
                             received());
}

void FightOfficeManager::onInfo(OfficeInfoRsp& info) {
  // Tasks are ranked by paixu rather than by id; one without a row ranks as 0.
  const auto order = [](const KeyInt32& task) {
    const auto* row = config<FightOfficeCfg>().find(task.key);
    return row ? row->paixu : 0;
  };
  const auto firstOf = [](const auto& rows) { return rows.empty() ? 0 : rows.front().id; };
  _session->tasks.replace(info.taskList);
  _session->boxes.replace(info.boxList);
  // The furthest task in the reply is the starting point: with paixu 3 and 5, the one with 5. An
  // empty reply starts at the first task of type 1, or at 0 if the table has none.
  standOnTask(info.taskList.empty() ? firstOf(getFightOfficeCfgByType(1))
                                    : std::ranges::max(info.taskList, {}, order).key);
  standOnBox(info.boxList.empty() ? firstOf(getFigtOfficeBoxCfgByType(1))
                                  : std::ranges::max(info.boxList, {}, &KeyInt32::key).key);
  deriveType();
}

void FightOfficeManager::standOnTask(std::int32_t id) {
  const auto* row = config<FightOfficeCfg>().find(id);
  // If task 7 has successor 8, the position is 8 once 7 is taken, and 7 before that. A taken task
  // without a successor keeps the position.
  _session->taskId =
      row && row->houzhi_id != 0 && getTaskState(id) == OfficeTaskTaken ? row->houzhi_id : id;
}

void FightOfficeManager::standOnBox(std::int32_t id) {
  const auto* row = config<FOBaoXiangCfg>().find(id);
  _session->boxId =
      row && row->next_id != 0 && getBoxState(id) == OfficeBoxTaken ? row->next_id : id;
}

void FightOfficeManager::deriveType() {
  const auto* task = config<FightOfficeCfg>().find(_session->taskId);
  const auto* box = config<FOBaoXiangCfg>().find(_session->boxId);
  // The chain that lags behind decides: a task of type 3 with a box of type 2 gives 2, so the
  // boxes left there stay within reach. Without a task row the former type is kept.
  if (task) _session->type = box ? std::min(task->zhangjie_id, box->leixing) : task->zhangjie_id;
}

void FightOfficeManager::afterClaim() {
  showTip("common_10009");
  // Claiming the last task of a type may already move taskId into the next one. The type waits
  // until the last box is claimed as well.
  if (isFinishAll(_session->type)) deriveType();
}

std::int32_t FightOfficeManager::getTaskState(std::int32_t id) const {
  const auto* task = _session->tasks.find(id);
  // Id without an entry and entry with value 0 look the same to callers, and both count as not yet
  // active.
  return task ? task->value : 0;
}

std::int32_t FightOfficeManager::getBoxState(std::int32_t id) const {
  const auto* box = _session->boxes.find(id);
  return box ? box->value : 0;
}

std::vector<FightOfficeCfg> FightOfficeManager::getFightOfficeCfgByType(std::int32_t type) {
  std::vector<FightOfficeCfg> tasks;
  for (const auto& row : config<FightOfficeCfg>())
    if (row.zhangjie_id == type) tasks.push_back(row);
  // isFinishAll relies on this order, since it takes the last element for the final task. Rows
  // with equal paixu keep their table order.
  std::ranges::stable_sort(tasks, {}, &FightOfficeCfg::paixu);
  return tasks;
}

std::vector<FOBaoXiangCfg> FightOfficeManager::getFigtOfficeBoxCfgByType(std::int32_t type) {
  std::vector<FOBaoXiangCfg> boxes;
  for (const auto& row : config<FOBaoXiangCfg>())
    if (row.leixing == type) boxes.push_back(row);
  return boxes;
}

bool FightOfficeManager::isFinishAll(std::int32_t type) const {
  const auto tasks = getFightOfficeCfgByType(type);
  const auto boxes = getFigtOfficeBoxCfgByType(type);
  // Only the last task and the last box are looked at, which presumes that they are claimed in
  // order. A type without tasks or without boxes is never finished, and the empty checks must come
  // before back().
  return !tasks.empty() && getTaskState(tasks.back().id) == OfficeTaskTaken && !boxes.empty() &&
         getBoxState(boxes.back().id) == OfficeBoxTaken;
}

bool FightOfficeManager::isActivityByFightOfficeId(std::int32_t id) {
  const auto* task = config<FightOfficeCfg>().find(id);
  // A task becomes active only after its predecessor is taken; qianzhi_id 0 means there is none.
  if (!task || (task->qianzhi_id != 0 && getTaskState(task->qianzhi_id) != OfficeTaskTaken))
    return false;
  // Each condition has to be met in full: 9 owned of 10 needed is not enough.
  for (const auto& [unit, count] : task->condition)
    if (itemThing(unit).owned < count) return false;
  // The new state is set here without a message from the server, and the next OfficeInfoRsp
  // replaces it.
  if (getTaskState(id) == 0)
    _session->tasks.merge({{id, OfficeTaskActive}});  // never undoes a later state
  return true;
}

bool FightOfficeManager::isFightOfficeTime(std::int32_t type, std::int32_t level) {
  const auto* task = config<FightOfficeCfg>().find(_session->taskId);
  if (!task) return false;
  // Called for its side effect: it may turn state 0 into active, which the next line then reads.
  isActivityByFightOfficeId(task->id);
  return getTaskState(task->id) == OfficeTaskActive && type == _session->type &&
         type == task->zhangjie_id && level == task->dengji;
}

}  // namespace kite
