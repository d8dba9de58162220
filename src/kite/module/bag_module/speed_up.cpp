/*
 * Spends speed-up items on a timer, asking the player first if half an hour or more of their time
 * would be wasted. Sending the request also closes the batch window and the list.
 */
#include "kite/module/bag_module/speed_up.h"

#include "kite/event/bag/bag.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/bag/bag_manager.h"
#include "kite/manager/build/timed_work.h"
#include "kite/rule/rates.h"

namespace kite {

void useSpeedUps(const Timer& timer, ItemCount items, std::string asker) {
  constexpr double muchWasted = 1800;
  const auto* item = BagManager::getSpeedUpItemCfg(items.id);
  if (!item) return;
  // Less may be left than when the player chose how many, such as after help from the corps.
  const auto needed = [=, speed = item->speed] {
    // Worked out at each call, so time that passes while the question is open lowers the count.
    // With 5 items of 600 seconds chosen and 1300 seconds left, 3 are sent; at least 1 is.
    const auto left = std::int64_t(std::ceil(chargeable(withHelp(timer))));
    return std::min(items.count, std::max<std::int64_t>(1, perStarted(left, speed)));
  };
  const auto use = [=] {
    request(CommonSpeedUpReq{.type = std::int32_t(timer.kind),
                             .id = timer.id,
                             .index = timer.index,
                             .itemId = items.id,
                             .count = needed()});
    closeModule<SpeedUpBatchUseMod>();
    closeModule<ItemSpeedUpMod>();
  };
  // One item of 3600 seconds on 1200 chargeable ones wastes 2400, which is over the limit and
  // leads to the question. The price counts whole hours, so 5000 wasted seconds make 1.
  const double wasted = double(item->speed * needed()) - chargeable(withHelp(timer));
  if (wasted < muchWasted) return use();
  ask({.name = std::move(asker),
       .text = getLang("bag_1042", formatTime(wasted)),
       .still = [=] { return chargeable(withHelp(timer)) > 0; },
       .yes = use,
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {.count = std::int64_t(wasted / 3600)}});  // hours
}

}  // namespace kite
