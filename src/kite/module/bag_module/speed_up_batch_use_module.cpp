/*
 * Offers an amount sheet for one kind of speed-up item and hands the chosen count, with the timer,
 * to useSpeedUps().
 */
#include "kite/event/bag/bag.h"
#include "kite/kit/text/lang.h"
#include "kite/module/bag_module/amount_sheet.h"
#include "kite/module/bag_module/speed_up.h"
#include "kite/module/dialog_module.h"

namespace kite {

// Uses several speed-up items on one timer.
class SpeedUpBatchUseModule final : public DialogModule {
  engine::NodeRef initUI() override {
    setTitle(getLang("bag_itemPiLiang_useTitle"));
    const auto& [items, timer] = loadData<SpeedUpBatchUseMod>();
    // Holds its own copies of id and timer, so it needs no load data after initUI() has returned.
    const auto use = [id = items.id, timer = timer](int count) {
      useSpeedUps(timer, {id, count}, "SpeedUpBatchUseModule.useItem");
    };
    return amountSheet(items, use).node;
  }
};
const ModuleRow<SpeedUpBatchUseModule, SpeedUpBatchUseMod> row;

}  // namespace kite
