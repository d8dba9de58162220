#pragma once
#include "kite/rule/ship/ship.h"
#include "server/player.h"

namespace server {

// A player's carriers by their index, and the warships.
struct Fleet {
  static std::map<std::int32_t, kite::ShipData> first();
  std::int32_t berths = 0;  // bought for gold
  std::int32_t lastIndex = 0;
  std::map<std::int32_t, kite::ShipData> ships = first();
  std::map<std::int32_t, std::vector<kite::ShipQuality>> offers;  // by rerolls
  std::vector<kite::WarShipInfo> warships;
  std::map<std::int32_t, kite::WarShipProduction> queues;

  std::optional<kite::Carrier> carrier(std::int32_t index) const;  // with its warships
};

// Refuses unless the player has this carrier and it is at home.
kite::Carrier carrierAtHome(Player& p, std::int32_t index);
// All warships of a carrier go into the depot.
void takeOffWarships(Player& p, std::int32_t index);

}  // namespace server
