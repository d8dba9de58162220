#pragma once
#include "kite/event/chat/share.h"
#include "kite/message/arena/arena.h"

namespace kite {

// What a link to an arena or fair-play report is made of.
struct ArenaLink {
  std::int64_t sharerId = 0, reportId = 0;
  bool sharerAttacked = false;
  std::string opponent;
  std::int32_t result = 0;  // 1: the attacker won
  std::int32_t readType = ArenaReport;
};
// The chat span, in the player's language.
std::string arenaReportSpan(const ArenaLink& link);

// The chat message with which the player shares a report: the span, or in most overseas editions
// the fields from which each reader builds it.
EventName::SHARE arenaShareMessage(const ArenaReportDetail& report, std::int32_t readType);

}  // namespace kite
