#pragma once
#include "server/corps/corps.h"

namespace server {

// Refuses a name that is not allowed or taken. A corps may return to a name that it had before.
void checkNewCorpsName(const World& world, const std::string& name, std::int64_t corpsId = 0);
// The player leaves the corps. A chief can do so only as its last member.
void quitCorps(Player& p);
// Lets a stand-in apply to the player's corps, if a suitable one without a corps is left.
void attractApplicant(Player& p);
// Whether the corps has room, and a stand-in for its chief who is around.
bool seeksMembers(const World& world, const Corps& corps);
// Lets a stand-in chief invite a player without a corps, at most once a day and once for each
// corps.
void attractInvitation(Player& p);

}  // namespace server
