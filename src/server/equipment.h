#pragma once
#include "kite/core/item_count.h"
#include "kite/message/commander_equip.h"
#include "server/player.h"

namespace server {

// What the commander wears, by part of the body, and the pieces in the bag for it.
struct Equipment {
  std::map<std::int32_t, kite::ItemData> places;

  std::vector<kite::ItemCount> bonuses() const;  // {property, value} of what is worn
};

void giveEquipment(Player& p, std::int32_t itemId);

}  // namespace server
