#pragma once
#include "server/world.h"

// A name means one player, or one corps. Whoever gives it up keeps it for 30 days: it still leads
// to its owner, and nobody else can take it.
namespace server {

struct FormerName {
  std::string name;
  std::int64_t owner = 0;
  double until = 0;
};
struct FormerNames {
  std::vector<FormerName> ofPlayers, ofCorps;
};
using NamesOf = std::vector<FormerName> FormerNames::*;

void keepFormerName(World& world, NamesOf kind, const std::string& name, std::int64_t owner);
std::int64_t formerOwner(const World& world, NamesOf kind, std::string_view name);  // 0: nobody

// For a name that was stored beside an id: what the player is called today. Whatever is no player
// keeps the stored name.
std::string nameToday(const World& world, std::int64_t id, const std::string& stored);
// The same for a player's name that was stored alone, no longer than a former name is kept.
std::string nameToday(const World& world, const std::string& stored);

}  // namespace server
