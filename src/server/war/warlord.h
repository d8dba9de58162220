#pragma once
#include "kite/rule/war/warlord.h"
#include "server/board.h"
#include "server/calendar.h"

// The warlord war on the first cross-server map. Bases hold resources and prosperity, and rob each
// other; a base without prosperity is knocked out unless it recovers in time.
namespace server {

constexpr EventId warlordEvent = kite::GameDef::YYHD_ACT_12119_ID;

// What a player has of one war.
struct WarlordBase {
  bool hasJoined = false, isOut = false;
  std::int64_t fanRong = 0;
  std::vector<std::int64_t> resources;  // in the order of warlordResources
  std::int64_t robbed = 0, lost = 0, score = 0;
  double ruinedUntil = 0, shieldedUntil = 0;  // 0: it is not
  std::int32_t shields = 0, moves = 0, repairs = 0, rescues = 0;
  std::vector<std::int32_t> claimed;  // targets
  bool isExposed = false;             // it is one of the richest, and has been told so
  std::int32_t raids = 0;             // by stand-ins, or the turns for them

  std::int64_t wealth() const {
    std::int64_t sum = 0;
    for (const auto amount : resources) sum += amount;
    return sum;
  }
};
const WarlordBase& warlordBase(const World& world, RoleId id);  // of the present or the last war
inline WarlordBase& changeWarlordBase(Player& p) { return ofRun<WarlordBase>(p, warlordEvent); }
// Refuses unless the player still has a base in the war, which is prepared or fought.
WarlordBase& activeWarlord(Player& p);
bool isShieldedWarlord(const World& world, const WarlordBase& base);
std::int32_t warlordState(const World& world);
std::vector<RoleId> warlords(const World& world);  // all who have joined

// After each change of a base: tells its owner, and shows it to those who look.
void tellWarlord(Player& p);

void joinWarlordWar(Player& p, std::int32_t near);
void shieldWarlord(Player& p);
// A ruin that gets points above 0 is no ruin anymore.
void restoreProsperity(Player& p, std::int64_t points);
void damageProsperity(Player& p, std::int64_t points);
void addWarlordScore(Player& p, std::int64_t points);

Board warlordBoard(const World& world, kite::WarlordRank rank);
void showRichest(World& world);                  // tells players who enter or leave the first ten
void tellOfLeader(World& world, RoleId former);  // if somebody else is the richest now

}  // namespace server
