#pragma once
#include <functional>
#include <source_location>

#include "kite/config/bag/item.h"
#include "server/player.h"

namespace server {

// Uses an item that does something instead of holding something; one at a time. False: it is no
// such item.
bool useCard(Player& p, const kite::DaoJbiaoCfg& item, std::int64_t count);
// What one such item of another feature does. It may refuse. The item is used where the feature
// offers it, if its row does not allow the bag.
void onItemUse(std::int32_t itemId, std::function<void(Player&)> handler,
               std::source_location where = std::source_location::current());
bool hasOwnUse(std::int32_t itemId);
// Whether the player has a portrait in the bag that he owns already, or has it there twice.
bool hasSparePortrait(Player& p, std::int32_t itemId);

}  // namespace server
