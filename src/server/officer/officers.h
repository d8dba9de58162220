#pragma once
#include "kite/message/officer/officer.h"
#include "server/player.h"

namespace server {

// Those who serve the player, by their id.
struct Officers {
  std::map<std::int32_t, kite::GeneralInfo> serving;
  kite::GeneralTuPoInfoNotify merit;
};

// For every fight that the player wins: merit for the officer who is breaking through.
void earnMerit(Player& p);

}  // namespace server
