/*
 * Follows the player's current chapter: its tasks, its own reward and the step to the next one. A
 * full ChapterTaskInfoRsp sets the session and the icon, and later messages change single parts of
 * it. The claim, the chapter to activate and the icon's badge are worked out from the session
 * whenever asked, so no copy of them has to be kept up to date.
 */
#include "kite/manager/service/chapter_tasks.h"

#include "kite/event/service/task.h"
#include "kite/kit/screen/gain.h"
#include "kite/manager/main/main_icons_manager.h"
#include "kite/rule/service/task.h"

namespace kite {

void ChapterTasks::registerAll() {
  // The whole list is replaced here, so that tasks of an earlier chapter vanish; the notify below
  // merges, as it may bring only some tasks.
  on<ChapterTaskInfoRsp>(replace(_session->tasks, &ChapterTaskInfoRsp::list), [this](auto& info) {
    _session->chapter = {info.index, info.state, info.rewardState, info.open};
    showIcon();
  });
  on<ChapterTaskInfoNotify>(merge(_session->tasks, &ChapterTaskInfoNotify::list));
  on<ChapterTaskActiveRsp>([this](auto& begun) {
    _session->chapter.index = begun.index;
    _session->chapter.state = begun.state;
    open(ChapterTaskOpenMod{begun.index});
  });
  on<ChapterTaskCollectRsp>(received(), [this](auto& claim) {
    // The type is the number of Reward that was sent: 0 is a task, otherwise the chapter. The id
    // is compared so that an answer for an earlier chapter doesn't mark the current one.
    if (claim.type != 0) {
      if (claim.id == _session->chapter.index) _session->chapter.rewardState = TaskRecord::claimed;
    } else if (auto* task = _session->tasks.find(claim.id)) {
      task->state = TaskRecord::claimed;
    }
  });
}

void ChapterTasks::showIcon() {
  auto& icons = the<MainIconsManager>();
  if (_session->chapter.open == 0) return icons.cleanIcon(typeName<ChapterTaskMod>());
  // Counts anew at each call. At most one of the last two terms is 1, since a reward that is ready
  // still keeps the next chapter back: two claimable tasks give 2, a chapter with only its own
  // reward left gives 1.
  const auto waiting = [this] {
    return int(std::ranges::count(_session->tasks.rows(), TaskRecord::claimable,
                                  &TaskRecord::state)) +
           (getChapterClaim() == Claim::Ready) + (getChapterToActivate() != 0);
  };
  icons.addIcon({.name = "task_chapterIcon",
                 .icon = "open-book",
                 .place = MainPlace::Side,
                 .order = 33,
                 .badge = waiting,
                 .moduleName = std::string(typeName<ChapterTaskMod>())});
}

std::vector<TaskRecord> ChapterTasks::getChapterTasks() const {
  return _session->tasks.view([](auto&) { return true; },
                              [](const TaskRecord& task) {
                                // False sorts before true: claimable is (false, false), in
                                // progress (true, false), claimed (true, true). The id settles
                                // ties.
                                return std::tuple(task.state != TaskRecord::claimable,
                                                  task.state == TaskRecord::claimed, task.id);
                              });
}

Claim ChapterTasks::getChapterClaim() const {
  if (_session->chapter.rewardState == TaskRecord::claimed) return Claim::Done;
  // True for an empty list too, which is why the state is also asked: a chapter not yet begun is
  // never ready.
  const bool allClaimed = std::ranges::all_of(
      _session->tasks.rows(), [](auto& task) { return task.state == TaskRecord::claimed; });
  return _session->chapter.state != 0 && allClaimed ? Claim::Ready : Claim::Unmet;
}

std::int32_t ChapterTasks::getChapterToActivate() const {
  const auto& chapter = _session->chapter;
  // A chapter not yet begun waits itself. Otherwise the next one waits only once this one's reward
  // is claimed, and after the last there is none.
  if (chapter.state == 0) return chapter.index;
  if (getChapterClaim() != Claim::Done) return 0;
  const auto* next = nextTier<XinShouZhangjieCfg>(chapter.index);
  return next ? next->id : 0;
}

}  // namespace kite
