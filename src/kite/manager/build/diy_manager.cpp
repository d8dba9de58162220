/*
 * Keeps the workshop's queue as the server tells it and sends the player's orders. A full list
 * replaces the queue, and a notification changes one order by its index. The requests don't touch
 * the queue themselves. The timer row ties the workshop's timers to them.
 */
#include "kite/manager/build/diy_manager.h"

#include "kite/kit/screen/gain.h"
#include "kite/manager/build/timed_work.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/build/refit.h"

namespace kite {

void DiyManager::registerAll() {
  on<DiyProductionInfoRsp>(replace(_session->queue, &DiyProductionInfoRsp::infoList));
  on<DiyProductionNotify>([this](DiyProductionNotify& push) {
    auto& queue = _session->queue;
    if (push.reason == DiyProductionNotify::Added) return queue.merge({push.info});
    // Any reason other than Added and Changed ends the order, so it leaves the queue.
    if (push.reason != DiyProductionNotify::Changed) {
      queue.erase(push.info.index);
      showReceived();  // the goods, or what a canceled order gives back
    } else if (auto* held = queue.find(push.info.index)) {
      *held = push.info;
    }
  });
}

// With 2 places and 3 orders this is 0 and not -1.
std::int64_t DiyManager::getFreeList() const {
  return std::max<std::int64_t>(queuePlaces(TimerKind::Workshop, role()) - getCurListNum(), 0);
}

void DiyManager::diyGoods(std::int32_t itemId, std::int32_t count) {
  requestOnce<DiyProductionMakeRsp>(DiyProductionMakeReq{itemId, count});
}
void DiyManager::reqCancelDiyList(std::int32_t index) {
  requestOnce<DiyProductionCancelRsp>(DiyProductionCancelReq{index}, index);
}
void DiyManager::reqSpeedUpRepack(std::int32_t index) {
  requestOnce<DiyProductionSpeedRsp>(DiyProductionSpeedReq{index}, index);
}

// The order is looked up by index each time, so a timer stops counting as running once its order
// has left the queue.
const TimerRow workshopTimerRow{
    TimerKind::Workshop,
    {.finishText = "armory_buy_time",
     .cancelText = "armory_cancel_tip",
     .sale = 6,
     .runs = [](auto& timer) { return the<DiyManager>().getOrder(timer.index) != nullptr; },
     .finish = [](auto& timer) { the<DiyManager>().reqSpeedUpRepack(timer.index); },
     .cancel = [](auto& timer) { the<DiyManager>().reqCancelDiyList(timer.index); }}};
const ManagerRow<DiyManager> diyManagerRow;

}  // namespace kite
