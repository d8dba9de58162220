#pragma once
#include <map>

#include "kite/config/corps/drill.h"

namespace kite {

inline constexpr std::int32_t drillCorpsLevel = 9;
inline constexpr int drillNoticeMinutes = 30;  // a drill is set more than this ahead
inline constexpr std::int32_t piercingProperty = 71;

using DrillLevels = std::map<std::int32_t, std::int32_t>;  // by boss; one never fought has none

std::int32_t drillLevelOf(const DrillLevels& levels, std::int32_t bossId);
bool isDrillBossUnlocked(const JunTuanYanXiCfg& boss, const DrillLevels& levels,
                         std::int32_t corpsLevel);
const JTYXJiangLiCfg* drillRewards(std::int32_t bossType, std::int32_t level);
constexpr std::int32_t drillStageKey(std::int32_t bossId, std::int32_t level, std::int32_t stage) {
  return bossId * 100000 + level * 100 + stage;
}

// What a chosen time of day means. Both are minutes after midnight.
enum class DrillStart : std::uint8_t { Today, Tomorrow, TooSoon };
DrillStart drillStartAt(int chosen, int now);

}  // namespace kite
