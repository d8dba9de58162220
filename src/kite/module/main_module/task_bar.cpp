/*
 * Lays out the parts of the bar once and fills them from a MainTask in show(). The button carries
 * the task's own action, and a larger unseen node around it passes its taps on to that button, so
 * the action is set in one place.
 */
#include "kite/module/main_module/task_bar.h"

#include "kite/core/number.h"
#include "kite/kit/colors.h"
#include "kite/kit/things.h"
#include "kite/module/main_module/way_in.h"
#include "look/hud.h"

namespace kite {

using namespace engine;

namespace {

constexpr float width = 624;

}  // namespace

TaskBar::TaskBar() : Plate(look::hud::taskBar(width)) {
  const auto put = [this](auto node, float x, float y, float anchor = 0) {
    node->setAnchor(anchor, 0.5f)->setPosition(x, y);
    add(node);
    return node.get();
  };
  _text = put(make<Label>("", look::bodyText(18)), 62, 34);
  _bar = put(make<look::Bar>(look::BarStyle{.width = 246, .height = 10}), 62, 15);
  _count = put(make<Label>("", look::bodyText(15, look::palette::steel3)), 314, 16);
  _reward = put(make<Label>("", look::bodyText(18)), 402, 26);
  _button = put(look::button("", {}, {.kind = look::ButtonKind::Green, .height = 38, .width = 112}),
                width - 6, 26, 1);
  // The whole end of the bar belongs to the button.
  auto around = put(make<Node>(Size{136, 58}), width + 4, 25, 1);
  // The area lies behind the button, which thus gets its own taps first. It stretches from 492 to
  // 628, while the button covers 506 to 618. Look and sound are switched off here, as the press is
  // handed to the button.
  around->setOrder(-1);
  onTap(*around, [this] { _button->press(); },
        {.limit = thumbRoll, .look = TapStyle::Look::None, .sound = noSound});
  _aroundButton = around;
  setName("taskBar");
}

void TaskBar::show(const std::optional<MainTask>& task) {
  setVisible(task.has_value());
  if (!task) return;
  // The width is measured on the text without its colour marks, which setRich turns into colours.
  // 62 + 334 = 396 keeps it clear of the reward at 402.
  _text->setStyle(look::fitted(subColorStr(task->text), look::bodyText(18), 334));
  _text->setRich(task->text);
  _bar->setProgress(double(task->done), double(task->total));
  _count->setText(formatNumber(double(task->done)) + "/" + formatNumber(double(task->total)));
  std::vector<RichPiece> reward;
  // Without a count there is no reward, and the empty pieces wipe out the one of the task before.
  if (const auto& [id, count] = task->reward; count > 0) {
    const Thing thing = itemThing(id);
    const Color color = thing.color.value_or(getQualityColor3b(thing.quality));
    reward.push_back({.kind = RichPiece::Kind::Picture,
                      .picture = look::icon(thing.icon, 28, {look::shades(color), 1.3f, 2})});
    reward.push_back({.text = " " + formatNumber(double(count))});
  }
  _reward->setPieces(std::move(reward));
  _button->setText(task->button);
  // Blue while there is work left, as at 3 of 5; green from 5 of 5 on.
  _button->setKind(task->done < task->total ? look::ButtonKind::Blue : look::ButtonKind::Green);
  _button->setName("taskButton");
  _button->setVisible(!task->button.empty());
  // The area has to vanish along with the button, or the empty end of the bar would still take
  // taps.
  _aroundButton->setVisible(_button->visible());
  _button->onPress(task->tapped);
}

}  // namespace kite
