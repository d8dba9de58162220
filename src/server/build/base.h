#pragma once
#include "kite/message/build/build.h"
#include "server/player.h"

namespace server {

// What stands on a player's base, by id. The time of running work stands in Orders.
struct Base {
  static std::map<std::int32_t, kite::BuildingRecord> first();
  std::map<std::int32_t, kite::BuildingRecord> buildings = first();
  double mined = 0;  // until when the mines have delivered
  // While the server makes up for a stop: for how many seconds of it they have delivered.
  double minedInStop = 0;
};

std::int32_t buildingLevel(Player& p, std::int32_t id);
bool hasFreeBuilder(Player& p, double within = 0);  // or will have, within so many seconds
// Whether any building could go up a level, given the resources.
bool canUpgradeAny(Player& p);
// Brings in what the mines have made since they last delivered.
void deliverMined(Player& p);
// Pays for the next step and begins it, or refuses.
void upgrade(Player& p, const kite::BuildUpgrateReq& wanted);
// Tells the client of a building as it is now, and opens what its level opens.
void showBuilding(Player& p, std::int32_t id, std::int32_t reason = 0);

}  // namespace server
