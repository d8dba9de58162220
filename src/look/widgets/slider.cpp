/*
 * Keeps a whole number within a range and shows it as a bar with a knob. Drags, both step buttons
 * and setRange all go through setValue, which limits the value, asks for a layout, grays the
 * buttons and calls back. Layout then derives the knob's place from the value.
 */
#include "look/widgets/slider.h"

#include "engine/stage.h"

namespace look {

using namespace engine;

constexpr float buttonSide = 40, trackGap = 24, track = 12;

Slider::Slider(int low, int high, std::function<void(int)> changed)
    : Node({0, measure::touch}),
      _low(low),
      _high(high),
      _value(std::min(low, high)),
      _changed(std::move(changed)) {
  auto groove = make<Bar>(BarStyle{.kind = BarKind::Yellow, .height = track});
  auto knob = make<Plate>(picture::sliderKnob());
  ButtonStyle style{
      .kind = ButtonKind::Blue, .height = buttonSide, .width = buttonSide, .textSize = 26};
  auto less = button("-", [this] { setValue(_value - 1); }, style);
  auto more = button("+", [this] { setValue(_value + 1); }, style);
  add(_bar = groove.get());
  add(_knob = knob.get());
  add(_less = less.get());
  add(_more = more.get());
  // Needs both buttons, so it comes after they are set.
  showEnds();
  listen({.began =
              [this](const Touch& touch) {
                stage()->claim(touch.finger, *this);  // a list around it stands still
                return drag(touch), true;
              },
          .moved = [this](const Touch& touch) { drag(touch); }});
}

void Slider::setValue(int value) {
  // In an empty range the upper end counts.
  _value = std::min(std::max(value, _low), _high);
  askLayout();
  showEnds();
  // Runs a copy, since cleaned() may clear _changed during the call.
  if (auto call = _changed) call(_value);
}

// A step past the end is none.
void Slider::showEnds() {
  _less->setGray(_value <= _low);
  _more->setGray(_value >= _high);
}

void Slider::setRange(int low, int high) {
  _low = low;
  _high = high;
  setValue(_value);
}

void Slider::drag(const Touch& touch) {
  Rect area = _bar->bounds();
  // A groove without width would divide by zero, hence the least width of 1.
  float part = (fromScreen(touch.at).x - area.x) / std::max(1.f, area.width);
  // The fraction is cut off: from 1 to 11, a touch at 0.57 of the groove gives 1 + 5 = 6. The
  // upper end is reached only at the groove's end.
  int value = _low + int(std::clamp(part, 0.f, 1.f) * float(std::max(0, _high - _low)));
  // Unlike setValue, a drag calls back only when the number changes.
  if (value != _value) setValue(value);
}

void Slider::layout() {
  float left = buttonSide + trackGap, room = size().width - 2 * left, middle = size().height / 2;
  // An empty range has nothing to divide by, so the bar is full for a value above 0 and otherwise
  // empty.
  double part = _high > _low ? double(_value - _low) / (_high - _low) : _value > 0;
  _bar->setSize({room, track});
  _bar->setPosition(size().width / 2, middle);
  _bar->setProgress(part, 1, Bar::Motion::Jump);
  _knob->setPosition(left + room * float(part), middle);
  _less->setPosition(buttonSide / 2, middle);
  _more->setPosition(size().width - buttonSide / 2, middle);
}

Ref<Slider> slider(int low, int high, std::function<void(int)> changed) {
  return make<Slider>(low, high, std::move(changed));
}

}  // namespace look
