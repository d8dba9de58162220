#pragma once
#include "kite/message/service/report.h"
#include "server/world/marches.h"

// Places that can be held, and the fights for them.
namespace server {

// A mine, a city, a stronghold or a post. Its defenders are the troops that are stationed on its
// tile (troopsAt). Members of the corps that holds a city may send garrisons there.
struct Site {
  std::int64_t id = 0;
  std::int32_t mapId = 0, pos = 0;
  std::int64_t holder = 0;  // a corps; 0: none
  std::string name;         // that its holder gave it
};
const Site* findSite(const World& world, std::int32_t mapId, std::int32_t pos);
Site& changeSite(World& world, std::int32_t mapId, std::int32_t pos);  // made if there is none

// See `anybody`. Of several who share a mine, it is the one whom the player saw, or else the first.
std::int64_t whoIsAt(const World& world, std::int32_t mapId, std::int32_t pos,
                     std::int64_t seenId = kite::anybody);
// Refuses if somebody else is there now than the player saw. It doesn't matter if the player's own
// corps has taken the place meanwhile.
void checkSeen(const Player& p, std::int32_t mapId, std::int32_t pos, std::int64_t seenId);

// Tells a corps who has taken a place from it or given it up, and its members who have troops at
// one of the place's tiles why these come home. Call it while it is still as it was.
struct LostPlace {
  std::int64_t corpsId = 0, placeId = 0;  // the id names the place
  std::int32_t mapId = 0;
  std::vector<std::int32_t> tiles;
};
void tellOfLoss(Player& by, const LostPlace& lost);

// One fight of a march at its target.
struct Clash {
  bool won = false;
  Troop survivors;                 // of the defender
  kite::FightReportDetail report;  // not filed yet: add what was won, then call conclude()
  std::vector<kite::WeaponUnit> defenders = {};     // as they went into it
  std::int64_t attackerLoss = 0, defenderLoss = 0;  // of power
};
// Books the losses of both sides. The defender is a monster or a player's troop at home; a troop
// that is stationed there fights through beatDefenders().
Clash clash(Player& p, MarchingTroop& march, const Troop& defender);
// A clash with a troop that is out on the map, which keeps its survivors.
Clash clashWithTroop(Player& p, MarchingTroop& march, MarchingTroop& defender);
// What a troop with this load can take of the loot: the same share of everything.
std::vector<kite::ItemCount> withinLoad(std::vector<kite::ItemCount> loot, std::int64_t load);
// The troop carries these home, and the report lists them.
void addSpoils(MarchingTroop& march, Clash& clash, const std::vector<kite::ItemCount>& items);
void conclude(Player& p, const Clash& clash);  // files the reports

// Fights the troops that defend the march's target one after the other, with a report for each.
// The beaten ones go home. False: the attacker is beaten.
bool beatDefenders(Player& p, MarchingTroop& march);

// What a place adds to the troops that fight there. It holds for that one fight.
using FightBonus =
    std::function<void(const World&, const MarchingTroop&, Troop& attacker, Troop& defender)>;
std::vector<FightBonus>& fightBonuses();

// Each is called for every fight of a march at its target, before its reports are filed.
using FightWatcher = std::function<void(World&, const Clash&)>;
std::vector<FightWatcher>& fightWatchers();

// Each is called after the fight for a base on any map, before its reports are filed: for points,
// prisoners and the like.
using RaidWatcher = std::function<void(Player& attacker, Player& victim, MarchingTroop&, Clash&)>;
std::vector<RaidWatcher>& raidWatchers();

// A scout report shows the units of one defender. The others are counted, and their power is added.
void addDefender(const Troop& troop, kite::ScoutReportDetail& report);
void describeGarrisons(const World& world, const std::vector<std::int64_t>& ids,
                       kite::ScoutReportDetail& report);

}  // namespace server
