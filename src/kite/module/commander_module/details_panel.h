#pragma once
#include "kite/module/node_page.h"

namespace kite {

// The commander in person: level, power, skills at hand, what works for him now, and the ways to
// all that raises him.
class DetailsPanel final : public ScrollPage {
 public:
  DetailsPanel() : ScrollPage([this] { return content(); }) {}
  static bool hasWaiting();  // one of its dots is shown
  void load() override;

 private:
  void registerAll() override;

  engine::NodeRef content();
  engine::NodeRef hero();
  engine::NodeRef skills();
  engine::NodeRef gauges();

  bool _isExplained = false;  // what follows the highest level
};

}  // namespace kite
