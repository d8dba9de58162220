#pragma once
#include <cstdint>

#include "kite/message/ship/ship.h"

namespace kite {

// The tabs of the ranking window.
namespace GameDef {
enum RankTab : std::int32_t {
  RANK_POWER = 1,
  RANK_GUANQIA,
  RANK_JUNGONG,
  RANK_TEAM,
  RANK_ARENA,
  RANK_PIRATE_PERSONAL,
  RANK_PROSPERITY,
  RANK_SHIP,
  RANK_FAME,
};
}

struct RankMod {
  std::int32_t index = GameDef::RANK_POWER;
};
// The carrier of a ranked player.
struct RankShipMod {
  ShipData shipData;
};

}  // namespace kite
