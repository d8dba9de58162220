#pragma once
#include <source_location>

#include "kite/message/city/city_war.h"
#include "kite/rule/city/facility.h"
#include "server/calendar.h"
#include "server/corps/corps.h"
#include "server/topics.h"
#include "server/world/site.h"

// The cities of both maps: who holds them, who defends them, and what follows from that.
namespace server {

constexpr EventId cityWarOn(std::int32_t mapId) {
  return mapId == WorldMap ? cityWarEvent : crossCityWarEvent;
}
constexpr std::int32_t fightingStage(std::int32_t mapId) { return mapId == WorldMap ? 1 : 2; }
bool isCityWar(const World& world, std::int32_t mapId);
std::int32_t cityMap(std::int32_t mapId);  // refuses a map that has no cities

constexpr double cityProtection = 600;     // seconds, after it was taken or raided
constexpr double factoryOccupation = 120;  // seconds that a troop must hold out to take one

// A stand-in who defends a city with the units that are at home.
struct CityGuard {
  RoleId roleId = 0;
  std::int64_t fullPower = 0;
};

struct CityRecord {
  std::int64_t id = 0;
  std::int64_t holder = 0;  // a corps
  RoleId leader = 0;        // who took it
  double heldSince = 0, protectedUntil = 0;
  std::int64_t damage = 0;  // prosperity that is missing
  std::int64_t robbed = 0;  // since the last war

  std::vector<CityGuard> guards;
  bool hasMilitiaFought = false;
  std::vector<Troop> militia;  // what is left of it, once it has fought

  // A corps that is taking a factory city. Meanwhile it holds the site, and may send garrisons.
  std::int64_t occupier = 0, occupyingTroop = 0;
  double occupiedSince = 0;

  std::map<std::int32_t, std::int32_t> facilities;  // levels
  ItemCount defense;                                // as it was chosen for the barracks

  std::int32_t level(std::int32_t facility) const {
    return facilities.contains(facility) ? facilities.at(facility) : 0;
  }
};
const CityRecord& cityRecord(const World& world, std::int32_t cityId);  // blank until it changes
inline CityRecord& changeCity(World& world, std::int32_t cityId) {
  return world.all<CityRecord>().put(cityId);
}
// Refuses unless the player's corps holds the city, and the player has this post or a higher one.
const ChengShiCfg& ownCity(Player& p, std::int32_t cityId, std::int32_t lowestPost);
std::vector<const ChengShiCfg*> citiesOf(const World& world, std::int64_t corpsId);
// A corps runs only one factory city. Its players choose which; no stand-in gives it up for
// another.
const ChengShiCfg* factoryOf(const World& world, std::int64_t corpsId);  // null: none
std::string serverNameOf(const Corps& corps);

bool isCityClosed(const World& world, const ChengShiCfg& city);
std::int64_t prosperityOf(const World& world, const ChengShiCfg& city);
struct FactoryCapacity {
  std::int32_t level = 1;
  double nextAt = 0;  // 0: it does not grow
};
FactoryCapacity capacityOf(const World& world, const ChengShiCfg& city);
std::vector<ItemCount> lootOf(const World& world, const ChengShiCfg& city);  // of a raid

// Another war over one city. While it is on, it decides about attacks there and who is inside.
struct SiegeRules {
  std::function<Stage(const World&)> stage;  // state 0: it is not on
  std::function<std::int64_t(const World&)> holder;
  // Whether the troops of this corps join those inside.
  std::function<bool(const World&, std::int64_t corpsId)> isInside;
  // `check` and `arrive` replace what a city war does with a march to the city.
  std::function<void(Player&, MarchingTroop&)> check, arrive;
};
void besieges(std::int32_t cityId, SiegeRules rules,
              std::source_location where = std::source_location::current());
const SiegeRules* siegeOf(const World& world, const ChengShiCfg& city);  // null: none is on
// Who is inside: the holder of the city, or of its siege.
std::int64_t insideOf(const World& world, const ChengShiCfg& city);
// The stage in which the city can be taken, of a city war or of a siege; state 0: it can't.
Stage warOver(const World& world, const ChengShiCfg& city);

// In the order in which they fight: garrisons, guards, militia.
struct CityDefense {
  Troop troop;
  std::int64_t fullPower = 0;
};
std::vector<CityDefense> defendersOf(const World& world, const ChengShiCfg& city);
std::vector<Troop> militiaOf(const World& world, const ChengShiCfg& city);
void musterDefenders(World& world, const ChengShiCfg& city);  // at full strength
// Fights all of them in turn. The last report lists the spoils. False: the attacker is beaten.
bool storm(Player& p, MarchingTroop& march, const ChengShiCfg& city,
           const std::vector<ItemCount>& spoils = {});

// Gives the city to a corps, or with 0 to nobody, and tells everybody.
void passCity(World& world, const ChengShiCfg& city, std::int64_t corpsId, RoleId leader = 0);
void announceCapture(World& world, const ChengShiCfg& city, Topic readers);
// Called after a city has changed hands.
void onCityPassed(std::function<void(World&, const ChengShiCfg&, std::int64_t former)> handler);
// Lets the occupier or else the holder garrison it and hear its alarms, and sends all other
// garrisons home.
void updateSite(World& world, const ChengShiCfg& city);
void showCity(World& world, const ChengShiCfg& city);
MapCityInfo tileInfoOf(const World& world, const ChengShiCfg& city);

// war.cpp
std::int64_t& warEnergyOf(Player& p, std::int32_t mapId);  // pays for attacks in that map's war
void addCityMerit(Player& p, std::int32_t mapId, std::int64_t merit, std::int64_t destroyed = 0,
                  std::int32_t wins = 0);
// What merit is worth at the end of a war.
std::vector<KeyInt32> meritCrates(std::int64_t merit);
std::int64_t meritContribution(std::int64_t merit);
void payContribution(Player& p, std::int64_t points);  // as an item, to one without a corps
std::int64_t cityMeritOf(const World& world, std::int32_t mapId, RoleId id);
void joinCrossServerMap(Player& p, std::int32_t near);

// offices.cpp
// In 1/10000. An office counts from the hour after its appointment on.
std::int64_t officeTaxRate(const World& world, RoleId id);
void fillOffices(World& world, const Corps& corps);  // as a stand-in chief does
// Works out anew what cities and offices add to a player's units and marches.
void refreshCityBonuses(Player& p);
void refreshCityBonuses(World& world, std::int64_t corpsId);
void tellCityBonuses(Player& p);

// tax.cpp
void tellWaitingTax(Player& p);

// pubs.cpp
void closePubs(World& world);
void seatRegulars(World& world);

}  // namespace server
