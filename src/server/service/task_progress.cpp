/*
 * Turns the counts of a player's deeds into task records and sends the client just the records
 * that differ from what it last heard. tellWhole stores the copy of a list that goes out in an
 * answer, and keepsTold compares the present list with that copy after a change. Until a list has
 * been told whole once, nothing is pushed for it.
 */
#include "server/service/task_progress.h"

#include "kite/rule/officer/officer.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/build/base.h"
#include "server/officer/officers.h"
#include "server/rows.h"

namespace server {
namespace {

// The lists as the client last heard of them.
struct ToldTasks {
  using Quiet = void;  // to have told something changes no other progress
  std::map<std::int32_t, TaskRecords> lists;
};

}  // namespace

const RenWuCfg& taskConfig(std::int32_t id) { return requiredRow<RenWuCfg>(id); }

TaskRecord progressOf(const Player& p, const RenWuCfg& task, Days days) {
  const auto done = counted(p.state(), {task.deed, task.subject}, days);
  // With a target of 10, a count of 12 gives claimable with 10, and a count of 7 gives open with
  // 7.
  return {task.id, done >= task.target_value ? TaskRecord::claimable : TaskRecord::open,
          std::min(done, task.target_value)};
}

bool hasWorkLeft(Player& p, const RenWuCfg& task) {
  if (task.deed == Deed::BuildingUpgraded) return canUpgradeAny(p);
  if (task.deed != Deed::OfficerUpgraded) return true;
  const auto& officers = p.read<Officers>().serving;
  // A player without officers still has work left; otherwise one officer below the cap of its
  // tuPoNum is enough.
  return officers.empty() || std::ranges::any_of(officers, [](auto& officer) {
           return officer.second.lv < levelCap(officer.second.tuPoNum);
         });
}

TaskRecords tellWhole(Player& p, TaskList list, TaskRecords tasks) {
  return p.get<ToldTasks>().lists[std::int32_t(list)] = std::move(tasks);
}

void keepsTold(TaskList list, std::function<TaskRecords(Player&)> tasksNow,
               std::function<void(Player&, TaskRecords)> send) {
  afterChange([=](Player& p) {
    if (!isOnline(p.world, p.id) || !p.read<ToldTasks>().lists.contains(std::int32_t(list))) return;
    TaskRecords tasks = tasksNow(p), changes;
    const auto& told = p.read<ToldTasks>().lists.at(std::int32_t(list));
    for (const auto& task : tasks) {
      // A task that has left the list is not reported, since the loop goes over the present tasks
      // alone.
      const auto was = std::ranges::find(told, task.id, &TaskRecord::id);
      if (was == told.end() || !sameFields(*was, task)) changes.push_back(task);
    }
    if (changes.empty()) return;
    tellWhole(p, list, std::move(tasks));
    send(p, std::move(changes));
  });
}

}  // namespace server
