/*
 * Shows one queue in one of three states: busy with a countdown, ready with a text of its own, or
 * free. show() can be called again at any time on the same row, so it sets or undoes whatever an
 * earlier state left behind. It keeps a copy of the queue, from which showTime() reads once a
 * second.
 */
#include "kite/module/main_module/queue_row.h"

#include "kite/kit/text/lang.h"
#include "kite/kit/text/time_text.h"
#include "kite/module/main_module/way_in.h"
#include "look/hud.h"

namespace kite {

using namespace engine;

using look::hud::Queue;

QueueRow::QueueRow() : Plate(look::hud::queue(Queue::Free)) {
  auto icon = make<Sprite>();
  auto text = make<Label>("");
  auto bar = make<look::Bar>(look::BarStyle{.width = 84, .height = 8});
  icon->setPosition(23, 23);
  text->setAnchor(0, 0.5f);
  bar->setAnchor(0, 0.5f)->setPosition(42, 12);
  add(_icon = icon.get());
  add(_text = text.get());
  add(_bar = bar.get());
}

void QueueRow::show(const MainQueue& queue) {
  _queue = queue;
  if (queue.tapped) {
    onTap(*this, queue.tapped, {.limit = thumbRoll});
  } else {
    ignoreTouches();
  }
  // A ready text wins over the time: with a totalTime of 600 and a ready text, the row shows that
  // text in amber, without a bar.
  const bool busy = queue.totalTime > 0 && queue.ready.empty();
  wear(look::hud::queue(busy ? Queue::Busy : Queue::Free));
  const auto free = std::vector{Color::hex(0xD3FFD2), look::palette::green};
  _icon->setPicture(look::icon(queue.icon, 28, {busy ? look::brassShades : free, 1.2f, 2}));
  _text->setPosition(42, busy ? 28 : 23);
  _bar->setVisible(busy);
  _bar->setKind(queue.color);
  // The earlier countdown must end first, or it would write its time over the text of a free or
  // ready queue.
  stop("time");
  if (busy) {
    _text->setStyle(look::bodyText(17));
    run(forever(sequence({call([this] { showTime(); }), wait(1)})), "time");
  } else {
    const auto text = queue.ready.empty() ? getLang("main_queue_free") : queue.ready;
    const auto color = queue.ready.empty() ? look::palette::green : look::palette::amber;
    _text->setStyle(look::fitted(text, look::bodyText(16, color), 86));
    _text->setText(text);
  }
}

void QueueRow::showTime() {
  // The bar fills as time passes: with 450 of 600 seconds left it stands at 150 of 600.
  const double left = _queue.leftTime.left(), total = double(_queue.totalTime);
  _text->setText(formatTime(left));
  _bar->setProgress(total - left, total);
}

}  // namespace kite
