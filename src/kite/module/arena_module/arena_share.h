#pragma once
#include "kite/manager/chat/share_manager.h"
#include "kite/message/arena/arena.h"

namespace kite {

// The player's report of the arena or of fair play, as it goes into the chat.
SharePayload arenaSharePayload(const ArenaReportDetail& report, std::int32_t readType);

}  // namespace kite
