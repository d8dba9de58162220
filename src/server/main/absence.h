#pragma once
#include "server/player.h"

// What happens to a base and its troops while their player is away goes into the report at the next
// login.
namespace server {

void noteMining(Player& p, double seconds);  // the mines have worked for so long
void noteMined(Player& p, std::int32_t resource, std::int64_t amount);

}  // namespace server
