#pragma once
#include "kite/message/records.h"
#include "server/player.h"

namespace server {

// The adjutant bag by position. Each adjutant has a position of its own.
struct Adjutants {
  std::map<std::int32_t, kite::ItemData> bag;
  std::int32_t lastPos = 0;  // no position is used twice, so a stale request can't hit a newcomer
};

// Returns the position of the last one.
std::int32_t giveAdjutants(Player& p, std::int32_t itemId, std::int64_t count);

}  // namespace server
