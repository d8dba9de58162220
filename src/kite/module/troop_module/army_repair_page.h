#pragma once
#include "engine/list.h"
#include "kite/kit/screen/base_page.h"
#include "kite/message/records.h"

namespace kite {

// The injured units, with what their repair costs in gold or in gems: for each type, and for all.
class ArmyRepairPage final : public BasePage {
 public:
  // With a `fromType` of 1 the troops screen closes when there is nothing left to repair.
  explicit ArmyRepairPage(std::int32_t fromType = 0);

 private:
  void registerAll() override;
  engine::NodeRef initUI() override;
  void doRefresh() override;

  const std::int32_t _fromType;
  const engine::BoxRef _header;
  const engine::Ref<engine::List<WeaponRecord>> _list;
};

}  // namespace kite
