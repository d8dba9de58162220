/*
 * Derives server names from consecutive numbers that begin with homeServer, and picks the human
 * roles out of a world.
 */
#include "server/servers.h"

namespace server {

std::string serverName(std::int32_t server) { return "S" + std::to_string(server); }

std::vector<std::string> serverNames() {
  std::vector<std::string> names;
  // The upper bound is exclusive, so this gives serverCount names, the home server's first.
  for (std::int32_t server = homeServer; server < homeServer + serverCount; ++server)
    names.push_back(serverName(server));
  return names;
}

std::vector<RoleId> humansIn(const World& world) {
  std::vector<RoleId> ids;
  for (const auto& [id, role] : world.roles)
    if (isHuman(id)) ids.push_back(id);
  return ids;
}

}  // namespace server
