#pragma once
#include "engine/box.h"
#include "kite/kit/base_page.h"

namespace kite {

// The commander in person: level, power, skills at hand, and what works for him now.
class DetailsPanel final : public BasePage {
  engine::NodeRef initUI() override { return engine::grow(_room); }
  void doRefresh() override;
  void registerAll() override;

  engine::NodeRef hero();
  engine::NodeRef skills();
  engine::NodeRef effects();
  engine::NodeRef ways();

  const engine::BoxRef _room =
      engine::column({.along = engine::Lie::Start, .across = engine::Lie::Fill}, {});
};

}  // namespace kite
