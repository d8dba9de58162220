#pragma once
#include "server/deeds.h"

// How long players are connected, by the server's clock alone. A visit lasts from the login to the
// last sign of life, so a lost connection or a stopped server earns nothing.
namespace server {

std::int64_t onlineSeconds(const Player& p, Days days);
std::int32_t firstLoginDay(const Player& p);  // as dayOf() numbers it

// The role's client has been heard from.
void noteStillOnline(World& world, RoleId id);

}  // namespace server
