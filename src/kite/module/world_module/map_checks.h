#pragma once
#include "kite/event/world/map.h"
#include "kite/kit/screen/module_manager.h"

// What several actions on the maps test first. Each tells the player why it says no.
namespace kite {

struct WarlordTest {
  bool hasStarted = false;           // the fighting must have begun
  const MapObject* other = nullptr;  // must not be knocked out
};
bool checkWarlordOperate(WarlordTest test);

enum class ZoneVisit : bool { Scouting, Attacking };
bool checkZone(std::int32_t wzzd, ZoneVisit visit);

bool checkHarbor(const char* tipKey);

// Asks whether scouting is worth its price, then sends the request with it.
void askToScout(std::string alertName, std::int32_t level, const std::string& name,
                const std::function<void(std::int64_t price)>& send);

}  // namespace kite
