/*
 * Keeps the treasure map's target and the remaining hunt counts as the server sends them. At hour
 * 0 it refills the counts from the settings without asking the server. Other code can get them
 * through HUNT_FACTS, whose handler writes them into the event.
 */
#include "kite/manager/world/treasure_map_manager.h"

#include "kite/event/world/map.h"
#include "kite/kit/screen/gain.h"
#include "kite/message/role/role.h"
#include "kite/rule/world/map_events.h"

namespace kite {

static const ManagerRow<TreasureMapManager> treasureMapManagerRow;

void TreasureMapManager::registerAll() {
  askAt(When::Entry, TreasureMapInfoReq{});
  on<TreasureMapInfoNotify>(keep(_session->target));
  on<TreasureMapHunterNotify>(keep(_session->counts));
  on<TreasureMapComposeRsp>(received());
  on<TimeTriggerNotify>([this](auto& time) {
    if (time.hours == 0) resetHunterCount();
  });
  on<EventName::HUNT_FACTS>([this](auto& hunts) {
    const auto& left = _session->counts;
    // Each pair holds what is left and then the value that resetHunterCount restores.
    hunts.hunters = {left.count, settingsOf<GailvCfg>().shangxian};
    hunts.highHunters = {left.countTop, settingsOf<GailvGJCfg>().shangxian};
    hunts.highGuards = {left.countGuardTop, settingsOf<GailvGJCfg>().shangxian};
  });
}

double TreasureMapManager::getTreasureMapTime() const {
  // expireTime is a moment in server time: 500 at time 440 gives 60, and a moment already past
  // gives 0.
  return std::max(0.0, double(_session->target.expireTime) - getServerTime());
}

void TreasureMapManager::resetHunterCount() {
  auto& left = _session->counts;
  left.count = settingsOf<GailvCfg>().shangxian;
  // The two top counts share one setting, apart from that of the plain count.
  left.countTop = left.countGuardTop = settingsOf<GailvGJCfg>().shangxian;
}

}  // namespace kite
