#pragma once
#include "server/corps/corps.h"

namespace server {

// It must fit and be free. A corps may take back what it was called before.
void checkNewCorpsName(const World& world, const std::string& name, std::int64_t corpsId = 0);
// The player leaves his corps. Its chief can do so only once he is the last member.
void quitCorps(Player& p);
// Lets a stand-in without a corps, if a fitting one is left, apply to the player's.
void attractApplicant(Player& p);

}  // namespace server
