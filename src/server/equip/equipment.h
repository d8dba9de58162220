#pragma once
#include "kite/config/equip/commander_equip.h"
#include "kite/message/equip/commander_equip.h"
#include "server/player.h"

namespace server {

// What the commander wears, by part of the body, and the pieces in the bag for it.
struct Equipment {
  struct Loadout {
    std::string name;
    std::vector<std::int32_t> places;  // of its pieces; they follow each move
    std::int32_t dismantled = 0;       // pieces, since it was saved
  };
  std::map<std::int32_t, kite::ItemData> places;
  std::map<std::int32_t, Loadout> loadouts;
  std::int32_t curLoadout = 0;
  std::map<std::int32_t, kite::EquipCollect> collections;  // by suit

  std::vector<kite::ItemCount> bonuses() const;  // {property, value} of what is worn and collected
};

void giveEquipment(Player& p, std::int32_t itemId, std::int64_t count = 1);

}  // namespace server
