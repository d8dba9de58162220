/*
 * Answers the map's question about a zone by filling the event in place, so whoever raised it can
 * read the result afterwards.
 */
#include "kite/manager/world/zone_managers.h"

#include "kite/event/world/map.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/world/map_events.h"
#include "kite/rule/world/tile_map.h"

namespace kite {

static const ManagerRow<SafeMineManager> safeMineManagerRow;

void SafeMineManager::registerAll() {
  on<EventName::MAP_ZONE_FACTS>([](auto& zone) {
    // Zones other than SafeMineZone are all answered with the opening day and activity of the
    // no-man's land.
    const bool isSafe = zone.wzzd == SafeMineZone;
    zone.opensOnDay = isSafe ? getZXZDOpenSerDay() : noMansLandOpenDay;
    zone.isRunning = the<ActivityManager>().isRunning(isSafe ? GameDef::ACT_SAFE_MINE_ID
                                                             : GameDef::ACTIVITY_NO_MAN_LAND_ID);
  });
}

// Platform 0 reads `andKaifu`; every other number reads `iosKaifu`.
std::int32_t SafeMineManager::getZXZDOpenSerDay() {
  const auto days = settingsOf<ZXZDCommonCfg>();
  return the<RoleManager>().getGamePlatFromId() == 0 ? days.andKaifu : days.iosKaifu;
}

}  // namespace kite
