/*
 * Shows a running timer as a bar with one button that does whatever the first valid offer allows.
 * The offer is never stored: the bar's tick works it out again to restyle the button, and a press
 * works it out once more before calling hurry. What happens therefore follows the state at the
 * press, even if the label is a moment old.
 */
#include "kite/module/build_module/timed_row.h"

#include "engine/sprite.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/text/lang.h"
#include "look/widgets/bar.h"
#include "look/widgets/button.h"

namespace kite {

using namespace engine;

namespace {

struct OfferLook {
  const char* text;
  look::ButtonKind kind;
};
OfferLook lookOf(Offer offer, TimerKind kind) {
  using look::ButtonKind;
  switch (offer) {
    case Offer::Free:
      return {"main_newTips_free", ButtonKind::Green};
    case Offer::Help:
      return {"common_help", ButtonKind::Blue};
    default:
      return {kind == TimerKind::Building ? "world_troop_speed" : "armory_speed_up",
              ButtonKind::Blue};
  }
}

// Tells that items can do it.
NodeRef withItems(Ref<look::Button> button) {
  auto glow = make<Sprite>(look::picture::glow());
  glow->setTint(look::palette::cyan);
  glow->setBlend(Blend::Additive);
  glow->setScale(1.6f, 2.2f)->run(forever(sequence({fadeTo(0.8, 80), fadeTo(0.8, 255)})));
  button->setIcon("stopwatch");
  return stack({grow(glow), std::move(button)});
}

// The order of row.offers is the preference: with Help, Items, Gold and no help to be had, Items
// is taken if it holds, else Gold.
Offer first(const TimedRow& row) {
  for (const Offer offer : row.offers)
    if (offerFor(row.timer, {offer}) != Offer::None) return offer;
  return Offer::None;
}

}  // namespace

NodeRef timerBar(const Timer& timer, std::function<void()> tick, std::string suffix, float height) {
  auto bar = make<look::Bar>(look::BarStyle{.kind = look::BarKind::Yellow, .height = height});
  // The bar itself runs this function, so it captures a plain reference; holding the counted one
  // would make the bar keep itself alive.
  const auto show = [=, &bar = *bar] {
    const double left = timer.left.left(), total = double(timer.total);
    // With a total of 60 and 12.4 seconds left, the bar stands at 47.6 while the text rounds up to
    // 13, so zero appears only at the end.
    bar.setProgress(total - left, total, look::Bar::Motion::Jump);
    bar.setText(formatTime(std::ceil(left)) + suffix);
    tick();
  };
  // The loop below begins with a wait, so the first drawing has to be done here.
  show();
  bar->run(forever(sequence({wait(0.25), call(show)})));
  return bar;
}

NodeRef timedRow(TimedRow row) {
  const auto press = [row] { hurry(row.timer, first(row), row.asker); };
  auto button = look::button(getLang("armory_speed_up"), press, {.width = 156});
  NodeRef bar;
  if (row.waits) {
    bar = look::bar({.kind = look::BarKind::Yellow}, 0, 1, getLang("common_10033"));
    button->setGray(true);
  } else {
    bar = timerBar(row.timer, [row, &button = *button] {
      const auto [text, kind] = lookOf(first(row), row.timer.kind);
      button.setText(getLang(text));
      button.setKind(kind);
      if (first(row) != Offer::Items) button.setIcon({});
    });
  }
  button->setName("hurry");
  std::vector<NodeRef> buttons{!row.waits && first(row) == Offer::Items ? withItems(button)
                                                                        : button};
  if (!row.cancelAsker.empty()) {
    buttons.push_back(look::closeButton([row] { cancel(row.timer, row.cancelAsker); }, 36));
    buttons.back()->setName("cancel");
  }
  return infoRow({.left = std::move(row.left),
                  .title = std::move(row.title),
                  .under = std::move(bar),
                  .right = engine::row({.gap = 8}, std::move(buttons))});
}

}  // namespace kite
