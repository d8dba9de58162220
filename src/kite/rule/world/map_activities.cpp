#include "kite/message/world/map_event.h"
#include "kite/rule/activity/descriptor.h"

// The events of the world map stand in the list of core activities, which opens their own windows.
namespace kite::activity {
namespace {

using namespace GameDef;

Activity mapEvent(std::int32_t id, const char* screen) {
  return {.id = id, .asksDetail = false, .screen = screen};
}

const ActivityRow boss(mapEvent(ACTIVITY_WORLDBOSS_ID, "WorldBossMod"));
const ActivityRow noMansLand(mapEvent(ACTIVITY_NO_MAN_LAND_ID, "NoManLandMod"));
const ActivityRow safeMine(mapEvent(ACT_SAFE_MINE_ID, "SafeMineMod"));
const ActivityRow tradeDay(mapEvent(ACT_TRADE_DAY_ID, "TradeMod"));
const ActivityRow territories(mapEvent(YYHD_ACT_12145_ID, "ManorActMod"));
const ActivityRow siege(mapEvent(YYHD_ACT_12147_ID, "PirateSiegeMod"));
const ActivityRow battlefield(mapEvent(YYHD_ACT_12166_ID, "SimulateBattleFieldMod"));

}  // namespace
}  // namespace kite::activity
