/*
 * Decides which drill bosses a corps may fight, at what level, for which rewards and when. The
 * level map does double duty: an entry gives a boss's level and also marks the boss as unlocked.
 */
#include "kite/rule/corps/drill.h"

#include "kite/config/table.h"

namespace kite {

std::int32_t drillLevelOf(const DrillLevels& levels, std::int32_t bossId) {
  return levels.contains(bossId) ? levels.at(bossId) : 1;
}

bool isDrillBossUnlocked(const JunTuanYanXiCfg& boss, const DrillLevels& levels,
                         std::int32_t corpsLevel) {
  const auto& needs = boss.open_value;
  // A boss with an entry stays open even if its conditions no longer hold.
  if (levels.contains(boss.id)) return true;
  if (boss.open == boss.ByCorpsLevel) return !needs.empty() && needs[0] <= corpsLevel;
  // Here needs is {boss, level}. An unfought boss counts as level 1, so a need of level 1 is met
  // from the start.
  return boss.open == boss.ByBossLevel && needs.size() > 1 &&
         needs[1] <= drillLevelOf(levels, needs[0]);
}

const JTYXJiangLiCfg* drillRewards(std::int32_t bossType, std::int32_t level) {
  for (const auto& row : config<JTYXJiangLiCfg>())
    if (row.type == bossType && row.level == level) return &row;
  return nullptr;
}

DrillStart drillStartAt(int chosen, int now) {
  if (chosen < now) return DrillStart::Tomorrow;
  // With now at 600, 599 means tomorrow, 600 to 630 is too soon and 631 is today.
  return chosen - now <= drillNoticeMinutes ? DrillStart::TooSoon : DrillStart::Today;
}

}  // namespace kite
