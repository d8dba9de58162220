/*
 * Remembers the names that players and corps have given up, and finds out what a player is called
 * today. A caller picks one of the two lists with a NamesOf member pointer.
 */
#include "server/names.h"

#include "kite/message/role/role.h"
#include "kite/rule/role/name.h"
#include "server/days.h"

namespace server {

constexpr double keptFor = 30 * secondsOfDay;

void keepFormerName(World& world, NamesOf kind, const std::string& name, std::int64_t owner) {
  auto& names = world.shared.get<FormerNames>().*kind;
  // Dropping the same name as well leaves one entry for it, with the latest owner and a fresh
  // term.
  std::erase_if(names, [&](const FormerName& former) {
    return former.until <= world.now || kite::sameWord(former.name, name);
  });
  names.push_back({name, owner, world.now + keptFor});
}

std::int64_t formerOwner(const World& world, NamesOf kind, std::string_view name) {
  // Expired entries stay in the list until the next name is added, so the time must be checked
  // here too.
  for (const FormerName& former : world.read<FormerNames>().*kind)
    if (former.until > world.now && kite::sameWord(former.name, name)) return former.owner;
  return 0;
}

std::string nameToday(const World& world, std::int64_t id, const std::string& stored) {
  const State* role = findRole(world, id);
  return role ? role->get<kite::Role>().jueSeMing : stored;
}

std::string nameToday(const World& world, const std::string& stored) {
  return nameToday(world, roleNamed(world, stored), stored);
}

}  // namespace server
