#pragma once
#include "kite/message/records.h"
#include "server/player.h"

namespace server {

// The three bags by place.
struct Bag {
  using Places = std::map<std::int32_t, kite::ItemData>;
  Places base;
  Places equip;
  Places part;
};

// Resources go to the role, everything else into the bag.
void give(Player& p, std::int32_t itemId, std::int64_t count);

}  // namespace server
