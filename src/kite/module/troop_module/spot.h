#pragma once
#include "engine/box.h"

namespace kite {

// A node that stays, so that touches on it last, while its content is made anew whenever the
// numbers that it shows have changed.
class Spot final : public engine::Box {
 public:
  Spot() : Box(Flow::Stack, {.along = engine::Align::Fill, .across = engine::Align::Fill}, {}) {}

  void show(std::vector<std::int64_t> numbers, const std::function<engine::NodeRef()>& make) {
    if (_shown == numbers) return;
    _shown = std::move(numbers);
    removeChildren();
    if (auto content = make()) add(std::move(content));
  }

 private:
  std::optional<std::vector<std::int64_t>> _shown;
};

}  // namespace kite
