#pragma once
#include "kite/rule/war/peak_war.h"
#include "server/calendar.h"
#include "server/corps/corps.h"
#include "server/tournament.h"

// The peak war. Eight corps of all servers qualify, and play a bracket of three rounds. Each pair
// fights for the strongholds of a map of its own, which has the battle's id.
namespace server {

constexpr std::size_t peakWarSides = 8;

Stage peakStage(const World& world);
// The draw, and all battles of this run. Players see only what their battle's id names.
const Tournament& peakBracket(const World& world);

struct PeakCamp {
  std::int64_t corpsId = 0;
  double score = 0;        // up to `countedUntil`
  std::int32_t moves = 0;  // relocations that are left
};
struct PeakBattle {
  std::int64_t id = 0;  // 11 to 14
  std::int32_t run = 0, round = 0;
  std::int32_t match = 0;  // in the bracket
  std::vector<PeakCamp> camps;
  double countedUntil = 0;               // the scores; 0 before it begins
  std::map<std::int32_t, Troop> guards;  // what is left of those of a stronghold, by its tile
};
// Null when it is not fought now.
const PeakBattle* findPeakBattle(const World& world, std::int64_t id);
double peakScore(const World& world, const PeakBattle& battle, std::size_t camp);  // at this moment
std::int32_t peakBattleOf(const World& world, RoleId id);  // 0: the player fights in none

// peak_battles.cpp
void openPeakBattles(World& world, std::int32_t round);    // both corps may move in
void beginPeakBattles(World& world);                       // holding strongholds scores from now on
void closePeakBattles(World& world, Tournament& bracket);  // everybody goes home

// peak_war.cpp
void addPeakMerit(Player& p, std::int32_t round, std::int64_t merit);
std::int64_t peakMeritOf(const World& world, RoleId id, std::int32_t round = 0);  // 0: of all
std::vector<RankData> peakFighters(const World& world, std::int32_t round, std::int64_t corpsId);

}  // namespace server
