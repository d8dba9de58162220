#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace kite {

// The cross-server events, as KfzStateNotify names them.
namespace KfzEvent {
enum : std::int32_t { Warlord = 2001, Conquest, PeakWar, FairPlay, ArmyWar = 2006 };
}

// The state of a cross-server event. State 0 means that it is not running; the meaning of the
// other states and of the sub-state is up to the event. Times are server seconds.
struct KfzStateNotify {
  std::int32_t id = 0;
  std::int32_t state = 0;
  std::int64_t startTime = 0, endTime = 0;
  std::int32_t num = 0;  // the season
  std::int64_t subState = 0;
  std::int64_t subTime1 = 0, subTime2 = 0;
  std::vector<std::string> srvNameList;
};

}  // namespace kite
