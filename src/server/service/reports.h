#pragma once
#include "kite/message/service/report.h"
#include "server/duel.h"

// The reports in a player's mail.
namespace server {

// Where officers and carriers are looked up, if not in the roles of the troops' owners.
struct DuelOwners {
  const State *attacker = nullptr, *defender = nullptr;
};
// Both sides of a duel as a report shows them. The troops are those that went into it.
kite::ArenaReportDetail describeDuel(const World& world, const Troop& attacker,
                                     const Troop& defender, const Duel& duel,
                                     DuelOwners owners = {});
// The same as one of the two sides reads it.
kite::ArenaReportDetail ownCopyOf(kite::ArenaReportDetail fight, bool isAttacker);

// Gives each of the two sides who is a human player his own copy. The items and the merit in it
// are the attacker's.
void fileFightReport(World& world, const kite::FightReportDetail& report);
// A battle report in that role's mail; null if there is none with this id.
const kite::FightReportDetail* findFightReport(const World& world, RoleId owner, std::int64_t id);
// Files it as read and returns it with its id and time.
kite::ScoutReportDetail fileScoutReport(Player& p, kite::ScoutReportDetail report);

// Fills the units, officers and power of a scout report.
void describeDefender(const World& world, const Troop& troop, kite::ScoutReportDetail& report);

}  // namespace server
