#pragma once
#include <functional>
#include <source_location>

#include "kite/config/bag/item.h"
#include "server/player.h"

namespace server {

// Uses an item that has an effect instead of contents, and refuses more than one at a time. False:
// the item has no effect of its own.
bool useCard(Player& p, const kite::DaoJbiaoCfg& item, std::int64_t count);
// What one such item of another feature does. It may refuse. The item is used where the feature
// offers it, if its row does not allow the bag.
void onItemUse(std::int32_t itemId, std::function<void(Player&)> handler,
               std::source_location where = std::source_location::current());
bool hasOwnUse(std::int32_t itemId);
// Whether the bag holds more of this portrait than the player can use: a second one, or any while
// it is unlocked already.
bool hasSparePortrait(Player& p, std::int32_t itemId);

}  // namespace server
