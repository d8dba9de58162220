/*
 * Answers the events with which other features ask for prices, speeds and discounts. Each handler
 * looks at the running activities at that moment and writes its result into the event it was
 * given, so nothing is stored here and a begun or ended activity counts from the next question on.
 */
#include "kite/event/armory/armory.h"
#include "kite/event/build/build.h"
#include "kite/event/build/research.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/time_text.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/rule/activity/bonuses.h"

namespace kite {
namespace {

using namespace activity;

// Answers other features when they ask what the running activities change for them.
class ActivityBonuses final : public BaseManager {
  static Running running() { return the<ActivityManager>().running(); }

  void registerAll() override {
    on<EventName::SPEED_UP_SALE>([](auto& sale) {
      const auto prices =
          checkBuildSpeedSaleOFF(running(), sale.index, sale.gold, getServerTime(), getZeroTime);
      // Without a sale the text of the event stays as it came.
      if (!prices) return;
      sale.text = getLang("activity_1243",
                          std::to_string(prices->lowest) + "~" + std::to_string(prices->highest));
    });
    on<EventName::PRODUCTION_BONUS>([](auto& bonus) {
      // Added rather than set, so that amounts already in the event remain.
      bonus.discount += getAct12208CfgPerValue(running(), Conversion::UpgradeCost);
      bonus.speed += getAct12208CfgPerValue(running(), Conversion::ProductionSpeed);
    });
    on<EventName::RESEARCH_BONUS>([](auto& bonus) {
      bonus.discount += getAct12208CfgPerValue(running(), Conversion::ResearchCost);
      bonus.speed += getAct12208CfgPerValue(running(), Conversion::ResearchSpeed);
    });
    // This one is set, replacing the rate that the event carried.
    on<EventName::REPAIR_DISCOUNT>([](auto& discount) { discount.rate = getYWZQcost(running()); });
  }
};

const ManagerRow<ActivityBonuses> activityBonusesRow;

}  // namespace
}  // namespace kite
