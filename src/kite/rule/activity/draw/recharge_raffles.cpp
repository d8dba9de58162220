/*
 * Registers two raffles whose goals count recharges and lead the player there. They differ only in
 * id and tab; `raffleParts` adds the raffle itself and completes the goals.
 */
#include "kite/rule/activity/draw/recharge_raffles.h"

#include "kite/rule/activity/draw/raffles.h"

namespace kite::activity {
namespace {

Activity rechargeRaffle(std::int32_t id, const std::string& tab) {
  return {
      .id = id,
      .parts = raffleParts(
          tab, {.title = "activity_1606", .counts = during(Deed::Recharged), .go = toRecharge()})};
}

const ActivityRow goldRaffle(rechargeRaffle(YYHD_GOLD_RAFFLE, "activity_2000"));
const ActivityRow crowdRaffle(rechargeRaffle(YYHD_CROWD_RAFFLE, "activity_1637"));

}  // namespace
}  // namespace kite::activity
