#pragma once
#include "engine/box.h"
#include "kite/kit/base_page.h"

namespace kite {

// The commander with everything he wears, and what that adds to the units.
class CommanderEquipPanel final : public BasePage {
  engine::NodeRef initUI() override { return engine::grow(_room); }
  void doRefresh() override;
  void registerAll() override;

  const engine::BoxRef _room =
      engine::column({.gap = 12, .along = engine::Lie::Start, .across = engine::Lie::Fill}, {});
};

}  // namespace kite
