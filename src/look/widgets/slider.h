#pragma once
#include <functional>

#include "look/widgets/bar.h"
#include "look/widgets/button.h"

namespace look {

// Chooses a whole number by dragging, or in steps with the buttons at its ends.
class Slider : public engine::Node {
 public:
  Slider(int low, int high, std::function<void(int value)> changed);

  // Calls back also when the value stays the same: amounts and prices are written there.
  void setValue(int value);
  int value() const { return _value; }
  // Keeps the value if it lies inside; calls back as setValue does. The range may be empty.
  void setRange(int low, int high);
  void layout() override;

 protected:
  void cleaned() override { _changed = nullptr; }

 private:
  void drag(const engine::Touch& touch);
  void showEnds();

  int _low, _high, _value;
  std::function<void(int)> _changed;
  Bar* _bar;
  Plate* _knob;
  Button *_less, *_more;
};

engine::Ref<Slider> slider(int low, int high, std::function<void(int value)> changed);

}  // namespace look
