#pragma once
#include <functional>

#include "kite/config/world/map.h"
#include "kite/message/world/map.h"
#include "server/player.h"

// Monsters that features put on the world map, beside those of the tables and the guards of
// treasures. Anybody may attack them; treasure_maps.cpp has the battles.
namespace server {

struct MonsterSource {
  std::function<void(const World&, std::vector<kite::MapViewData>&)> list;  // see monsterView()
  // The one on this tile was beaten: add what it brings, and take it off the map.
  std::function<void(Player&, std::int32_t pos, std::vector<kite::ItemCount>& spoils)> beaten;
};
void monsterSource(MonsterSource source);

kite::MapViewData monsterView(const kite::HunterCfg& monster, std::int32_t pos);

}  // namespace server
