#pragma once
#include "kite/manager/service/active_tasks.h"
#include "kite/manager/service/chapter_tasks.h"
#include "kite/manager/service/military_tasks.h"

namespace kite {

// "Upgrade the Warehouse to level 3"
std::string taskText(const RenWuCfg& task);

// The main and branch tasks, of which the first stands on the main screen. The other kinds of tasks
// have a class each.
class TaskManager final : public BaseManager {
 public:
  ActiveTasks active;
  MilitaryTasks military;
  ChapterTasks chapters;

  static const RenWuCfg* getTaskCfg(std::int32_t id) { return config<RenWuCfg>().find(id); }
  const TaskRecord* getTaskInfo(std::int32_t id) const { return _session->tasks.find(id); }
  // Each list has its claimable tasks first.
  std::vector<TaskRecord> getTaskInfoArr() const;
  std::vector<TaskRecord> getBranchTaskList() const;
  std::vector<TaskRecord> getTaskViewInfo(
      int index) const;  // 1 build, 2 role, 3 resource, 4 search
  int getRewardsNum() const;

  bool getIsCompleteWorldTask() const { return _session->worldTask; }
  bool getIsCompleteBrachTask() const { return _session->branchTask; }
  static bool getQuickTaskOpen();

  void reqTaskComplete(std::int32_t id);

 private:
  struct Session {
    KeyedList<TaskRecord> tasks{{.key = &TaskRecord::id}};
    bool worldTask = false, branchTask = false;
  };
  void registerAll() override;
  void store(const std::vector<TaskRecord>& records);
  void recount();
  void showOnMainScreen();
  std::vector<TaskRecord> tasksWhere(const std::function<bool(const RenWuCfg&)>& fits) const;

  PerLogin<Session> _session{this};
};

}  // namespace kite
