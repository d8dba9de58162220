#pragma once
#include <optional>

#include "kite/config/commander/skill.h"
#include "kite/config/ship/ship.h"
#include "kite/message/ship/battle_ship.h"
#include "kite/message/ship/ship.h"
#include "kite/rule/property_sum.h"

// What carriers are worth, and what their steps take.
namespace kite {

namespace GameDef {
inline constexpr std::int32_t SHIP_QUALITY_LIMIT = 65;  // the level for rerolling aptitudes
}  // namespace GameDef

// What a carrier can be good at: the property that it raises, and its column of a level.
struct ShipAptitude {
  std::int32_t id;
  std::vector<std::int64_t> HMzizhiCfg::* stat;
};
inline constexpr ShipAptitude SHIP_PROPERTY[] = {
    {136, &HMzizhiCfg::gongji}, {135, &HMzizhiCfg::hp},  {62, &HMzizhiCfg::mingzhong},
    {64, &HMzizhiCfg::shanbi},  {38, &HMzizhiCfg::sudu}, {150, &HMzizhiCfg::jdgongji},
};

// A carrier as every formula sees it: the player's own, one on sale, one that somebody shows.
struct Carrier {
  const HangMuCfg* row = nullptr;
  ShipData data;
  std::vector<WarShipInfo> warships = {};
};

// None for an unknown kind. Other players can forge a record, so it is cut to what the tables
// allow.
std::optional<Carrier> carrierOf(ShipData data, std::vector<WarShipInfo> warships = {});
// As it leaves the dock.
ShipData newShip(const HangMuCfg& row);

// The carrier's skill, if it has one, and the skill's level.
const SkillCfg* shipSkill(const Carrier& carrier);
std::int64_t shipSkillLevel(const Carrier& carrier);

// How carriers are ordered: by quality, level and rating.
std::int64_t getShipPower(const Carrier& carrier);
// The rating: its aptitudes, equipment, skill and warships.
std::int64_t getShipPower2(const Carrier& carrier);
// What it adds to the player's power.
std::int64_t shipStrength(const Carrier& carrier);

double getShipSudu(const Carrier& carrier);  // of the march, in percent
double getShipRate(const Carrier& carrier);  // of the load: 0.1 is 10 % more

// What it gives to the troop, by property as ShuXingBiaoCfg has them, and the attack of its fleet.
struct ShipStat {
  std::int32_t id;
  double value;
  double scale = 0;  // the value that fills its bar
};
std::vector<ShipStat> getKeysAndValues(const Carrier& carrier);
double fleetAttack(const Carrier& carrier);
// How hard the fleet fires in battle: refits and rerolls of its aptitude count here.
double fleetForce(const Carrier& carrier);
// What units gain from the carrier that leads them.
void addBonuses(PropertySum& sum, const Carrier& carrier);
// The strength of a unit that it leads, where one without a carrier has 1.
double strengthUnder(const Carrier& carrier);
// The equipment that takes effect: the best piece of each kind.
std::vector<std::int32_t> getActiveWeapons(const std::vector<std::int32_t>& weaponList);
// The bonuses of that equipment, by property id.
std::vector<ItemCount> equipmentBonuses(const Carrier& carrier);

// The highest that a reroll can find.
std::int32_t highestQuality(const HangMuCfg& row, std::int32_t proId, std::int32_t grade);
// The stage of what refits have added to an aptitude; none: it lies beyond them.
const HMgaizhuangCfg* getShipGaiZaoCfg(std::int32_t proId, std::int32_t value);
std::int32_t highestRefit(std::int32_t proId);
std::int32_t refitted(std::int32_t proId, std::int32_t value, std::int32_t adds);

// The success rate of a change to the next generation, in 1/10000.
std::int32_t generationChance(const HangMuCfg& row, std::int32_t grade);

// Functions of VIP levels (vipGives).
enum ShipVip { MarchPlaces = 9, ShipPlaces = 23 };
// How many carriers a player may have.
std::int32_t shipPlaces(std::int64_t vip);
// The gold for a further berth after so many; none after the last.
std::optional<std::int64_t> berthPrice(std::int32_t opened);

constexpr std::size_t longestShipName = 12;  // characters

// What dismantling gives back: the equipment, and a part of what the carrier and its levels have
// cost.
std::vector<ItemCount> leftOfDismantling(const Carrier& carrier);
// Whether each carrier can have the other's level.
bool canTransfer(const Carrier& one, const Carrier& other);

// None at the highest level.
const HMzizhiCfg* nextShipLevel(const Carrier& carrier);
// Where a new piece goes: the first slot that may change; 0: there is none.
std::int32_t weaponSlot(const Carrier& carrier, const std::vector<std::int32_t>& lockList);

}  // namespace kite
