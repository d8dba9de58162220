#pragma once
#include "engine/list.h"
#include "kite/kit/base_page.h"
#include "kite/message/records.h"

namespace kite {

// The injured units, with what their repair costs in gold or in gems: for each type, and for all.
class ArmyRepairPage final : public BasePage {
 public:
  // `fromType` gives that of the troops screen's present load data. With 1 the screen was opened
  // for repairs alone, and closes when there is nothing left to repair.
  explicit ArmyRepairPage(std::function<std::int32_t()> fromType = {});

 private:
  void registerAll() override;
  engine::NodeRef initUI() override;
  void doRefresh() override;

  const std::function<std::int32_t()> _fromType;
  const engine::BoxRef _header;
  const engine::Ref<engine::List<WeaponRecord>> _list;
};

}  // namespace kite
