#pragma once
#include "server/bag/bag.h"

namespace server {

struct EnergyCards {
  Bag::Places cards;               // stored and mounted; a card keeps its position for life
  Bag::Places pieces, materials;   // by item id
  std::vector<std::int32_t> open;  // the slots that were unlocked, as slotKey() numbers them
  std::int32_t last = 0;           // the newest card's position
  std::int64_t of(std::int32_t unit, std::int32_t property) const;  // sum of the unit's cards
};

}  // namespace server
