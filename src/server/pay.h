#pragma once
#include "kite/rule/need.h"
#include "server/player.h"

namespace server {

// What the player has of anything that a step can ask for.
std::int64_t owned(Player& p, kite::NeedKind kind, std::int32_t id);
kite::Owner ownerOf(Player& p);

// Takes what a step asks for, or gold in place of what is short; refuses before anything is gone.
// Returns what was taken.
std::vector<kite::ItemCount> pay(Player& p, const kite::Needs& needs,
                                 kite::Pay how = kite::Pay::Items);

// Pays, but first buys what is short and the mall sells, if nothing else is short.
void buyAndPay(Player& p, const kite::Needs& needs);

}  // namespace server
