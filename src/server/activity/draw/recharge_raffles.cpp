/*
 * Registers the gold raffle and the crowd raffle, both with the rules from raffleRules().
 */
#include "kite/rule/activity/draw/recharge_raffles.h"

#include "server/activity/draw/raffles.h"

namespace server {
namespace {

const RulesRow goldRaffle(YYHD_GOLD_RAFFLE, raffleRules());
const RulesRow crowdRaffle(YYHD_CROWD_RAFFLE, raffleRules());

}  // namespace
}  // namespace server
