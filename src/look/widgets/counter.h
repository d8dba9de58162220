#pragma once
#include "look/texts.h"

namespace look {

// The color of a loss, and how long colors stay after the count.
struct CounterFlash {
  engine::Color ofLoss = palette::amber;
  double stays = 0.2;
};

// A number that counts up or down to each new value, and is told by a short flash of its color.
class Counter : public Label {
 public:
  using Format = std::function<std::string(std::int64_t value)>;
  // With a width it is written smaller where it would be wider.
  Counter(TextStyle style, Format format, float width = 0, CounterFlash flash = {});
  void setValue(std::int64_t value);

 private:
  void write(std::int64_t value);

  const Format _format;
  const TextStyle _plain;
  const float _room;
  const CounterFlash _flash;
  std::optional<std::int64_t> _value;
};

}  // namespace look
