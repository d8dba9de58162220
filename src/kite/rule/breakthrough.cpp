/*
 * Finds the task that starts a chain, and the deed behind a task.
 */
#include "kite/rule/breakthrough.h"

#include "kite/config/table_index.h"

namespace kite {

const TupoTaskCfg* firstTask(Chain chain) {
  // Static, so the grouping is kept between calls; a chain without tasks gives null.
  static TableIndex<TupoTaskCfg> tasks{{.group = &TupoTaskCfg::type, .order = &TupoTaskCfg::num}};
  const auto& rows = tasks[std::int32_t(chain)];
  return rows.empty() ? nullptr : rows.front();
}

const Act_RenWuCfg* deedOf(std::int32_t taskId) {
  const auto* task = config<TupoTaskCfg>().find(taskId);
  return task ? config<Act_RenWuCfg>().find(task->taskid) : nullptr;
}

}  // namespace kite
