#pragma once
#include <cstdint>

namespace kite {

// Whom a player sees at a place: the owner of a base, the first who gathers in a mine, the corps
// that holds a city or the like, or the monsters there; 0 is nobody. This is for a troop that
// attacks whoever is there.
constexpr std::int64_t anybody = -1;

namespace GameDef {

// What a troop on a map is doing. An object on a tile has the kind of the march that attacks it.
enum TroopType : std::int32_t {
  TILE_EMPTY = 1,  // in a push: the object has left the tile
  TROOP_RES = 2,
  TROOP_CITY = 3,
  TROOP_PLAYER = 4,
  TROOP_MONSTER = 5,
  TROOP_GATHER = 6,
  TROOP_GUARD = 7,
  TROOP_RETURN = 8,
  TROOP_FIGHT_CITY = 9,
  TROOP_PIRATE = 10,
  TROOP_FIGHT = 11,
  TROOP_ATTACK = 12,
  TROOP_GUARDING = 13,
  TROOP_WORLD_BOSS = 14,
  TROOP_TRADE = 15,
  TROOP_IN_TRADE = 16,
  TROOP_TRADE_BACK = 20,  // chat links use 17 to 19 for fights that are no marches
  TROOP_TRADE_ATTACK,
  TROOP_MANOR,
  TROOP_MANOR_FIGHT,
  TROOP_MANOR_KUANG,
  TROOP_MANOR_KUANG_GATHER,
  TROOP_ROBBER,
  TROOP_ROBBER_FIGHT,
  TROOP_ROBBER_ATTACK,
  TROOP_YANXI,
  TROOP_RESCUE,
  TROOP_JUDIAN,
  TROOP_JUDIAN_ATTACK,
  TROOP_CONGRESS_FIGHT,
  TROOP_SIEGE_ATTACK,
};

}  // namespace GameDef
}  // namespace kite
