#pragma once
#include "kite/message/arena/arena.h"

namespace kite {

struct ArenaMod {};
struct ArenaRewardMod {};  // the daily rewards by rank
struct ArenaExchangeMod {
  std::int32_t index = 1;
};
// The reports of the arena, or of fair play.
struct ArenaEMailMod {
  std::int32_t readType = ArenaReport;
};
struct ArenaReportMod {
  std::int32_t openType = GameDef::ARENA_REPORT_TYPE_2;
  std::optional<ArenaReportDetail> info = {};
  std::int32_t readType = ArenaReport;
};

namespace EventName {
struct AREAN_CHANGESELECTED_TAB {};  // the arena window shows the formation
}  // namespace EventName

}  // namespace kite
