#include "kite/module/main_module/queue_row.h"

#include "kite/kit/lang.h"
#include "kite/kit/time_text.h"
#include "look/hud.h"

namespace kite {

using namespace engine;

QueueRow::QueueRow(MainQueue queue)
    : Plate(
          look::hud::queue(queue.totalTime > 0 ? look::hud::Queue::Busy : look::hud::Queue::Free)),
      _queue(std::move(queue)) {
  const bool busy = _queue.totalTime > 0;
  const auto shades =
      busy ? look::brassShades : std::vector{Color::hex(0xD3FFD2), look::palette::green};
  auto icon = make<Sprite>(look::icon(_queue.icon, 28, {shades, 1.2f, 2}));
  icon->setPosition(23, 19);
  add(icon);
  auto text = make<Label>("", busy ? look::bodyText(17) : look::bodyText(16, look::palette::green));
  auto bar = make<look::Bar>(look::BarStyle{.kind = _queue.color, .width = 84, .height = 8});
  text->setAnchor(0, 0.5f)->setPosition(42, busy ? 24 : 19);
  bar->setAnchor(0, 0.5f)->setPosition(42, 9)->setVisible(busy);
  add(text);
  add(bar);
  _text = text.get();
  _bar = bar.get();
  if (_queue.tapped) onTap(*this, _queue.tapped);
  if (busy) {
    run(forever(sequence({call([this] { showTime(); }), wait(1)})));
  } else {
    const auto free = getLang("main_queue_free");
    _text->setStyle(look::fitted(free, _text->style(), 86));
    _text->setText(free);
  }
}

void QueueRow::showTime() {
  const double left = _queue.leftTime.left(), total = double(_queue.totalTime);
  _text->setText(formatTime6(left));
  _bar->setProgress(total - left, total);
}

}  // namespace kite
