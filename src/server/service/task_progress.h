#pragma once
#include "kite/config/service/task.h"
#include "kite/message/service/task.h"
#include "server/bag/bag.h"
#include "server/deeds.h"

// What all kinds of tasks have in common.
namespace server {

const kite::RenWuCfg& taskConfig(std::int32_t id);  // refuses an unknown task
// Open or claimable, by what the player has done on these days.
kite::TaskRecord progressOf(const Player& p, const kite::RenWuCfg& task, Days days = ever);

// False while nothing is left that the task would count, as all buildings have their last level.
bool hasWorkLeft(Player& p, const kite::RenWuCfg& task);

enum class TaskList : std::int32_t { Chain, Daily, Military, Chapter, Opening };
using TaskRecords = std::vector<kite::TaskRecord>;
// For the answer that carries a whole list: notes that the client knows it.
TaskRecords tellWhole(Player& p, TaskList list, TaskRecords tasks);
// From then on `send` is called with whatever changes in it, while the player is online.
void keepsTold(TaskList list, std::function<TaskRecords(Player&)> tasksNow,
               std::function<void(Player&, TaskRecords changes)> send);

}  // namespace server
