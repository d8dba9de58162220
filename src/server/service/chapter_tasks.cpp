/*
 * Leads a player through chapters of tasks, one at a time. TaskChapters keeps the current chapter
 * and what was claimed in it, while the progress of its tasks is worked out anew at each look. A
 * chapter is activated, its tasks are claimed one by one, then its own reward, and only after that
 * can the next one be activated.
 */
#include "kite/rule/service/task.h"
#include "server/answer.h"
#include "server/claims.h"
#include "server/service/task_progress.h"

// The chapters of tasks for new players.
namespace server {
namespace {

struct TaskChapters {
  std::int32_t index = 1;
  bool isActive = false, isRewarded = false;
  std::vector<std::int32_t> claimed = {};  // tasks of this chapter
};

TaskRecords chapterTasks(Player& p) {
  const auto& chapter = p.read<TaskChapters>();
  TaskRecords tasks;
  for (const auto& row : config<XinShouZhangjieRenwuCfg>()) {
    if (row.chapter != chapter.index) continue;
    TaskRecord task = progressOf(p, taskConfig(row.renwu));
    // From here on the record goes by the id of the chapter's row, not of the task behind it;
    // claims use the same id.
    task.id = row.id;
    // Nothing can be collected before the chapter is activated, even if the task is already done.
    // The claimed state is set last, so it overrides the others.
    if (!chapter.isActive) task.state = TaskRecord::open;
    if (contains(chapter.claimed, row.id)) task.state = TaskRecord::claimed;
    tasks.push_back(task);
  }
  return tasks;
}

// `open` becomes false once the reward is taken and no chapter follows.
ChapterTaskInfoRsp chapterInfo(Player& p) {
  const TaskChapters chapter = p.read<TaskChapters>();
  return {.list = tellWhole(p, TaskList::Chapter, chapterTasks(p)),
          .index = chapter.index,
          .state = chapter.isActive,
          .rewardState = chapter.isRewarded ? TaskRecord::claimed : TaskRecord::open,
          .open = !chapter.isRewarded || nextTier<XinShouZhangjieCfg>(chapter.index)};
}

ChapterTaskActiveRsp activate(Player& p, const ChapterTaskActiveReq& request) {
  auto& chapter = p.get<TaskChapters>();
  const auto* next = nextTier<XinShouZhangjieCfg>(chapter.index);
  // A new player has index 1 and is not active, so only a request for 1 passes. Later only the
  // successor of a rewarded chapter does.
  const bool isFirst = !chapter.isActive && request.index == chapter.index;
  if (!isFirst && !(chapter.isRewarded && next && next->id == request.index))
    refuse(Code::TaskNotDone);
  // Replacing the whole record also clears the claimed tasks and the reward flag of the chapter
  // before.
  chapter = {.index = request.index, .isActive = true};
  p.push(chapterInfo(p));
  return {request.index, 1};
}

void collectTask(Player& p, std::int32_t id) {
  const auto tasks = chapterTasks(p);
  const auto task = std::ranges::find(tasks, id, &TaskRecord::id);
  if (task == tasks.end() || task->state == TaskRecord::open) refuse(Code::TaskNotDone);
  // A task that was claimed before passes the test above, so a repeated claim is left to
  // claimOnce.
  claimOnce(p.get<TaskChapters>().claimed, id);
  giveAll(p, config<XinShouZhangjieRenwuCfg>().find(id)->award);
}

void collectChapter(Player& p, std::int32_t id) {
  const auto* row = config<XinShouZhangjieCfg>().find(id);
  const auto isClaimed = [](const TaskRecord& task) { return task.state == TaskRecord::claimed; };
  if (!row || id != p.read<TaskChapters>().index ||
      !std::ranges::all_of(chapterTasks(p), isClaimed))
    refuse(Code::RewardNotReached);
  // The flag is set before its old value is tested; a refusal makes the server undo the attempt.
  if (std::exchange(p.get<TaskChapters>().isRewarded, true)) refuse(Code::RewardTaken);
  giveAll(p, row->award);
  p.push(chapterInfo(p));
}

const Feature chapters([] {
  answer<ChapterTaskInfoReq>([](Player& p, auto&) { return chapterInfo(p); });
  keepsTold(TaskList::Chapter, chapterTasks,
            [](Player& p, auto changes) { p.push(ChapterTaskInfoNotify{changes}); });
  answer<ChapterTaskActiveReq>(activate);
  answer<ChapterTaskCollectReq>([](Player& p, auto& m) {
    m.type == 0 ? collectTask(p, m.id) : collectChapter(p, m.id);
    return ChapterTaskCollectRsp{m.type, m.id};
  });
});

}  // namespace
}  // namespace server
