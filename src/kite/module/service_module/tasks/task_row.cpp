/*
 * Builds the row that shows one task, and two framed blocks for pages that list tasks. The row
 * looks up its task by id, then stacks the title, a progress bar and the rewards between an icon
 * and a button. What the caller leaves empty in TaskRow (rewards, tag, button) is filled from the
 * task's config or a default. The status picks the bar's color, the claim button and the row's
 * highlight.
 */
#include "kite/module/service_module/tasks/task_row.h"

#include "kite/kit/text/typed_text.h"
#include "kite/manager/service/task_jump.h"
#include "kite/manager/service/task_manager.h"
#include "look/widgets/bar.h"

namespace kite {

using namespace engine;

constexpr float taskRowHeight = 128;

// The number after the picture's name grades the task, and colors its frame.
static NodeRef taskIcon(const RenWuCfg& task) {
  const auto parts = getStringSplit(task.icon, "|");
  // A task without a grade counts as grade 1. The frame is the grade plus 2, so grade 3 asks for
  // look::item(5, ...) and, on a military task, shows "★★★".
  const int grade = std::max(jumpNumbers(task.icon, 2)[1], 1);
  auto icon = look::item(grade + 2, parts.empty() ? "checklist" : parts.front());
  if (task.task_type == TaskType::Military) {
    std::string stars;
    for (int star = 0; star < grade; ++star) stars += "★";
    icon->setLevel(stars);
  }
  return icon;
}

NodeRef taskRow(TaskRow task) {
  const auto* config = TaskManager::getTaskCfg(task.id);
  // An id without a config still takes up a row of the usual height, so a list of rows keeps its
  // layout.
  if (!config) return make<Node>(Size{0, taskRowHeight});
  const auto target = double(config->target_value);
  // Progress can run past the target, so 12 of 10 shows as 10 / 10. Once the status is past Unmet
  // the bar is full, whatever the progress says.
  const auto done = task.status == Claim::Unmet ? std::min(double(task.progress), target) : target;
  const std::string text = taskText(*config);
  auto title = make<Label>(text, look::fitted(text, look::bodyText(20), 364));
  auto bar =
      look::bar({task.status == Claim::Unmet ? look::BarKind::Blue : look::BarKind::Green, 0, 20},
                done, target, formatNumber(done) + " / " + formatNumber(target));
  auto prizes =
      row({.gap = 8, .along = Align::Start},
          {make<Label>(getLang(task.tag.empty() ? "armyTask_1025" : task.tag), look::quietText(16)),
           rewards(task.award.empty() ? config->award : task.award,
                   {.side = 52, .gap = 6, .got = task.status == Claim::Done})});
  // A button from the caller wins, and then claim and left are not used here.
  if (!task.button) {
    // The config and left are copied, because the button outlives this call.
    const auto follow = [config = *config, left = task.left] {
      gotoHandler(config);
      if (left) left();
    };
    // A go_type of 0 has no place to lead to, so the claim button gets an empty function for "Go".
    task.button = claimButton(task.status, task.claim,
                              {.go = config->go_type == 0 ? std::function<void()>() : follow});
  }
  using look::picture::RowKind;
  return look::listRow(
      {taskIcon(*config), grow(column({.gap = 5, .across = Align::Fill}, {title, bar, prizes})),
       task.button},
      task.status == Claim::Ready ? RowKind::New : RowKind::Normal, taskRowHeight);
}

NodeRef headPanel(Nodes parts) {
  return column(
      {.padding = {14, 12, 14, 0}, .across = Align::Fill},
      {look::panel({.gap = 8, .padding = {16, 12}, .across = Align::Fill}, std::move(parts))});
}

NodeRef rewardBar(const std::string& title, const std::vector<ItemCount>& items, NodeRef button) {
  return look::bottomBar({grow(make<Label>(title, look::bodyText(19, COLOR_5))),
                          rewards(items, {.side = 60, .gap = 6}), std::move(button)});
}

}  // namespace kite
