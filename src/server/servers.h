#pragma once
#include <string>
#include <vector>

#include "server/world.h"

// The servers that meet in cross-server events, and the people who play on them.
namespace server {

std::string serverName(std::int32_t server);  // "S2"
std::vector<std::string> serverNames();       // of all
std::vector<RoleId> humansIn(const World& world);

}  // namespace server
