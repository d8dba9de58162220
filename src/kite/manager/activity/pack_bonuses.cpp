#include "kite/event/build/research.h"
#include "kite/event/officer/officer.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/rule/activity/bonuses.h"
#include "kite/rule/activity/recharge/ids.h"

namespace kite {
namespace {

using namespace GameDef;

// Tells officers and research of the bonuses that come with the activities that sell their packs.
class PackBonuses final : public BaseManager {
  void registerAll() override {
    on<EventName::OFFICER_EVENT_GRADE>([](auto& event) {
      if (the<ActivityManager>().isRunning(YYHD_ACT_12168_ID))
        event.grade = the<ActivityManager>().stateOf(YYHD_ACT_12168_ID).grade();
    });
    on<EventName::RESEARCH_BONUS>([](auto& bonus) {
      const auto running = the<ActivityManager>().running();
      bonus.discount += activity::whileRunning(running, YYHD_ACT_12178_ID, "costdown").number();
      bonus.speed += activity::whileRunning(running, YYHD_ACT_12178_ID, "speedup").number();
    });
  }
};

const ManagerRow<PackBonuses> packBonusesRow;

}  // namespace
}  // namespace kite
