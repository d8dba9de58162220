#pragma once
#include "server/corps/corps.h"

namespace server {

void checkNewCorpsName(const World& world, const std::string& name);  // it must fit and be free
// The player leaves his corps. Its chief can do so only once he is the last member.
void quitCorps(Player& p);
// Lets a stand-in without a corps, if a fitting one is left, apply to the player's.
void attractApplicant(Player& p);

}  // namespace server
