#pragma once

#include "kite/message/world/map_event.h"

namespace kite {
namespace Code {
constexpr std::int32_t TreasureInUse = 22228;
constexpr std::int32_t TreasureOfAnother = 22229;
}  // namespace Code

struct TreasureMapInfoReq {};
struct TreasureMapComposeReq {
  std::int32_t type = 0;  // 0: a common map, 1: an elite one
};
struct TreasureMapComposeRsp {};
struct TreasureMapUseReq {
  std::int32_t type = 0;
};
struct TreasureMapQuitReq {};
struct TreasureMapInfoNotify {
  enum Result : std::int32_t { Open, Found, Lost };
  std::int64_t expireTime = 0;  // 0: no map is in use
  std::int32_t pos = 0, result = Open, type = 0;
};

// Rewarded attacks that are left today.
struct TreasureMapHunterNotify {
  std::int32_t count = 0, countTop = 0, countGuardTop = 0, countSuperBosss = 0, countSeaDemon = 0;
};

}  // namespace kite
