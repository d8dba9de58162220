#pragma once
#include "kite/module/node_page.h"

namespace kite {

// The commander with everything he wears, and what that adds to the units.
class CommanderEquipPanel final : public ScrollPage {
 public:
  CommanderEquipPanel();

 private:
  void registerAll() override;
};

}  // namespace kite
