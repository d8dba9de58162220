#pragma once

namespace server {

class Player;
class World;

// For a new role: from now on it hears of each hour and each new day.
void startClock(Player& p);

// Another time zone can begin the next day before the midnight that the players await. Their day
// then ends at once, so that nothing of the new one is claimed before.
bool hasNewDay(const World& world);
void endDay(World& world);

}  // namespace server
