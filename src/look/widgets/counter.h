#pragma once
#include "look/texts.h"

namespace look {

// A number that counts up or down to each new value, and is told by a short flash of its colour.
class Counter : public Label {
 public:
  using Format = std::function<std::string(std::int64_t value)>;
  Counter(TextStyle style, Format format, float width = 0);  // smaller where it would be wider
  void setValue(std::int64_t value);

 private:
  void write(std::int64_t value);

  const Format _format;
  const TextStyle _plain;
  const float _room;
  std::optional<std::int64_t> _value;
};

}  // namespace look
