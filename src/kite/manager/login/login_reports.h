#pragma once
#include "kite/config/login/login.h"

// What the publisher's services want to know. Each edition has operations of its own; those that
// it lacks are left out.
namespace kite {

void reportLogin(const ServerCfg& server);
void reportEntry();  // the main screen comes
void reportControlCentre(std::int32_t level);
void reportFirstRechargeReward();
void reportSignInDay(std::int32_t day);  // only the days 2, 7 and 30 are of interest

}  // namespace kite
