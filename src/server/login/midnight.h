#pragma once

namespace server {

class World;

// Another time zone can begin the next day before the midnight that the players await. Their day
// then ends at once, so that nothing of the new one is claimed before.
bool hasNewDay(const World& world);
void endDay(World& world);

}  // namespace server
