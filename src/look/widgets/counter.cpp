/*
 * Shows a number that counts up or down to each new value, green for a gain and in the flash's
 * color for a loss, until the plain color returns.
 */
#include "look/widgets/counter.h"

#include "engine/action.h"

namespace look {

using namespace engine;

constexpr double countTime = 0.4;

Counter::Counter(TextStyle style, Format format, float width, CounterFlash flash)
    : Label("", style),
      _format(std::move(format)),
      _plain(std::move(style)),
      _room(width),
      _flash(flash) {}

void Counter::setValue(std::int64_t value) {
  if (value == _value) return;
  const auto before = std::exchange(_value, value);
  // The first value, or one set while hidden, is written at once; an older count is stopped so
  // that it cannot write over it.
  if (!before || !shown()) {
    stop("count");
    setColor(_plain.color);
    return write(value);
  }
  setColor(value > *before ? palette::green : _flash.ofLoss);
  run(sequence({eased(change(countTime, double(*before), double(value),
                             [this](double now) { write(std::llround(now)); }),
                      Ease::Out),
                wait(_flash.stays), call([this] { setColor(_plain.color); })}),
      "count");
}

void Counter::write(std::int64_t value) {
  auto text = _format(value);
  if (_room > 0) {
    // fitted() starts from the plain style, so that the text can grow again, and the color of a
    // running flash is carried over.
    const auto color = style().color;
    auto fits = fitted(text, _plain, _room);
    fits.color = color;
    setStyle(fits);
  }
  setText(std::move(text));
}

}  // namespace look
