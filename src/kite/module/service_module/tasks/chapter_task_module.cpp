/*
 * Shows the present chapter with its tasks and, in the bar below, either a button that starts a
 * chapter or the claim for the chapter's own reward. Both parts find the chapter through the index
 * in the ChapterTasks state and send their requests through the same object. The messages listed
 * at the window then redraw it. Apart from this, a celebration is built for a chapter given by id.
 */
#include "kite/event/service/task.h"
#include "kite/manager/service/task_manager.h"
#include "kite/module/celebration.h"
#include "kite/module/data_window.h"
#include "kite/module/node_page.h"
#include "kite/module/service_module/tasks/task_row.h"

namespace kite {
namespace {

using namespace engine;
using Reward = ChapterTasks::Reward;

ChapterTasks& chapters() { return the<TaskManager>().chapters; }

const XinShouZhangjieCfg* presentChapter() {
  return config<XinShouZhangjieCfg>().find(chapters().getChapterTaskStateInfo().index);
}

// A record without a configured row gives no node. The row is drawn under row->renwu, while the
// claim is sent with the record's own id, so the two must not be swapped.
NodeRef chapterTaskRow(const TaskRecord& task) {
  const auto* row = config<XinShouZhangjieRenwuCfg>().find(task.id);
  if (!row) return nullptr;
  // Until the chapter has begun, a padlock stands in the button's place on each of its tasks.
  const bool hasBegun = chapters().getChapterTaskStateInfo().state != 0;
  return taskRow(
      {.id = row->renwu,
       .progress = task.curVal,
       .status = task.state == TaskRecord::claimed     ? Claim::Done
                 : task.state == TaskRecord::claimable ? Claim::Ready
                                                       : Claim::Unmet,
       .claim = [id = task.id] { chapters().reqChapterTaskCollectReq(Reward::OfTask, id); },
       .award = row->award,
       .button = hasBegun ? nullptr : stack({.width = 116}, {brassIcon("padlock", 36)})});
}

NodeRef content() {
  const auto* chapter = presentChapter();
  // The state's index may match no chapter; the page then shows a note, and bar() gives no bar.
  if (!chapter) return section({note(getLang("task_none"))});
  auto words =
      column({.gap = 6, .across = Align::Fill},
             {make<Label>(getLang("task_chapter", chapter->id), look::bodyText(17, COLOR_7)),
              make<Label>(getLang(chapter->name), look::titleText(26)),
              make<Label>(getLang(chapter->text), look::quietText())});
  Nodes rows;
  for (const auto& task : chapters().getChapterTasks()) rows.push_back(chapterTaskRow(task));
  return column(
      {.along = Align::Start, .across = Align::Fill},
      {headPanel({row({.gap = 16}, {look::item(5, chapter->icon, "", 120), grow(words)})}),
       section(std::move(rows))});
}

// Starting a chapter goes before claiming: as long as there is one to activate, the reward bar is
// not shown. With chapter 3 present, a next of 3 reads "task_beginChapter" and a next of 4 reads
// "task_nextChapter".
NodeRef bar() {
  const auto* chapter = presentChapter();
  if (!chapter) return nullptr;
  if (const auto next = chapters().getChapterToActivate()) {
    return look::bottomBar(
        {wideButton(next == chapter->id ? "task_beginChapter" : "task_nextChapter",
                    [next] { chapters().reqChapterTaskActiveReq(next); })});
  }
  // Chapters and tasks are claimed by the same request, and the Reward kind tells which of the two
  // the id belongs to.
  const auto claim = [id = chapter->id] {
    chapters().reqChapterTaskCollectReq(Reward::OfChapter, id);
  };
  return rewardBar(getLang("task_chapterReward"), chapter->award,
                   claimButton(chapters().getChapterClaim(), claim));
}

const auto window = dataWindow<ChapterTaskMod>(
    {.title = "task_chapterTitle",
     .tabs = {{"task_chapterTitle", scrollPage(content, bar)}},
     .refreshOn = messages<ChapterTaskInfoRsp, ChapterTaskInfoNotify, ChapterTaskActiveRsp,
                           ChapterTaskCollectRsp>()});

// Uses the id that came with the module's data, not the present index. An id without a row gives
// no celebration.
const auto notice = celebration<ChapterTaskOpenMod>([](auto& mod) -> std::optional<Celebration> {
  const auto* chapter = config<XinShouZhangjieCfg>().find(mod.id);
  if (!chapter) return {};
  return Celebration{.quality = 5,
                     .picture = brassIcon(chapter->icon, 220),
                     .title = getLang("task_chapter", chapter->id),
                     .name = getLang(chapter->name),
                     .text = getLang(chapter->text)};
});

}  // namespace
}  // namespace kite
