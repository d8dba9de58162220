/*
 * The two raffles have ids of their own but share one view and one note text.
 */
#include "kite/rule/activity/draw/recharge_raffles.h"

#include "kite/module/activity_module/draw/raffles.h"

namespace kite::activity {
namespace {

const ViewRow goldRaffle(YYHD_GOLD_RAFFLE, raffleView("activity_2001"));
const ViewRow crowdRaffle(YYHD_CROWD_RAFFLE, raffleView("activity_2001"));

}  // namespace
}  // namespace kite::activity
